/*
 * Gives sub views their default life: initialization that completes a frame later, HUD items that
 * come and go one by one, and the removal of what belongs to the view. The show and hide cascades
 * work on the same item list, and hiding stops a show that is still running.
 */
#include "ui/navigation/sub_view_controller.h"

#include "framework/config_manager.h"
#include "framework/context_view.h"
#include "ui/viewport/hud_item.h"

#include <algorithm>

namespace velkor::ui {
namespace {

Task<> CoWaitOneFrame() { co_await NextFrame(); }

}  // namespace

Context* SubViewController::GetContext() const {
  const auto* view = GetComponent<ContextView>();
  return view ? &view->GetContext() : nullptr;
}

void SubViewController::AddSubViewHudItem(HUDItem& item) { subViewHudItems_.emplace_back(item); }

bool SubViewController::RemoveSubViewHudItem(HUDItem& item) {
  // Compares addresses, so only the very same item is found.
  const auto found = std::ranges::find(subViewHudItems_, &item, &Ref<HUDItem>::Get);
  if (found == subViewHudItems_.end()) return false;
  subViewHudItems_.erase(found);
  return true;
}

TaskHandle SubViewController::PrepareView() { return StartViewTask(CoPrepare()); }

Task<> SubViewController::CoPrepare() {
  co_await NextFrame();
  InitializationHasCompleted();
}

void SubViewController::OnViewDidAppear() { showingItems_ = StartViewTask(CoShowSubViewHudItems()); }

TaskHandle SubViewController::PlayOpeningAnimation() { return StartViewTask(CoWaitOneFrame()); }

TaskHandle SubViewController::PlayClosingAnimation() { return StartViewTask(CoClose()); }

Task<> SubViewController::CoClose() {
  if (subViewHudItems_.empty()) co_return;
  co_await CoHideSubViewHudItems();
  // The last item has only just been told to hide, and this gives it one more interval. Three
  // items thus take four intervals.
  co_await Seconds(CascadeInterval());
}

Task<> SubViewController::CoShowSubViewHudItems() {
  // Walks a copy, since items may be added or removed during the waits, which would invalidate the
  // iterators.
  for (const Ref<HUDItem>& item : std::vector(subViewHudItems_)) {
    co_await Seconds(CascadeInterval());
    if (item) item->Show();
  }
}

Task<> SubViewController::CoHideSubViewHudItems() {
  // A cascade that is still running would show items again after they were hidden.
  showingItems_.Stop();
  for (const Ref<HUDItem>& item : std::vector(subViewHudItems_)) {
    co_await Seconds(CascadeInterval());
    if (item) item->Hide();
  }
}

float SubViewController::CascadeInterval() const {
  const AppConfig& config = services_.Get<ConfigManager>().Config();
  return config.MasterAnimationTuner(config.subviewHudItemsCascadeInterval);
}

void SubViewController::DestroyView() {
  for (const Ref<GameObject>& object : std::exchange(viewObjects_, {})) {
    if (object) object->Destroy();
  }
  // The member is emptied first, so that a removal that calls back into this view does not change
  // the list being walked.
  for (const Ref<HUDItem>& item : std::exchange(subViewHudItems_, {})) {
    if (item) item->Remove();
  }
  Object().Destroy();
}

}  // namespace velkor::ui
