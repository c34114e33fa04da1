/*
 * Hides the list by moving its root far away, and animates single cells through the list's slides.
 * The intro brings the root back, slides the visible cards in one after another, enables them and
 * then starts a slower pass over the rest. The outro first stops whatever still runs in the shared
 * task scope, so the two never move the cards at once.
 */
#include "lobby/grid/lobby_animations_controller.h"

#include "engine/animation/tween.h"
#include "framework/config_manager.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_index_model.h"
#include "ui/view_locker_manager.h"

namespace velkor::lobby {

namespace {

constexpr float kHideDistance = 10000, kSlideDistance = 5000;
constexpr float kIntroDelay = 0.4f, kSlideTime = 0.15f, kCardInterval = 0.03f, kLazyIntroInterval = 1;  // seconds

}  // namespace

void LobbyAnimationsController::Hide() {
  SetHidden(true);
  list_.ScrollStarted();
}

void LobbyAnimationsController::SetHidden(bool isHidden) {
  // The root moves by a relative distance, so a repeated call must do nothing or the offset would
  // add up.
  if (std::exchange(isHidden_, isHidden) == isHidden) return;
  GameObject& root = list_.Parent();
  root.SetLocalPosition(root.LocalPosition() + Vector3(0, isHidden ? kHideDistance : -kHideDistance));
}

Task<> LobbyAnimationsController::CoIntro() {
  Subscription lock = locker_.Lock(ui::LockerResponsible::Lobby);
  index_.StartIndexTracking();
  co_await CoPause(kIntroDelay);
  SetHidden(false);
  for (const Ref<ListViewElement>& card : list_.GetVisibleElements(true)) {
    if (card) card->Intro();
  }
  co_await CoSlideCards(kSlideDistance, 0, Ease::CubicOut);
  lock.End();
  // Cards take input only now, after the slide has ended and the lock is released. This also
  // undoes the ScrollStarted of Hide.
  list_.ScrollFinished();
  tasks_.Start(CoLazyIntro());
}

Task<> LobbyAnimationsController::CoLazyIntro() {
  // The size and the element are read anew in each round, because the list can be replaced while
  // this waits. The local copy of the reference stays valid for the same reason.
  for (size_t i = 0; i < list_.GetAllElements().size(); ++i) {
    const Ref<ListViewElement> card = list_.GetAllElements()[i];
    if (!card || card->IntroPlayed()) continue;
    co_await card->Intro();
    co_await Seconds(kLazyIntroInterval);
  }
}

TaskHandle LobbyAnimationsController::Outro() {
  tasks_.StopAll();
  index_.StopIndexTracking();
  list_.ScrollStarted();
  const auto [first, end] = list_.VisibleCells(true);
  // The first cell includes the padding columns, so this looks at the first cell in that range,
  // not necessarily the leftmost in view.
  if (first < end && !list_.Cells()[first].collection.empty()) return tasks_.Start(CoOutro());
  Hide();
  return {};
}

Task<> LobbyAnimationsController::CoOutro() {
  const Subscription lock = locker_.Lock(ui::LockerResponsible::Lobby);
  co_await CoSlideCards(0, kSlideDistance, Ease::CubicIn);
}

Task<> LobbyAnimationsController::CoSlideCards(float from, float to, Ease ease) {
  const auto [first, end] = list_.VisibleCells(true);
  // All cells go to the start position first; otherwise those waiting for their turn would show at
  // their resting place in an intro.
  for (int cell = first; cell < end; ++cell) list_.SetSlide(cell, from);
  Tween last;
  for (int cell = first; cell < end; ++cell) {
    const Ref<ListViewElement> card = list_.GetAllElements()[cell];
    if (!card) continue;
    const auto slide = [&list = list_, cell](float distance) { list.SetSlide(cell, distance); };
    last = Tween(card->Object(), config_.Config().MasterAnimationTuner(kSlideTime), ease)
               .Value<float>(from, to, slide)
               .Start();
    // Staggers the starts. Before tuning, the sixth card starts 0.15 seconds after the first and
    // ends at 0.3.
    co_await CoPause(kCardInterval);
  }
  // All slides take equally long, so the one started last is also the last to end.
  co_await last;
}

Task<> LobbyAnimationsController::CoPause(float seconds) {
  const float tuned = config_.Config().MasterAnimationTuner(seconds);
  // A tuned time of zero skips the wait altogether, instead of giving up a turn to the runner.
  if (tuned > 0) co_await Seconds(tuned);
}

}  // namespace velkor::lobby
