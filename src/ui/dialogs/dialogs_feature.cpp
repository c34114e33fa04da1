/*
 * Connects the dialog system to the rest of the app. AddDialogs only registers things: a root
 * module, component and event names, a parameter for element events and the document types of
 * dialogs. The module then binds the dialog interfaces to their classes and, once it is
 * initialised, creates the network handlers and listens for addresses that the device couldn't
 * open. That subscription ends when the module is removed.
 */
#include "ui/dialogs/dialogs_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/alerts/alert.h"
#include "ui/dialogs/alerts/alert_manager.h"
#include "ui/dialogs/alerts/waiting_alert_controller.h"
#include "ui/dialogs/close_element_action.h"
#include "ui/dialogs/dialog_analytics.h"
#include "ui/dialogs/dialog_queue_manager.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/dialog_system.h"
#include "ui/dialogs/dialog_utils.h"
#include "ui/dialogs/errors/network_error_handler.h"
#include "ui/dialogs/errors/network_event_handler.h"
#include "ui/dialogs/interruptions.h"
#include "ui/dialogs/legacy_dialog_factory.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/dialogs/slider_dialog.h"
#include "ui/dialogs/system_dialogs.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/centered_grid.h"

namespace velkor::ui {
namespace {

class DialogBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<DialogSignals>().ToSelf().CrossContext();
    Bind<DialogUtils>().ToSelf().CrossContext();
    Bind<ISmartPackages>().ToSelf().CrossContext();
    Bind<IAlertManager>().To<AlertManager>().CrossContext();
    Bind<IDialogQueueManager>().To<DialogQueueManager>().CrossContext();
    Bind<Interruptions>().ToSelf().CrossContext();
    Bind<ILegacyDialogFactory>().To<LegacyDialogFactory>().CrossContext();
    Bind<sequencer::IActionResponder>().To<DialogSystem>().ToName(sequencer::EventActionSystem::Dialog).CrossContext();
    Bind<WaitingAlertController>().ToSelf();
    // One binding with two keys: OnInit asks for the handler by its own type, and other code can
    // ask for IExceptionHandler. Separate instances would each listen to the failure signals and
    // keep their own idea of whether a failure is on screen.
    Bind<NetworkEventHandler>().Bind<IExceptionHandler>().To<NetworkEventHandler>().CrossContext();
    // Decided once, while the bindings are made; a later change of offlineEnabled doesn't swap the
    // handler.
    if (GetInstance<ConfigManager>().Config().offlineEnabled) {
      Rebind<network::INetworkErrorHandler>().To<NetworkErrorOfflineHandler>().CrossContext();
    } else {
      Rebind<network::INetworkErrorHandler>().To<NetworkErrorHandler>().CrossContext();
    }
  }
  void OnInit() override {
    GetInstance<network::INetworkErrorHandler>();
    // The result is dropped because creating the object is the point: its constructor subscribes
    // to the failure signals, which would otherwise go unheard until something else asked for it.
    GetInstance<NetworkEventHandler>();
    for (const auto& [id, show] : GetInstance<FeatureRegistry>().Table<LegacyDialogs>().byId)
      show.AddCheck(GetContext());
    // The factory is looked up once, here, and the listener keeps a reference to it. OnRemove must
    // therefore end the subscription before the factory goes away.
    addressNotOpened_ = GetInstance<Device>().AddressNotOpened().AddListener(
        [&dialogs = GetInstance<ILegacyDialogFactory>()](const std::string& address) {
          ShowUnopenedAddress(dialogs, address);
        });
  }
  void OnRemove() override { addressNotOpened_.End(); }

  Subscription addressNotOpened_;
};

}  // namespace

void AddDialogs(FeatureRegistry& features) {
  features.AddRootModule<DialogBindings>();
  features.Table<config::KnownNames>().Add<DialogType>("Dialog action");
  features.Table<sequencer::EventNames>().Add(
      {"MainPurchaseDialogClosedWithCloseButton", "InsufficientFundsToSpinClosedWithCloseButton"});
  features.AddComponent<Dialog>("Dialog");
  features.AddComponent<SliderDialog>("SliderDialog");
  features.AddComponent<ConnectionErrorDialog>("ConnectionErrorDialog");
  features.AddComponent<AccountResetDialog>("AccountResetDialog");
  features.AddComponent<PanhandlingLoginDialog>("PanhandlingLoginDialog");
  features.AddComponent<AlertBase>("AlertBase");
  features.AddComponent<Alert>("Alert");
  features.AddComponent<WaitingAlert>("WaitingAlert");
  features.AddComponent<CardSliderPageIndicator>("CardSliderPageIndicator");
  features.AddComponent<CenteredGrid>("CenteredGrid");
  features.Table<sequencer::CommonActions>().Add(&AddCloseElementAction);
  // Evaluated for the action that the source holds when the parameters are filled in. If
  // GetDialogEverOpened is false for its id, isFirstTimeOpen becomes true, so the result depends
  // on whether the opening has been recorded by then.
  features.Table<EventParamProviders>().AddToElementEvents(
      [](Uses<DialogUtils, ISource<sequencer::EventAction>> services, sequencer::EventParams& params) {
        const std::string& id = services.Get<ISource<sequencer::EventAction>>().Get().actionId;
        params.isFirstTimeOpen = !services.Get<DialogUtils>().GetDialogEverOpened(id);
      });

  auto& documents = features.Table<config::DocumentTypes>();
  documents.AddAction<LunetDialogConfig>("Dialog", "LunetDialog");
  documents.Add<LunetDialogConfig>("*Dialog");
}

}  // namespace velkor::ui
