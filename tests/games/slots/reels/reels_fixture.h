#pragma once

#include "games/core/spins/reel_spin_events.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/reels/reels_view.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_executor.h"
#include "tests/support/program_fixture.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Symbol ids from top to bottom, separated by blanks.
std::vector<std::string> Column(std::string_view symbols);

/// Records the events that are raised. Only those in `seconds` exist, and last that long.
class RecordedSlotEvents final : public sequencer::IEventExecutor {
 public:
  using Name = sequencer::EventName;
  using Library = sequencer::EventSequenceSource;

  INJECT(RecordedSlotEvents(CoroutineRunner& runner)) : runner_(runner) {}

  TaskHandle DoEvent(Name event, Params params, Library) override;
  TaskHandle DoEvent(Name event, Library library) override { return DoEvent(event, nullptr, library); }
  TaskHandle DoEvents(Name event, std::vector<Params> params, Library library) override;
  void DoEventInstantly(Name event, Params params, Library library) override { DoEvent(event, params, library).Stop(); }
  void FastForwardEvent(Name event) override { running_[std::string(event)].Stop(); }
  TaskHandle WaitForFinish(Name event) override { return running_[std::string(event)]; }
  bool HasEvent(Name event, Library) const override { return seconds.contains(std::string(event)); }
  bool IsInstant(Name event, const Params&, Library library) const override { return !HasEvent(event, library); }

  std::map<std::string, double> seconds;
  std::set<std::string> failing;    // raising these throws
  std::vector<std::string> raised;  // "ReelLanded 2", "SymbolLanded 2,0 Fox"
  std::vector<double> times;
  std::vector<Params> raisedParams;

 private:
  CoroutineRunner& runner_;
  std::map<std::string, TaskHandle> running_;
};

/// Three reels of three rows in a slot's context, without a machine around them. Change `config`, then `Build`.
struct ReelsTest : ProgramTest {
  ReelsTest();
  void SetUp() override;

  /// Replaces the context, as entering the slot does. `state` is what the reels showed last.
  void Build(const std::vector<std::string>& state = {}, int padding = 1);
  /// For the tests of what builds on the reels.
  virtual void AddModules(Context& /*slot*/) {}
  template <class T>
  T& Slot() {
    return context->Get<T>();
  }
  ReelsView& Reels() { return Slot<ReelsView>(); }
  RecordedSlotEvents& Events() { return Slot<RecordedSlotEvents>(); }

  void StartSpin(bool skipWindUp = false);
  /// One padded column a reel, `padding` symbols of which lie above the window.
  void Reply(const std::vector<std::string>& columns, int padding = 1, std::vector<games::SpinEvent> events = {});
  /// False when the reels don't stop.
  bool StopSpin();
  bool Spin(const std::vector<std::string>& columns);
  bool Finishes(TaskHandle task);
  bool Finishes(Task<> task);

  /// What the window shows, found by the places of active objects: one column a reel.
  std::vector<std::string> Shown();

  /// All log lines so far.
  const std::string& Logged();

  BasicSlotsConfig config;
  Ref<GameObject> contextObject;
  Context* context = nullptr;

 private:
  std::string logged_;
};

}  // namespace velkor::slots
