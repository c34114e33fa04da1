/*
 * Passes the calls of a whole-screen view on to one game. Loading, rerouting and building go
 * straight to the game's context view, while appearance, animations and HUD questions go through
 * the hooks in its context. `SetContextView` must come before everything else, and `StartContext`
 * before the data is loaded.
 */
#include "games/core/context/game_engine_sub_view_adapter.h"

#include "framework/context.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "games/core/context/velkor_context_view.h"

namespace velkor::games {

void GameEngineSubViewAdapter::SetContextView(VelkorContextView& game) {
  game_ = game;
  game.GetContext().AddCrossContextValue<ui::ISubViewController>(*this);
}

void GameEngineSubViewAdapter::StartContext() { game_->GetContext().Start(); }

Task<> GameEngineSubViewAdapter::CoLoadData(sequencer::EventAction) {
  // The document comes first, because loading the state skips extra documents that the context
  // already holds.
  co_await game_->CoLoadConfig();
  co_await game_->CoLoadState();
}

bool GameEngineSubViewAdapter::ShouldReroute() const { return game_->GetRerouteTransfer().shouldReroute; }

Task<> GameEngineSubViewAdapter::CoHandleReroute() { co_await game_->CoHandleReroute(); }

sequencer::EventAction GameEngineSubViewAdapter::GetRerouteEventAction() const {
  return game_->GetRerouteTransfer().eventAction;
}

Task<> GameEngineSubViewAdapter::CoInitSubView() {
  co_await game_->CoBuild();
  co_await NextFrame();  // so that none takes long
  co_await game_->CoInit();
}

Context* GameEngineSubViewAdapter::GetContext() const { return game_ ? &game_->GetContext() : nullptr; }

// Looked up anew on each call, so a caller gets null, and its own fallback, until the context has
// started.
GameSubViewHooks* GameEngineSubViewAdapter::Hooks() const {
  return game_ && game_->GetContext().IsStarted() ? game_->GetContext().TryGet<GameSubViewHooks>() : nullptr;
}

std::vector<std::string> GameEngineSubViewAdapter::GetBundleDependencies() const {
  return Hooks() ? Hooks()->GetBundleDependencies() : std::vector<std::string>();
}

bool GameEngineSubViewAdapter::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const {
  return Hooks() && Hooks()->IsMainViewHudItemVisible(type);
}

// There is no fallback here or in the opening animation: the context must have started by now.
void GameEngineSubViewAdapter::OnViewWillAppear() { Hooks()->OnViewWillAppear(); }

TaskHandle GameEngineSubViewAdapter::PlayOpeningAnimation() {
  return opening_ = GetContext()->Runner().Start(Hooks()->CoPlayOpeningAnimation());
}

void GameEngineSubViewAdapter::OnViewWillDisappear() {
  // An opening animation that is still running is stopped before the hooks hear that the view
  // leaves.
  opening_.Stop();
  SubViewController::OnViewWillDisappear();
  if (Hooks()) Hooks()->OnViewWillDisappear();
}

TaskHandle GameEngineSubViewAdapter::PlayClosingAnimation() {
  return Hooks() ? GetContext()->Runner().Start(Hooks()->CoPlayClosingAnimation()) : TaskHandle();
}

}  // namespace velkor::games
