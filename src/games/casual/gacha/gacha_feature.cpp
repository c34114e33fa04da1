/*
 * Registers the gacha game with the framework: its event names, its game kind, the document types
 * of its configs and the bindings that its context needs. AddGacha fills the tables of the
 * registry, while BasicGachaBindingModule ties the framework's interfaces to the classes of this
 * game. The state source makes no request of its own and passes the loading on to the collections
 * controller.
 */
#include "games/casual/gacha/gacha_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "games/casual/gacha/basic_gacha_config.h"
#include "games/casual/gacha/basic_gacha_controller.h"
#include "games/casual/gacha/collection_celebration.h"
#include "games/core/context/game_kinds.h"
#include "games/core/game_state.h"
#include "meta/collections/collections_api_controller.h"
#include "sequencer/playback/event_names.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/elements/element_config.h"

namespace velkor::casual {

namespace {

/// The machines have no state of their own: they show the player's collections.
class BasicGachaStateSource final : public games::IGameStateSource {
 public:
  INJECT(BasicGachaStateSource(meta::CollectionsApiController& collections)) : collections_(collections) {}
  Task<bool> CoLoadState() override {
    co_return co_await collections_.CoGetCollectionsState(network::CallKind::Interactive);
  }

 private:
  meta::CollectionsApiController& collections_;
};

class BasicGachaBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<games::IGameStateSource>().To<BasicGachaStateSource>();
    Rebind<games::IGameEngineView>().Bind<BasicGachaView>().To<BasicGachaView>();
    // One class serves all four types, so code that asks for any of them reaches
    // BasicGachaController.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<games::IBILogger>()
        .Bind<PremiumGameController>()
        .To<BasicGachaController>();
    Bind<CollectionCelebration>().ToSelf();
    Rebind<games::GameSubViewHooks>().To<PremiumGameSubViewHooks>();
  }
};

}  // namespace

void AddGacha(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicGachaEvent>();
  features.Table<config::KnownNames>().Add("feature", {"Gacha"});
  // The same module is also registered by name below, so a binding added to it applies to both
  // uses.
  features.Table<games::GameKinds>().Add<BasicGachaConfig, PremiumGameBindings, BasicGachaBindingModule>(
      games::GameLoaderType::BasicGacha);
  features.Table<config::DocumentTypes>().AddAction<BasicGachaConfig>("Game", "BasicGacha");
  features.Table<config::DocumentTypes>().Add<ui::LunetDialogConfig>("EducationDialog-Gacha");
  features.Table<config::DocumentTypes>().Add<ui::ElementConfig>("BoosterCelebrationElement");
  features.AddModule<BasicGachaBindingModule>("basicgacha");
}

}  // namespace velkor::casual
