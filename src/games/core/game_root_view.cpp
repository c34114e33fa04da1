/*
 * Creates "GameRoot" below the context view's object, in that view's scene.
 */
#include "games/core/game_root_view.h"

#include "engine/scene/scene.h"
#include "framework/context_view.h"

namespace velkor::games {

GameRootView::GameRootView(ContextView& view) : root_(view.GetScene().Create("GameRoot", &view.Object())) {}

}  // namespace velkor::games
