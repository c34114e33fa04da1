/*
 * Registers the casual games: their event names, their binding modules by name, their kinds of
 * game and their sequencer actions. Crumbleton and Glyphwell are both built on the picker's config
 * and the timed game's module, and each adds a module with its own grid, view and controller. The
 * dice and the capsule draw register themselves through their own functions.
 */
#include "games/casual/casual_feature.h"

#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/picker/picker_bindings.h"
#include "games/casual/crumbleton/crumbleton_controller.h"
#include "games/casual/crumbleton/crumbleton_view.h"
#include "games/casual/dice/dice_feature.h"
#include "games/casual/gacha/gacha_feature.h"
#include "games/casual/glyphwell/glyphwell_controller.h"
#include "games/casual/glyphwell/glyphwell_model.h"
#include "games/casual/glyphwell/glyphwell_view.h"
#include "games/casual/premium/premium_game.h"
#include "games/casual/timed/casual_game_binding_module.h"
#include "games/casual/timed/casual_game_prizes.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"

namespace velkor::casual {

namespace {

// Used twice: CrumbletonBindingModule adds the action to the map of its context, and
// AddCasualGames lists this function among the local actions. The targets join the objects that
// CrumbletonView::Scroll moves, so scenery can travel along with the tower.
void AddCrumbletonActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetScrollObjects", [](CrumbletonView& view, const sequencer::TargetsParams& p) {
    for (const sequencer::TargetGameObject& target : p.targets) view.AddScrollObject(target.Get());
  });
}

class CrumbletonBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<CrumbletonGrid>().ToSelf();
    Bind<IGameSpecificCasualGameView>().Bind<CrumbletonView>().To<CrumbletonView>();
    Bind<IGameSpecificCasualGameController>().To<CrumbletonController>();
  }
  // Waits until the bindings are made, because it already takes an instance from the container.
  void OnPostBind() override { AddCrumbletonActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

class GlyphwellBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<GlyphwellGrid>().ToSelf();
    // Crumbleton makes do with the model that is bound already, while Glyphwell puts its own in
    // its place. This module must therefore follow any other that binds the interface.
    Rebind<IGameSpecificCasualGameModel>().Bind<GlyphwellModel>().To<GlyphwellModel>();
    Bind<IGameSpecificCasualGameView>().Bind<GlyphwellView>().To<GlyphwellView>();
    Bind<IGameSpecificCasualGameController>().To<GlyphwellController>();
  }
};

// Bound at the root and across contexts, so that the counts aren't tied to the context of a single
// game.
class SharedCasualGameBindings final : public ContextBindingModule {
  void OnBind() override { Bind<PremiumGameCounts>().ToSelf().CrossContext(); }
};

// The order of the modules matters: picker first, then what timed games share, then the game's own
// module, whose rebindings replace what the earlier ones have bound.
template <class Module>
void AddTimedGame(FeatureRegistry& features, games::GameLoaderType type) {
  bonus::AddBonusGameKind<bonus::BasicPickerConfig, bonus::BasicPickerBindingModule, CasualGameBindingModule, Module>(
      features, type);
}

}  // namespace

void AddCasualGames(FeatureRegistry& features) {
  features.AddRootModule<SharedCasualGameBindings>();
  features.Table<sequencer::EventNames>().Add<CasualGameEvent>();
  features.Table<sequencer::EventNames>().Add<CrumbletonCasualGameEvent>();
  features.Table<sequencer::EventNames>().Add<GlyphwellCasualGameEvent>();
  features.AddModule<CasualGameBindingModule>("casualgame");
  features.AddModule<CrumbletonBindingModule>("crumbleton");
  features.AddModule<GlyphwellBindingModule>("glyphwell");
  AddDice(features);
  AddGacha(features);
  AddTimedGame<CrumbletonBindingModule>(features, games::GameLoaderType::Crumbleton);
  AddTimedGame<GlyphwellBindingModule>(features, games::GameLoaderType::Glyphwell);
  features.Table<sequencer::LocalActions>().Add(&AddCasualGameActions);
  features.Table<sequencer::LocalActions>().Add(&AddCrumbletonActions);
}

}  // namespace velkor::casual
