/*
 * Plugs the platform services into the application. `AddPlatform` registers the root module, the
 * components and the entries that this feature adds to shared tables. The module first binds the
 * services for all contexts, then creates those that have to listen from the start and calls their
 * `Init`. The edition's configuration decides which notification scheduler is bound.
 */
#include "platform/platform_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "platform/deep_links/deeplink_manager.h"
#include "platform/native_bridge.h"
#include "platform/notification_bi_logger.h"
#include "platform/notifications/i_notification_plugin.h"
#include "platform/notifications/local_notification_schedulers.h"
#include "platform/persistent_player_prefs_manager.h"
#include "platform/platform_hooks.h"
#include "platform/quality_manager.h"
#include "platform/sharing/native_share_controller.h"
#include "platform/sharing/screenshot_handler.h"
#include "platform/sharing/share_button_controller.h"
#include "platform/support/help_dialog.h"
#include "platform/support/helpshift_callback.h"
#include "platform/support/helpshift_manager.h"
#include "platform/support/helpshift_notification_controller.h"
#include "platform/support/i_support_user.h"
#include "platform/support/local_support_desk.h"
#include "platform/thread_manager.h"
#include "platform/util_action_system.h"
#include "player/player_progress_manager.h"
#include "sequencer/playback/event_names.h"

namespace velkor::platform {
namespace {

// Local to this file, and reaches the application only through `AddRootModule` below.
class PlatformBindings final : public ContextBindingModule {
  void OnBind() override {
    // Replaces the binding of the network interface, so that a request for it leads to the
    // `NativeBridge` that `OnInit` creates.
    Rebind<network::INativeBridge>().Bind<NativeBridge>().To<NativeBridge>().CrossContext();
    BindShared<PersistentPlayerPrefsManager, QualityManager, ThreadManager, DeeplinkManager, NotificationBILogger>();
    BindShared<NotificationManager, INotificationPlugin, NativeShareController, ScreenshotHandler>();
    BindShared<HelpshiftManager, HelpshiftCallback, ISupportUser>();
    // These interfaces have default bodies and are bound to themselves, so callers always get an
    // object, even when no later feature rebinds them. An edition without an hourly bonus, for
    // example, gets an empty time from the default.
    BindShared<IPunchCardReminders, IHourlyBonusReminders, IQuestReminders, ICollectionBookActions,
               ISocialController>();
    // Callers depend on the interface; this is the one place that names the desk behind it.
    Bind<ISupportDesk>().To<LocalSupportDesk>().CrossContext();
    // Bound under a name, since the responder is looked up by its action system and not by its
    // type alone.
    Bind<sequencer::IActionResponder>()
        .To<UtilActionSystem>()
        .ToName(sequencer::EventActionSystem::UtilActions)
        .CrossContext();
    // The configuration is read while binding, so `ConfigManager` must be obtainable before this
    // module runs. The choice is made once here and doesn't follow a later change of the setting.
    if (GetInstance<ConfigManager>().Config().edition.hasConfiguredReminders) {
      Bind<ILocalNotificationScheduler>().To<HQLocalNotificationScheduler>().CrossContext();
    } else {
      Bind<ILocalNotificationScheduler>().To<DMLocalNotificationScheduler>().CrossContext();
    }
  }

  void OnInit() override {
    GetInstance<NativeBridge>();  // first, so that it saves the preferences before other listeners of a pause run
    GetInstance<QualityManager>();
    // Binding alone starts nothing: each of these is created by `GetInstance` and begins its work
    // in `Init`.
    GetInstance<NotificationManager>().Init();
    GetInstance<HelpshiftManager>().Init();
    GetInstance<DeeplinkManager>().Init();
    GetInstance<NotificationBILogger>().Init();
    GetInstance<ScreenshotHandler>().Init();
    // The lambda captures the manager by reference, so the manager is created now and not at the
    // first reset.
    accountReset_ = GetInstance<player::PlayerProgressManager>().ResetAccountSignal().AddListener(
        [&prefs = GetInstance<PersistentPlayerPrefsManager>()] { prefs.ClearNonPersistentPrefs(); });
  }

  // The fold over the comma operator makes one binding for each type, in the order of the list.
  template <class... Types>
  void BindShared() {
    (Bind<Types>().ToSelf().CrossContext(), ...);
  }

  // Keeps the listener for account resets for as long as the module lives.
  Subscription accountReset_;
};

}  // namespace

void AddPlatform(FeatureRegistry& features) {
  features.AddRootModule<PlatformBindings>();
  // Names and types that configuration documents may use are added to shared tables here, so the
  // tables needn't know this feature.
  features.Table<sequencer::EventNames>().Add({"RatingsAndReviewDisplayed"});
  features.Table<config::KnownNames>().Add<UtilAction>("UtilActions action");
  features.AddComponent<HelpDialog>("HelpDialog");
  features.AddComponent<HelpshiftNotificationController>("HelpshiftNotificationController");
  features.AddComponent<ShareButtonController>("ShareButtonController");
  features.Table<config::DocumentTypes>().Add<LocalNotificationConfig>("LocalNotification");
}

}  // namespace velkor::platform
