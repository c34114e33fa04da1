/*
 * Gathers the tabs below an object and turns the others off when one goes on. Tabs turned off this
 * way fire no event, so the group's listeners don't set each other off. Names are looked up in the
 * gathered list, so the set-up has to run before a selection.
 */
#include "ui/widgets/buttons/tab_button.h"

#include "base/log/static_logger.h"

namespace velkor::ui {

void TabButtonGroup::OnFirstFrame() {
  if (!isSetUp_) SetupTabButtonGroup();
}

void TabButtonGroup::SetupTabButtonGroup() {
  isSetUp_ = true;
  buttons_.clear();
  // A second set-up must not leave the old listeners connected beside the new ones.
  toggles_.Clear();
  for (TabButton* tab : Object().GetComponentsInChildren<TabButton>()) {
    buttons_.emplace_back(tab);
    toggles_ += tab->ButtonToggledEvent().AddListener([this, tab](bool isActive) {
      if (isActive) DeactivateOthers(tab);
    });
  }
  if (selectedButton_) SelectButton(selectedButton_->Object().Name(), true);
}

TabButton* TabButtonGroup::Find(std::string_view name) const {
  for (const Ref<TabButton>& tab : buttons_) {
    if (tab && tab->Object().Name() == name) return tab.Get();
  }
  return nullptr;
}

void TabButtonGroup::SelectButton(std::string_view buttonName, bool isFiringEvent) {
  TabButton* selected = Find(buttonName);
  // The others go off first, so listeners of the selected tab see them inactive. An unknown name
  // gives null, which turns off all tabs.
  DeactivateOthers(selected);
  if (selected) return selected->SetButtonActive(true, isFiringEvent);
  QvLog::Log("TabButtonGroup named {}; passed a name which isn't the same as any buttons!", Object().Name());
}

void TabButtonGroup::DeactivateOthers(const TabButton* active) {
  for (const Ref<TabButton>& tab : buttons_) {
    if (tab && tab.Get() != active) tab->SetButtonActive(false, false);
  }
}

void Describe(Fields& f, TabButtonGroup& group) { f("SelectedButton", group.selectedButton_); }

}  // namespace velkor::ui
