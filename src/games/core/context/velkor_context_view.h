#pragma once

#include "base/async/task.h"
#include "engine/scene/component.h"
#include "games/forward.h"
#include "sequencer/routing/reroute_transfer.h"

namespace velkor::games {

/// The life cycle of one open game, on the object "GameContext" that owns its context. Its driver, the sub view adapter
/// or the sub-game loader, starts the context and takes the steps in the order in which they are declared. A step that
/// fails throws.
class VelkorContextView final : public Component {
 public:
  /// A game of the action's kind, in a context below `services`, with the modules that the action names. Throws a
  /// `ConfigException` for an unknown kind or module, and leaves nothing behind then.
  static VelkorContextView& Create(Uses<ui::ConfiguredContexts, FeatureRegistry> services,
                                   const sequencer::EventAction& action, GameObject& parent);

  Context& GetContext() const;

  Task<> CoLoadConfig();
  Task<> CoLoadState();

  /// Whether the player belongs elsewhere. Then only `CoHandleReroute` follows.
  sequencer::RerouteTransfer GetRerouteTransfer() const;
  Task<> CoHandleReroute();

  /// The document's "Views".
  Task<> CoBuild();
  /// The screens of the init setting, then the game's model, view and controller.
  Task<> CoInit();
  /// For sub-games; a game that fills the screen has `GameSubViewHooks`.
  Task<> CoIntro();
  Task<> CoOutro();
  /// Lets the controller clean up while its views still exist.
  void OnDestroyed() override;

 private:
  void AddCheats();

  IGameEntryExitController* controller_ = nullptr;  // once it is being initialised
};

}  // namespace velkor::games
