/*
 * Plays one life cycle event through an element and everything nested in it. Each step is awaited
 * before the next, and children run the same routine on their own executors, so the returned
 * handle ends after the whole tree.
 */
#include "ui/elements/element_event_executor.h"

#include "base/log/log.h"
#include "sequencer/init_data.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/element.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::ui {

TaskHandle ElementEventExecutor::DoEvent(ContextEventEnums event, BuildableEventEnums buildableEvent) {
  return runner_.Start(CoDoEvent(event, buildableEvent));
}

Task<> ElementEventExecutor::CoDoEvent(ContextEventEnums event, BuildableEventEnums buildableEvent) {
  if (events_.HasEvent(event)) co_await events_.DoEvent(event);

  std::vector<sequencer::IEventExecutor::Params> overlaid;
  for (const auto& overlay : initData_.Get().buildables) {
    overlaid.push_back(params_.CreateEventParamsWithCustomOverlay(overlay));
  }
  if (!overlaid.empty()) co_await events_.DoEvents(buildableEvent, std::move(overlaid));

  // Iterates over a copy, since the list may change while a child is awaited. A child destroyed
  // meanwhile is logged and skipped.
  for (const Ref<Element>& child : std::vector(views_.Externals())) {
    if (child) {
      co_await child->GetContext().Get<ElementEventExecutor>().DoEvent(event, buildableEvent);
    } else {
      log_.Error("Cannot forward {} to an external element that is gone.", EnumName(event));
    }
  }
}

}  // namespace velkor::ui
