/*
 * Registers the developer tools in three ways: as a root module that binds the cheats and
 * overlays, as components that templates can name, and as types for certain documents. The module
 * looks at the configuration when its hooks run. Components and document types are registered
 * without regard to it.
 */
#include "devtools/devtools_feature.h"

#include "config/document_types.h"
#include "devtools/cheats/balance_cheats.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/cheat_trigger_config.h"
#include "devtools/cheats/developer_cheat.h"
#include "devtools/cheats/developer_cheat_builder.h"
#include "devtools/cheats/saga_cheats.h"
#include "devtools/gui/event_action_executer.h"
#include "devtools/overlays/debug_overlays.h"
#include "devtools/scene_loader/scene_loader_bootstrap.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "framework/context_binding_module.h"
#include "framework/feature_registry.h"
#include "framework/prefs/player_prefs.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/elements/element_config.h"

namespace velkor::devtools {
namespace {

// `OnInit` asks for types that `OnBind` binds, so both hooks have to depend on the same flag.
class CheatBindings final : public ContextBindingModule {
  bool HasCheats() const { return GetInstance<ConfigManager>().Config().hasCheats; }

  // Binds the types one after another, in the order of the list.
  template <class... Types>
  void BindToSelves() {
    (Bind<Types>().ToSelf(), ...);
  }

  void OnBind() override {
    if (!HasCheats()) return;
    BindToSelves<BalancesCheatApiController, CollectionsCheatApiController, HourlyBonusCheatApiController,
                 VelkorCounterCheatApiController, QuestsCheatApiController, ResetApiController,
                 ServerCheatApiController>();
    BindToSelves<BalanceCheats, SagaCheats, CheatPanelMemory, DeveloperCheat, DeveloperCheatBuilder, DebugOverlays>();
    // Callers can ask for the interface or for the class; both lead to `CheatManager`.
    Bind<ICheatManager>().Bind<CheatManager>().To<CheatManager>();
  }

  void OnInit() override {
    if (!HasCheats()) return;
    // The result isn't needed, only the instance: its `LogHistory` exists from here on, before
    // anyone opens the log viewer.
    GetInstance<DebugOverlays>();
    GetInstance<CheatManager>();
    GetInstance<DeveloperCheatBuilder>().Init();
  }
};

}  // namespace

void AddDevTools(FeatureRegistry& features) {
  features.AddRootModule<CheatBindings>();
  features.AddComponent<EventActionExecuter>("EventActionExecuter");
  AddSceneComponents(features);
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<CheatTriggerConfig>("CheatTrigger");
  // Both documents have the same type, but each id needs its own entry.
  for (const char* id : {"TimelineDemo2", "VXM-Main-02-5pkg"}) documents.Add<ui::LunetDialogConfig>(id);
  documents.Add<ui::ElementConfig>("PurchaseBonusTray");
}

}  // namespace velkor::devtools
