/*
 * Measures two waits of a slot in play: since_ is when it last moved on or was held up by
 * something on the screen, panelOpened_ the last moment without an open panel during play. Update
 * moves each mark forward in every frame in which its wait doesn't apply, and reports a problem
 * when either lies too far back. The small queries return what the latest Update has stored.
 */
#include "tests/soak/checks/standstill_check.h"

#include "framework/context.h"
#include "games/slots/model/basic_slots_model.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/open_screen.h"

namespace velkor::soak {
namespace {

constexpr double kLongestCelebration = 25;
constexpr double kSecondsToClose = 10;  // what else is open may close first, and a hint fades

/// Null on other screens.
const slots::BasicSlotsModel* FindSlot(const ui::IMainController& screens) {
  return screens.IsTransitioning() ? nullptr : ui::FindInScreen<slots::BasicSlotsModel>(screens);
}

}  // namespace

std::vector<Problem> StandstillCheck::Update(const CheckedFrame& frame) {
  using enum slots::SpinState;
  Context& client = frame.client;
  const double now = frame.now;
  const slots::BasicSlotsModel* slot = FindSlot(client.Get<ui::IMainController>());
  // No slot counts as Exit, which IsPlaying() rules out, so both marks keep moving.
  const slots::SpinState state = slot ? slot->CurrentSpinState() : Exit;
  const int spins = slot ? slot->numSpinsThisSession : 0;  // without a win, the next may begin in the same frame
  hasChanged_ = std::exchange(state_, state) != state || std::exchange(spins_, spins) != spins;
  const bool isPanelOpen = client.Get<ui::Interruptions>().IsAnythingOpen();
  const bool isCovered = client.Get<ui::IAlertManager>().IsDialogVisible();  // nobody can close a panel then
  const bool isPlayerAsked = client.Get<ui::IDialogQueueManager>().IsDialogVisible() || isCovered ||
                             client.Get<ui::ISlotsTutorialManager>().IsShroudActive() || isPanelOpen;
  if (hasChanged_ || !IsPlaying() || isPlayerAsked) since_ = now;
  if (!IsPlaying() || !isPanelOpen || isCovered) panelOpened_ = now;
  waitsForPanel_ = now > panelOpened_ + kLongestCelebration;
  // A panel open since second 100 sets waitsForPanel_ after 125 and is reported after 135.
  const bool staysOpen = now > panelOpened_ + kLongestCelebration + kSecondsToClose;
  if (!staysOpen && now <= since_ + kLongestCelebration) return {};
  // Both waits start again, so a slot that stays stuck is reported once per full wait, not in
  // every frame.
  since_ = panelOpened_ = now;
  return {{fmt::format("Play stands still in {}.", EnumName(state))}};
}

bool StandstillCheck::IsPlaying() const {
  using enum slots::SpinState;
  return state_ != Init && state_ != WaitingForInput && state_ != Pause && state_ != Exit;
}

}  // namespace velkor::soak
