/*
 * Counts locks per responsible party and tells listeners when the screen as a whole becomes locked
 * or free. Lock adds one and returns a Subscription that takes it back when it ends; both go
 * through Change, which updates the count, logs it and lets Publish compare the result with
 * isLocked_.
 */
#include "ui/view_locker_manager.h"

#include "ui/widgets/gui_widget_manager.h"

#include <string>

namespace velkor::ui {

ViewLockerManager::ViewLockerManager(Named<Logger, "VIEW"> log, GuiWidgetManager& widgets)
    : log_(log), widgets_(widgets) {}

Subscription ViewLockerManager::Lock(LockerResponsible responsible) {
  // The callback captures this, so the manager must outlive its locks.
  Subscription lock([this, responsible] { Change(responsible, -1); });
  Change(responsible, 1);
  return lock;
}

void ViewLockerManager::Change(LockerResponsible responsible, int locks) {
  locks_[static_cast<size_t>(responsible)] += locks;
  std::vector<LockerResponsible> holders = Holders();
  std::string names;
  for (LockerResponsible holder : holders) names.append(" ").append(EnumName(holder));
  log_.Info("locker enableui {} responsible {} count {}, total lockers: {}", locks < 0 ? "True" : "False",
            EnumName(responsible), holders.size(), names);
  detailedLockViewSignal_.StartAutoDispatching(true, holders);
  Publish();
}

void ViewLockerManager::Publish() {
  const bool isLocked = !Holders().empty();
  // With Dialog locked twice and Purchase once, two of the three releases stop here; the third
  // frees the screen.
  if (isLocked == isLocked_) return;
  isLocked_ = isLocked;
  (isLocked ? unlockViewSignal_ : lockViewSignal_).StopAutoDispatching();
  (isLocked ? lockViewSignal_ : unlockViewSignal_).Publish();
  // A listener of the signal above may have changed the lock meanwhile, so the field is read again
  // and the holders are collected anew.
  if (isLocked && isLocked_) detailedLockViewSignal_.Dispatch(true, Holders());
}

std::vector<LockerResponsible> ViewLockerManager::Holders() const {
  std::vector<LockerResponsible> holders;
  for (LockerResponsible party : EnumValues<LockerResponsible>()) {
    if (locks_[static_cast<size_t>(party)] > 0) holders.push_back(party);
  }
  return holders;
}

bool ViewLockerManager::OnAndroidBackButtonPressed() const { return !widgets_.IsInputEnabled(); }

}  // namespace velkor::ui
