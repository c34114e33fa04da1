/*
 * Connects the buttons of sequence targets to handlers that start tasks, and decides when each may
 * be pressed. Add stores one entry for a button and action; a press runs CoPress, which marks the
 * entry busy until the handler's task ends. SetLocked adds a second reason to disable, and
 * UpdateEnabled combines both. Entries are shared, so a press under way outlasts their removal.
 */
#include "meta/boosters/action_buttons.h"

#include "engine/scene/game_object.h"
#include "sequencer/params/action_params.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

struct ActionButtons::Entry : std::enable_shared_from_this<Entry> {
  Ref<ui::BaseButton> button;
  Role role;
  bool isBusy = false;
  Subscription pressed;
};

ActionButtons::ActionButtons(CoroutineRunner& runner) : tasks_(runner) {}
ActionButtons::~ActionButtons() = default;

void ActionButtons::Add(const sequencer::TargetsParams& targets, const Role& role, const OnPressed& onPressed) {
  // Entries whose button is gone must go first, since the search below dereferences each button.
  std::erase_if(entries_, [](const auto& entry) { return !entry->button; });
  for (const sequencer::TargetGameObject& target : targets.targets) {
    auto& button = target.Get().GetOrAddComponent<ui::BaseButton>();
    button.SetEnabled(true);  // a template may have one that isn't always of use
    const auto known = std::ranges::find_if(
        entries_, [&](const auto& entry) { return &*entry->button == &button && entry->role.action == role.action; });
    // A known entry keeps its isBusy, so the new handler can't be started while the old one's task
    // still runs.
    Entry& entry = known != entries_.end() ? **known : *entries_.emplace_back(std::make_shared<Entry>());
    entry.button = button;
    entry.role = role;
    entry.pressed = button.ButtonPressedEvent().AddListener([this, &entry, onPressed] {
      if (!entry.isBusy) tasks_.Start(CoPress(entry.shared_from_this(), onPressed));
    });
    if (isLocked_) UpdateEnabled(entry);
  }
}

// Takes both arguments by value, as the entry may be removed or given another handler while the
// task runs.
Task<> ActionButtons::CoPress(std::shared_ptr<Entry> entry, OnPressed onPressed) {
  const TaskHandle task = onPressed();
  if (!task.IsRunning()) co_return;
  entry->isBusy = true;
  UpdateEnabled(*entry);
  co_await task;
  entry->isBusy = false;
  UpdateEnabled(*entry);
}

ui::BaseButton* ActionButtons::Find(std::string_view action, std::string_view subject) const {
  for (const auto& entry : entries_) {
    if (entry->button && entry->role.action == action && entry->role.subject == subject) return &*entry->button;
  }
  return nullptr;
}

void ActionButtons::Remove(std::string_view subject) {
  std::erase_if(entries_, [subject](const auto& entry) { return entry->role.subject == subject; });
}

void ActionButtons::SetLocked(bool isLocked) {
  isLocked_ = isLocked;
  for (const auto& entry : entries_) UpdateEnabled(*entry);
}

void ActionButtons::UpdateEnabled(const Entry& entry) const {
  // Unlocking during a press leaves the button disabled until the task has ended.
  const bool isEnabled = !entry.isBusy && !(isLocked_ && entry.role.isLockable);
  if (entry.button && entry.button->IsButtonEnabled() != isEnabled) entry.button->SetButtonEnabled(isEnabled);
}

}  // namespace velkor::meta
