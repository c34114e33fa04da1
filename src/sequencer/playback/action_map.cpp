/*
 * Keeps a context's actions as rows by name, each with a function that makes the action and an
 * optional one that lists the records it reads. Lookups try the map's own rows first and then the
 * shared map, if there is one. Get makes a new action from the row it finds, so nothing of one
 * playback stays in the map.
 */
#include "sequencer/playback/action_map.h"

#include "base/exceptions.h"

#include <fmt/format.h>

#include <stdexcept>

namespace velkor::sequencer {

namespace {

using InstantFunction = std::function<void(Uses<>, const ActionParams&)>;

// Holds its own copy of the parameters, as it may run long after it was made. The function belongs
// to all actions of the row together.
class InstantAction final : public SequenceAction {
 public:
  InstantAction(std::shared_ptr<const InstantFunction> function, Uses<> services, const ActionParams& params)
      : function_(std::move(function)), services_(services), params_(params) {}
  bool IsInstant() const override { return true; }
  // Arguments are read from the parameters only now, so a wrong value throws here and not in Get.
  void ExecuteInstant() override { (*function_)(services_, params_); }

 private:
  std::shared_ptr<const InstantFunction> function_;
  Uses<> services_;
  ActionParams params_;
};

}  // namespace

// Turns a handle into a task for actions whose function returns a TaskHandle. The handle is taken
// by value, so the coroutine keeps it while it waits.
Task<> detail::CoWaitFor(TaskHandle task) { co_await task; }

// Only the address is kept: the shared map must outlive this one, and rows added to it later are
// found as well.
EventSequencerActionMap::EventSequencerActionMap(const SharedActions& shared) : shared_(&shared.map) {}

// Contains looks into the shared map too, so a context can't replace a shared action by adding its
// name again.
void EventSequencerActionMap::AddRow(std::string_view name, detail::ActionRow row) {
  if (Contains(name)) throw std::logic_error(fmt::format("There is a sequence action \"{}\" already.", name));
  rows_[name] = std::move(row);
}

void EventSequencerActionMap::AddInstantRow(std::string_view name, InstantFunction function, AddRecords addRecords) {
  AddRow(name, {[function = std::make_shared<const InstantFunction>(std::move(function))](Uses<> services,
                                                                                          const ActionParams& params) {
                  return std::make_unique<InstantAction>(function, services, params);
                },
                addRecords});
}

// Takes only the rows that `other` holds itself, not those it finds through its shared map.
void EventSequencerActionMap::AddMissing(const EventSequencerActionMap& other) {
  for (const auto& [name, row] : other.rows_) {
    if (!Contains(name)) rows_[name] = row;
  }
}

const detail::ActionRow* EventSequencerActionMap::Find(std::string_view name) const {
  const detail::ActionRow* row = rows_.Find(name);
  return row || !shared_ ? row : shared_->Find(name);
}

std::unique_ptr<SequenceAction> EventSequencerActionMap::Get(std::string_view name, const ActionParams& params,
                                                             Uses<> services) const {
  const detail::ActionRow* row = Find(name);
  if (!row) {
    throw ConfigException(
        fmt::format("Error creating sequence action '{}': this context has no action of that name.", name));
  }
  return row->make(services, params);
}

// An unknown name gives an empty list, just like an action without records.
detail::RecordList EventSequencerActionMap::RecordsOf(std::string_view name) const {
  detail::RecordList records;
  const detail::ActionRow* row = Find(name);
  if (row && row->addRecords) row->addRecords(records);
  return records;
}

std::vector<std::string> EventSequencerActionMap::Names() const {
  std::vector<std::string> names = shared_ ? shared_->Names() : std::vector<std::string>();
  for (const auto& [name, row] : rows_) names.push_back(name);
  return names;
}

}  // namespace velkor::sequencer
