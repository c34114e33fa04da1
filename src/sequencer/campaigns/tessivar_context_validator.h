#pragma once

#include "base/reflect/inject.h"
#include "base/reflect/service_function.h"
#include "sequencer/campaigns/tessivar_config.h"
#include "sequencer/forward.h"

namespace velkor::sequencer {

/// What conditions ask of higher modules. A table of `FeatureRegistry`; each feature sets its own member.
struct TessivarValidators {
  struct Countable {
    int count = 0, delta = 0;  // the delta is that of the last update
  };

  ServiceFunction<int()> playerLevel = [](Uses<>) { return 0; };
  ServiceFunction<bool()> isMonetizer = [](Uses<>) { return false; };
  ServiceFunction<bool(const DravioCondition&)> timer = [](Uses<>, const DravioCondition&) { return false; };
  ServiceFunction<bool(const VontCondition&)> quest = [](Uses<>, const VontCondition&) { return false; };
  ServiceFunction<Countable(const QuessaCondition&)> counter = [](Uses<>, const QuessaCondition&) {
    return Countable{0, 0};
  };
  ServiceFunction<Countable(const QuessaCondition&)> consumable = counter;
};

/// Tests the conditions of campaigns and of lobby cards. A condition that lacks something is logged and fails.
class TessivarContextValidator {
 public:
  using Dependencies = Uses<network::ISignInFlow, ServerTime>;

  INJECT(TessivarContextValidator(Dependencies services, FeatureRegistry& features, const TessivarHistory& history,
                                  const TessivarViewStateModel& views, Named<Logger, "TESSIVAR"> log));

  /// Stops at the first group that fails.
  bool IsContextValid(const TessivarConditionSet& set) const;

 private:
  bool IsComplete(const EventCountCondition& condition) const;
  bool ValidateOccurrenceCondition(const OccurenceCountConditionInfo& condition) const;
  bool ValidateTimeSinceLastOccurrence(const TimeSinceLastOccurrenceCondition& condition) const;
  bool ValidateViews(const TessivarConditionSet& set) const;
  bool ValidateFeatures(const TessivarConditionSet& set) const;
  DateTime Now() const;

  Dependencies services_;
  const TessivarValidators& features_;
  const TessivarHistory& history_;
  const TessivarViewStateModel& views_;
  Logger& log_;
};

}  // namespace velkor::sequencer
