/*
 * Fills the picker with one entry for each age and turns the selected index back into an age.
 * `CoInitAgeGate` reads the range, connects the button and the picker, then builds the list;
 * `Submit` closes the dialog with the age as text. Both rely on the same order of items: index 0
 * is the item that stands for no answer, and `startAge_` follows at index 1.
 */
#include "onboarding/age_gate/age_gate_dialog_controller.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/async/task_loop.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/source.h"
#include "onboarding/age_gate/age_gate_config.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

namespace velkor::onboarding {

Task<> AgeGateDialogController::CoInitAgeGate(sequencer::TargetsParams params) {
  if (params.targets.size() != 4) throw ConfigException("InitAgeGate needs four targets.");
  const Ref<ui::BaseButton> ok = ui::GetOrAddButton(params.targets[0].Get());
  const Ref<ui::ScrollViewSnapVertical> picker = params.targets[1].Get().Require<ui::ScrollViewSnapVertical>();
  GameObject& content = params.targets[2].Get();
  const GameObject& model = params.targets[3].Get();

  ReadAges();
  // The listeners check their references on each call, since the widgets may be gone by then.
  okPressed_ = ok->ButtonPressedEvent().AddListener([this, picker] {
    if (picker) Submit(picker->SelectedIndex());
  });
  // Hides the OK button while the item for no answer is selected. It is connected before the
  // picker snaps to that item at the end.
  selectionChanged_ = picker->OnSelectedIndexChanged().AddListener([ok](int index) {
    if (ok) ok->Object().SetActive(index != 0);
  });
  std::vector<Ref<GameObject>> items = picker->Items();
  for (int age = startAge_; age <= endAge_; ++age) {
    GameObject& entry = content.GetScene().Instantiate(model, &content);
    entry.SetName(std::to_string(age));
    // Each entry goes in front of its siblings, so 13, 14 and 15 stand in the scene as 15, 14, 13.
    // The `items` list still ascends, and the index that `Submit` gets refers to that list.
    entry.SetSiblingIndex(0);
    entry.SetActive(true);
    if (auto* label = entry.GetComponentInChildren<Text>()) label->SetText(entry.Name());
    items.emplace_back(entry);
  }
  picker->SetItems(std::move(items));
  co_await NextFrame();  // for the layout
  // Checked again because the dialog may have been destroyed during the frame.
  if (picker) picker->SnapToItem(0);
}

// Must run before the entries are built. When the parameter is missing or can't be read, a warning
// is logged and the default range of 13 to 120 stays, as neither age is assigned before the whole
// config has been read.
void AgeGateDialogController::ReadAges() {
  constexpr int kOldest = 150;
  try {
    const Json param = services_.Get<ISource<sequencer::EventAction>>().Get().Param(AgeGatePlatformConfig::kParam);
    if (!param) throw JsonError("The age dialog was opened without the parameter \"AgeGateConfig\".");
    const auto config = Read<AgeGatePlatformConfig>(param);
    startAge_ = std::clamp(config.lowestAge, 0, kOldest);
    // Uses the start that was just clamped, which keeps the bounds in order and the range from
    // being empty: a lowest age of 20 with a highest of 10 gives the single entry 20.
    endAge_ = std::clamp(config.highestAge, startAge_, kOldest);
  } catch (const JsonError& error) {
    Logger::Get("DIALOG").Warn("{}", error.what());
  }
}

void AgeGateDialogController::Submit(int selectedIndex) {
  if (selectedIndex == 0) return;
  // Ended first, so that another press can't submit a second answer while the dialog closes.
  okPressed_.End();
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::AgeGateOkPressed);
  // The inverse of the list's order: with a start of 13, index 1 gives "13" and index 6 gives
  // "18".
  const sequencer::EventActionCallbackParams answer{.result = std::to_string(startAge_ + selectedIndex - 1)};
  services_.Get<ui::IDialogQueueManager>().CloseCurrentDialog(false, &answer);
}

}  // namespace velkor::onboarding
