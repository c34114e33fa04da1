#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "sequencer/forward.h"
#include "sequencer/params/action_params.h"
#include "sequencer/playback/sequence_action.h"

#include <exception>
#include <memory>
#include <optional>
#include <string_view>

namespace velkor::sequencer {

struct EventSequenceItem;

/// An item of a sequence that is being played.
struct PlayedItem {
  std::string_view eventName, id;
  const EventSequenceItem* item;  // in messages null for an id that names none
};

/// Creates the actions of items. Their errors don't stop the sequence; they are logged with the item's name.
class ItemActions {
 public:
  /// `current` is what opened this context, null if nothing did.
  INJECT(ItemActions(Uses<> services, const EventSequencerActionMap& actions, const ViewLookup& views,
                     const PassthroughParamsReplacer& replacer, const RequirementPassChecker& checker,
                     const ISource<EventAction>* current, Named<Logger, "OMBRANT"> log));

  /// Whether the event meets the item's conditions; not if one of them can't be tested.
  bool Passes(const PlayedItem& item, const EventParams& params) const;
  /// The item's "MethodParams" for this event. None without a method, or after an error.
  std::optional<ActionParams> Evaluate(const PlayedItem& item, const EventParams& params) const;
  /// Null when there is nothing to do.
  std::unique_ptr<SequenceAction> Make(const PlayedItem& item, const std::optional<ActionParams>& params) const;
  /// The duration of the action in milliseconds, from its parameters.
  double DurationOf(const PlayedItem& item, const SequenceAction& action, const EventParams& params) const;

  /// Returns the function's result, or `otherwise` when it throws.
  template <class Function, class T>
  T Try(const PlayedItem& item, T otherwise, Function function) const {
    try {
      return function();
    } catch (...) {
      LogException(item, std::current_exception());
      return otherwise;
    }
  }
  void LogException(const PlayedItem& item, const std::exception_ptr& error) const;

 private:
  ActionParams ParamsOf(const EventSequenceItem& item, const EventParams& params) const;

  Uses<> services_;
  const EventSequencerActionMap& actions_;
  const ViewLookup& views_;
  const PassthroughParamsReplacer& replacer_;
  const RequirementPassChecker& checker_;
  const ISource<EventAction>* current_;
  Logger& log_;
};

}  // namespace velkor::sequencer
