#pragma once

#include "base/async/task_loop.h"
#include "framework/source.h"
#include "ui/forward.h"

#include <optional>

namespace velkor::ui {

/// Steps through the pages of an element's init data.
class PageableController {
 public:
  INJECT(PageableController(CoroutineRunner& runner, sequencer::IEventExecutor& events,
                            sequencer::ICommonEventParamsFactory& params, const ISource<sequencer::InitData>& initData,
                            const ConfigurableViewBuilder& views, Named<Logger, "OMBRANT"> log))
      : runner_(runner), events_(events), params_(params), initData_(initData), views_(views), log_(log) {}

  /// Plays the outro of the current page and the intro of the next, then raises "Advance" with "PageIndex". The first
  /// call shows the first page; the call after the last page raises "Advance" with "IsLastPage".
  TaskHandle Advance();
  bool IsOnFinalPage() const { return nextPage_ >= PageCount(); }
  bool IsTurning() const { return turning_.IsRunning(); }
  /// Whether the final page has finished its intro and hasn't been left.
  bool CanClose() const { return IsOnFinalPage() && advancing_ == 0; }

 private:
  Task<> CoTurnTo(int page, TaskHandle earlier);
  Task<> CoAdvance(int page, TaskHandle turning);
  int PageCount() const;
  /// Null, and logged, when it is gone.
  Element* FindPage(int page) const;

  CoroutineRunner& runner_;
  sequencer::IEventExecutor& events_;
  sequencer::ICommonEventParamsFactory& params_;
  const ISource<sequencer::InitData>& initData_;
  const ConfigurableViewBuilder& views_;
  Logger& log_;
  std::optional<int> currentPage_;
  int nextPage_ = 0, advancing_ = 0;
  TaskHandle turning_;
};

}  // namespace velkor::ui
