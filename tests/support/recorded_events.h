/*
 * Turns the calls of an event tracker into lines of text, kept in the order of the calls, so that
 * a test can compare them as a whole. Acknowledged events go through `LogEvent` like the others.
 * `DetailsOf` reads the same lines back and parses the JSON behind an event's name, so it depends
 * on the format that `Log` writes.
 */
#pragma once

#include "analytics/events/bi_event_details.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/json/json.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::analytics {

/// Takes down what a feature logs, a line each: `m/vd {"dn":"Gift"}`; for the attribution service `FirstTimeMaxBet`.
///
///   RecordedEvents events;
///   ShopDialog dialog(…, events);
///   EXPECT_THAT(events.lines, ElementsAre(R"(m/vd {"dn":"Gift"})"));
class RecordedEvents final : public IEventTracker {
 public:
  explicit RecordedEvents(const DeviceClock& clock = DefaultClock()) : timer_(clock) {}

  // There is no acknowledgement to wait for, so the handle is empty.
  TaskHandle LogAckedEvent(const BIEvent& event, const AWSBIEventDetails& details) override {
    LogEvent(event, details);
    return {};
  }
  void TrackingIAPComplete(const Decimal& amount, std::string_view currencyISO) override {
    lines.push_back("IAPComplete " + amount.ToText() + " " + std::string(currencyISO));
  }
  MultiStepTimer& Timer() override { return timer_; }
  void CompleteInitialization() override { lines.emplace_back("CompleteInitialization"); }

  /// Of each time that the event was logged with some.
  std::vector<Json> DetailsOf(const BIEvent& event) const {
    // The space at the end keeps "m/vd" from matching an event "m/vdx", and passes over lines
    // without details. Of `m/vd {"dn":"Gift"}` the part from the sixth character on is parsed.
    const std::string start = std::string(event.awsEventGroup) + "/" + std::string(event.awsEventName) + " ";
    std::vector<Json> all;
    for (const std::string& line : lines) {
      if (line.starts_with(start)) all.push_back(Json::Parse(line.substr(start.size())));
    }
    return all;
  }

  std::vector<std::string> lines;

 private:
  // Static, so that it outlives the recorders that are given no clock; they share it.
  static const DeviceClock& DefaultClock() {
    static const ManualClock clock;
    return clock;
  }
  void Log(const BIEvent& event, const AWSBIEventDetails* details) override {
    std::string line = std::string(event.awsEventGroup) + "/" + std::string(event.awsEventName);
    // Without details the line ends at the event's name, with no space after it.
    if (details) line += " " + details->ToJsonText();
    lines.push_back(std::move(line));
  }
  void Track(AdjustToken token) override { lines.emplace_back(EnumName(token)); }

  MultiStepTimer timer_;
};

}  // namespace velkor::analytics
