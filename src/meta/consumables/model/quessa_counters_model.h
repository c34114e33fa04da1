#pragma once

#include "base/reflect/inject.h"
#include "meta/consumables/model/countables_model.h"
#include "meta/forward.h"

#include <optional>
#include <string_view>

namespace velkor::meta {

/// Numbers that the server keeps of the player's progress.
class QuessaCountersModel {
 public:
  INJECT(QuessaCountersModel(const QuessaTagger& tagger, QuessaSignals& signals));

  CountAndDelta GetCounter(std::string_view counterId) const { return countables_.Get(counterId); }
  /// All of them, and their sums by tag.
  const CountablesModel<CountAndDelta>& GetCounters() const { return countables_; }

  void UpdateCounters(const std::optional<network::CounterModels>& block, DateTime requestedDateTime);
  void Reset() { countables_.Reset(); }

 private:
  QuessaSignals& signals_;
  CountablesModel<CountAndDelta> countables_;
};

}  // namespace velkor::meta
