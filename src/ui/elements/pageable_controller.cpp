/*
 * Turns pages one at a time by chaining each turn to the one before, and raises the Advance event
 * after each turn.
 */
#include "ui/elements/pageable_controller.h"

#include "base/log/log.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/element.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::ui {

TaskHandle PageableController::Advance() {
  ++advancing_;
  // The page is claimed at once, so two quick calls get pages 0 and 1 although the first turn is
  // still running.
  const int page = nextPage_++;
  turning_ = runner_.Start(CoTurnTo(page, turning_));
  return runner_.Start(CoAdvance(page, turning_));
}

/// Waits for the turn before it, so that quick taps never show two pages at once.
Task<> PageableController::CoTurnTo(int page, TaskHandle earlier) {
  co_await earlier;
  if (Element* leaving = currentPage_ ? FindPage(*currentPage_) : nullptr) co_await leaving->Outro();
  // Past the end, advancing_ stays raised on purpose of CanClose, which is then false because the
  // final page has been left.
  if (page >= PageCount()) co_return;
  currentPage_ = page;
  if (Element* arriving = FindPage(page)) co_await arriving->Intro();
  --advancing_;
}

Task<> PageableController::CoAdvance(int page, TaskHandle turning) {
  co_await turning;
  const auto params = params_.CreateEventParams();
  params->pageIndex = page;
  // With two pages, the third call carries index 2 and is the one marked as last.
  params->isLastPage = page >= PageCount();
  co_await events_.DoEvent(ContextEventEnums::Advance, params);
}

int PageableController::PageCount() const { return static_cast<int>(initData_.Get().pages.size()); }

Element* PageableController::FindPage(int page) const {
  const std::vector<Ref<Element>>& pages = views_.Pages();
  Element* element = page < std::ssize(pages) ? pages[static_cast<size_t>(page)].Get() : nullptr;
  if (!element) log_.Error("Page {} is skipped: its element isn't there.", page);
  return element;
}

}  // namespace velkor::ui
