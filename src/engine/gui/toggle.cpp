/*
 * Switches that can belong to a group in which turning one on turns the selected one off. The
 * group only keeps references; Toggle enters and removes itself in SetGroup and keeps the rule in
 * SetOn.
 */
#include "engine/gui/toggle.h"

namespace velkor {

Toggle* ToggleGroup::Selected() const {
  for (const Ref<Toggle>& toggle : toggles_) {
    if (toggle && toggle->IsOn()) return toggle.Get();
  }
  return nullptr;
}

void Toggle::OnCreated() {
  // A group set by a template doesn't list this toggle yet.
  SetGroup(group_.Get());
  Show();
}

void Toggle::SetGroup(ToggleGroup* group) {
  const auto isSelfOrGone = [this](const Ref<Toggle>& toggle) { return !toggle || toggle.Get() == this; };
  if (group_) std::erase_if(group_->toggles_, isSelfOrGone);
  group_ = group;
  if (!group) return;
  // The one already on in the group wins over the newcomer.
  if (isOn_ && group->Selected()) SetOn(false);
  group->toggles_.emplace_back(*this);
}

void Toggle::SetOn(bool isOn, bool notifies) {
  if (isOn == isOn_) return;
  const Ref<Toggle> self(*this);
  Toggle* selected = isOn && group_ ? group_->Selected() : nullptr;
  // Its listeners are told even when `notifies` is false.
  if (selected) selected->SetOn(false);
  if (!self) return;  // a listener has destroyed it
  isOn_ = isOn;
  Show();
  if (notifies) changed_.Dispatch(isOn);
}

void Toggle::OnClick(const Pointer&) {
  if (!isOn_ || !group_ || group_->AllowsNone()) SetOn(!isOn_);
}

void Toggle::Show() {
  if (mark_) mark_->SetActive(isOn_);
}

void Describe(Fields& f, ToggleGroup& group) { f("AllowsNone", group.allowsNone_); }

void Describe(Fields& f, Toggle& toggle) { f("On", toggle.isOn_)("Group", toggle.group_)("Mark", toggle.mark_); }

}  // namespace velkor
