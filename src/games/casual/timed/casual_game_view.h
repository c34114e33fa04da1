#pragma once

#include "base/async/subscription.h"
#include "engine/scene/game_object.h"
#include "engine/scene/ref.h"
#include "games/casual/timed/casual_game_model.h"
#include "games/forward.h"

#include <string>

namespace velkor::casual {

/// The board of one game.
class IGameSpecificCasualGameView {
 public:
  virtual ~IGameSpecificCasualGameView() = default;
  /// Builds the tiles. Throws a `ConfigException` when the document doesn't describe a board.
  virtual Task<> CoInitGridView(Ref<GameObject> gridParent) = 0;
  virtual bool HasGrid() const = 0;
};

/// The picker's options, and what both games have around their board.
class CasualGameView final : public games::IGameEngineView {
 public:
  using Dependencies = Uses<bonus::BasicPickerView, CasualGameConfig, CasualGameModel, sequencer::IEventExecutor>;

  INJECT(CasualGameView(Dependencies services)) : services_(services) {}

  Task<> CoInit() override;
  void CleanUp() override;

  /// Until play starts, a tap on it skips the instructions.
  void InitInstructionsPlaque(GameObject& plaque);
  void CleanUpInstructionsPlaque() { plaquePressed_.End(); }
  /// Each tap on it raises "ShowEasterEgg".
  void InitEasterEgg(GameObject& easterEgg);

 private:
  Dependencies services_;
  Subscription plaquePressed_;
  Subscriptions easterEggsPressed_;
};

/// An inactive instance of an entry of "Tiles", to make tiles from. Throws a `ConfigException` when it can't be loaded.
Task<GameObject*> CoBuildTileTemplate(Uses<CasualGameConfig, config::IAssetBundleLoader> services, std::string name,
                                      Ref<GameObject> parent);

}  // namespace velkor::casual
