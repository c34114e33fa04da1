#pragma once

#include "base/async/started_task.h"
#include "base/reflect/enum_names.h"
#include "sequencer/forward.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// Where the sequences of an event are kept.
enum class EventSequenceSource : int32_t { Events, Init, Saga, Campaign };
ENUM_NAMES(EventSequenceSource, Events, Init, Saga, Campaign)

/// The name of an event: a text, or an enumeration value that stands for its own name.
class EventName {
 public:
  EventName(std::string_view name) : name_(name) {}    // NOLINT: names are written where they are used
  EventName(const std::string& name) : name_(name) {}  // NOLINT
  EventName(const char* name) : name_(name) {}         // NOLINT
  template <NamedEnum T>
  EventName(T value) : name_(EnumName(value)) {}       // NOLINT
  operator std::string_view() const { return name_; }  // NOLINT

 private:
  std::string_view name_;
};

/// Raises events: what configuration, or a script, has ready for them is played. Features fill the parameters with what
/// the event is about, and hand them over.
///
/// The handles answer when all has been played, however it ended. They are empty when that was at once, and when there
/// is nothing to play.
class IEventExecutor {
 public:
  using Params = std::shared_ptr<EventParams>;
  virtual ~IEventExecutor() = default;

  virtual TaskHandle DoEvent(EventName event, Params params,
                             EventSequenceSource source = EventSequenceSource::Events) = 0;
  /// With parameters that hold only what is true for the whole application.
  virtual TaskHandle DoEvent(EventName event, EventSequenceSource source = EventSequenceSource::Events) = 0;
  /// Once for each set of parameters: one after another or side by side, as the sequence says.
  virtual TaskHandle DoEvents(EventName event, std::vector<Params> params,
                              EventSequenceSource source = EventSequenceSource::Events) = 0;
  /// Leaves everything as if it had been played.
  virtual void DoEventInstantly(EventName event, Params params,
                                EventSequenceSource source = EventSequenceSource::Events) = 0;
  /// Brings what is being played for this event to its end.
  virtual void FastForwardEvent(EventName event) = 0;
  virtual TaskHandle WaitForFinish(EventName event) = 0;

  virtual bool HasEvent(EventName event, EventSequenceSource source = EventSequenceSource::Events) const = 0;
  /// Whether `DoEvent` would be done at once. `DoEvent` doesn't need this call first.
  virtual bool IsInstant(EventName event, const Params& params,
                         EventSequenceSource source = EventSequenceSource::Events) const = 0;
};

}  // namespace velkor::sequencer
