/*
 * Opens a game inside the running one. `CoLoad` creates it and handles the outcome, while `CoOpen`
 * takes it from a started context to its intro. If it reroutes, the sub-game is removed and the
 * host resumes; if it throws, it is removed and the host reloads.
 */
#include "games/core/context/sub_game_loader.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/draw/clip_rectangle.h"
#include "engine/draw/texture_loader.h"
#include "engine/scene/game_object.h"
#include "framework/context.h"
#include "games/core/context/velkor_context_view.h"
#include "games/core/game_reloader.h"
#include "ui/elements/views/view_container.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/nine_point_anchor.h"

namespace velkor::games {

TaskHandle SubGameLoader::LoadSubGame(const sequencer::EventAction& action) { return tasks_.Start(CoLoad(action)); }

Task<> SubGameLoader::CoLoad(sequencer::EventAction action) {
  // The parameter is a copy, so the caller's action keeps its modules; the sub-game gets those of
  // its kind and the extensions.
  action.bindingModules.clear();
  // Declared outside the `try` so that the handler can destroy a half-opened game. It is still
  // empty if `Create` itself threw.
  Ref<VelkorContextView> game;
  try {
    GameObject& center = services_.Get<ui::ViewContainer>().ViewAnchors().GetAnchor(AnchorLocation::MiddleCenter);
    game = VelkorContextView::Create(services_, action, center);
    if (co_await CoOpen(*game)) co_return;
    // The sub-game goes before the host resumes, so the two don't run at once.
    game->Object().Destroy();
    if (auto* host = services_.TryGet<ISubGameHost>()) host->ResumeAfterSubGame();
  } catch (const std::exception& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "Could not open the game '{}'.", action.actionId);
    if (game) game->Object().Destroy();
    services_.Get<GameReloader>().Reload();
  }
}

Task<bool> SubGameLoader::CoOpen(VelkorContextView& game) {
  game.GetContext().Start();
  co_await game.CoLoadConfig();
  // A sign-in restarts the application as its dialogs close, which is when the slot goes on. The game is the previous
  // account's then.
  co_await NextFrame();
  const auto& locker = services_.Get<ui::ViewLockerManager>();
  co_await Until([&locker] { return !Contains(locker.Holders(), ui::LockerResponsible::Bootstrapper); });
  co_await game.CoLoadState();
  if (game.GetRerouteTransfer().shouldReroute) {
    co_await game.CoHandleReroute();
    co_return false;
  }
  // Nothing of it is drawn before all of it can be.
  auto& curtain = game.Object().AddComponent<ClipRectangle>();
  co_await game.CoBuild();
  co_await game.CoInit();
  co_await services_.Get<TextureLoader>().CoWaitUntilReady();
  curtain.SetEnabled(false);
  // Started but not awaited, so that loading counts as done once the intro begins.
  game.GetContext().Runner().Start(game.CoIntro());
  co_return true;
}

}  // namespace velkor::games
