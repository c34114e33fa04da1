#pragma once

#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

namespace velkor::games {

/// "GameRoot": the parent of the objects that a game creates in code.
class GameRootView {
 public:
  INJECT(GameRootView(ContextView& view));

  GameObject& Get() const { return *root_; }

 private:
  Ref<GameObject> root_;
};

}  // namespace velkor::games
