/*
 * Calls the listener with rising indexes, spaced by an interval that is converted from
 * milliseconds to seconds.
 */
#include "games/core/indexed_event_choreographer.h"

#include "base/reflect/fields.h"

namespace velkor::games {

void Describe(Fields& f, IndexedEvent& e) { f("Type", e.type)("Interval", e.interval); }

TaskHandle IndexedEventChoreographer::Run(const IndexedEvent& config, int indexCount) {
  return tasks_.Start(CoAscend(static_cast<float>(config.interval) / 1000, indexCount));
}

Task<> IndexedEventChoreographer::CoAscend(float interval, int indexCount) {
  float elapsed = 0;
  for (int index = 0; index < indexCount; ++index) {
    // Measured from the start: at interval 0.1 and `elapsed` 0.25, indexes 1 and 2 come in one
    // frame and 3 waits. Index 0 never waits.
    while (elapsed < interval * static_cast<float>(index)) {
      elapsed += runner_.DeltaTime();
      co_await NextFrame();
    }
    if (listener_) listener_(index);
  }
}

}  // namespace velkor::games
