#pragma once

#include "base/async/started_task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace velkor::slots {

/// What a slot needs from boosters and other consumables. The default bodies are a player without any.
class ISlotConsumables {
 public:
  virtual ~ISlotConsumables() = default;

  /// Forgets the boosts that the last reply announced.
  virtual void ClearPendingBoosts() {}
  /// How many boosts have been announced so far.
  virtual uint64_t CountBoosts() const { return 0; }
  /// Withholds those after the first `count`, whose reply came while an earlier one is being shown. The function brings
  /// them back.
  virtual std::function<void()> WithholdBoosts(uint64_t /*count*/) {
    return [] {};
  }
  /// The chips that these have added.
  virtual Decimal GetBoostedChips() const { return 0; }
  /// The tags of all triggered consumables.
  virtual std::vector<std::string> GetTriggeredTags() const { return {}; }

  /// The win celebration begins: presents the boosts that the spin activated.
  virtual TaskHandle OnSpinBoostActivated() { return {}; }
  /// It has ended: presents the counters that the spin changed.
  virtual void OnSpinCountersUpdated() {}
};

/// The tags of the consumables that were triggered when the current spin began. One for the application.
class SpinTriggeredConsumablesModel {
 public:
  INJECT(SpinTriggeredConsumablesModel(const ISlotConsumables& consumables)) : consumables_(consumables) {}

  void UpdateTriggeredConsumables();
  const std::vector<std::string>& TriggeredConsumablesThisSpin() const { return tags_; }

 private:
  const ISlotConsumables& consumables_;
  std::vector<std::string> tags_;
};

}  // namespace velkor::slots
