/*
 * Follows the reels, the current dialog and the tutorial's shroud frame by frame, and names what
 * opens while the reels turn though nobody has just touched the screen. Each frame is compared
 * with the state kept from the one before, so the steps of a look depend on their order. A find
 * has to last for a moment before it is returned.
 */
#include "tests/soak/checks/interruption_check.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/reels_view.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/open_screen.h"

namespace velkor::soak {
namespace {

constexpr double kSecondsForAnAnswer = 0.7;
/// A spin closes a hint, which then fades out.
constexpr double kLongestFade = 1;
constexpr double kLongestSwing = 0.3;

}  // namespace

bool IsUrgent(const ui::IActiveDialog& dialog) {
  if (const auto* message = dynamic_cast<const ui::Dialog*>(&dialog))
    return message->GetPriority() >= ui::DialogPriority::WARNING;
  return dialog.Action() && dialog.Action()->Param("Priority");
}

/// Whether the symbols of the last reel have been moving for some frames.
bool InterruptionCheck::DoReelsTurn(const ui::IMainController& screens) {
  const auto* slot = ui::FindInScreen<slots::BasicSlotsModel>(screens);
  if (!slot || slot->CurrentSpinState() != slots::SpinState::Spinning) return false;
  const auto& reels = *ui::FindInScreen<slots::ReelsView>(screens);
  // Motion is judged by the height of the last reel's first child. Six frames in a row with a new
  // height count as turning; one with the same height starts the count again.
  const auto symbols = reels.GetReel(reels.ReelCount() - 1).GetGameObject().Children();
  const float height = symbols.empty() ? 0 : symbols.front()->Position().y;
  movingFrames_ = std::exchange(symbolHeight_, height) == height ? 0 : movingFrames_ + 1;
  return movingFrames_ > 5;
}

std::vector<Problem> InterruptionCheck::Update(const CheckedFrame& frame) {
  if (frame.hasFaults) return {};
  const std::string opened = FindInterruption(frame);
  if (opened.empty()) return {};
  // Without this, the same dialog would be returned again in the next frame.
  opened_.reset();
  hintSince_ = frame.now;
  return {{opened + " opened by itself while the reels turned."}};
}

std::string InterruptionCheck::FindInterruption(const CheckedFrame& frame) {
  Context& client = frame.client;
  const double now = frame.now;
  if (!frame.scene.System<Input>().Touches().empty()) touched_ = now;
  const bool doReelsTurn = DoReelsTurn(client.Get<ui::IMainController>());
  const bool didReelsTurn = std::exchange(didReelsTurn_, doReelsTurn);
  const ui::IActiveDialog* dialog = client.Get<ui::IDialogQueueManager>().CurrentDialog();
  const Ref<GameObject> before = std::exchange(dialog_, dialog ? &dialog->Object() : nullptr);
  // With a last touch at 9.0 s, a dialog that is new at 10.0 s is noted, since 9.7 s has passed.
  // It is named after 10.3 s, if the reels still turn then.
  if (didReelsTurn && dialog && dialog_ != before && now > touched_ + kSecondsForAnAnswer && !IsUrgent(*dialog))
    opened_ = now;
  // Reels that have just stopped may still swing back.
  if (!doReelsTurn) opened_.reset();
  if (opened_ && dialog && now > *opened_ + kLongestSwing) return dialog_->Name();

  const bool showsHint =
      doReelsTurn && client.Get<ui::ISlotsTutorialManager>().IsShroudActive() && frame.scene.FindDeep("TutorialShroud");
  if (!showsHint) hintSince_ = now;
  return now > hintSince_ + kLongestFade ? "A hint" : "";
}

}  // namespace velkor::soak
