#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::games {

/// How a game behaves as a whole screen. A kind of game rebinds it to change the defaults.
class GameSubViewHooks {
 public:
  using Dependencies = Uses<ui::ContextConfigs, IGameEntryExitController>;

  INJECT(GameSubViewHooks(Dependencies services)) : services_(services) {}
  virtual ~GameSubViewHooks() = default;

  /// Those of the context's documents.
  virtual std::vector<std::string> GetBundleDependencies() const;
  /// The common items, with the player's real chips.
  virtual bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const;

  virtual void OnViewWillAppear() {}
  virtual Task<> CoPlayOpeningAnimation();
  virtual void OnViewWillDisappear() {}
  virtual Task<> CoPlayClosingAnimation();

 protected:
  Dependencies services_;
};

}  // namespace velkor::games
