#pragma once

#include "base/reflect/inject.h"
#include "sequencer/campaigns/tessivar_config.h"

namespace velkor {
class FeatureRegistry;
class Logger;
}  // namespace velkor

namespace velkor::sequencer {

class TessivarHistory;
class TessivarViewStateModel;

/// What conditions ask of higher modules. A table of `FeatureRegistry`; each feature sets its own member.
struct TessivarValidators {
  struct Countable {
    int count = 0, delta = 0;  // the delta is that of the last update
  };

  int (*playerLevel)(Services&) = [](Services&) { return 0; };
  bool (*isMonetizer)(Services&) = [](Services&) { return false; };
  bool (*timer)(Services&, const DravioCondition&) = [](Services&, const DravioCondition&) { return false; };
  bool (*quest)(Services&, const VontCondition&) = [](Services&, const VontCondition&) { return false; };
  Countable (*counter)(Services&, const QuessaCondition&) = [](Services&, const QuessaCondition&) {
    return Countable{0, 0};
  };
  Countable (*consumable)(Services&, const QuessaCondition&) = counter;
};

/// Tests the conditions of campaigns and of lobby cards. A condition that lacks something is logged and fails.
class TessivarContextValidator {
 public:
  INJECT(TessivarContextValidator(Services& services, FeatureRegistry& features, const TessivarHistory& history,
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

  Services& services_;
  const TessivarValidators& features_;
  const TessivarHistory& history_;
  const TessivarViewStateModel& views_;
  Logger& log_;
};

}  // namespace velkor::sequencer
