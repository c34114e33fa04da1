/*
 * Declares the logger that reports booster events from the state of the boost, consumable, timer
 * and game models. It keeps references to all of them and to the tracker, so they must outlive it,
 * and it only reads the models.
 */
#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor::meta {

/// The analytics events of boosters.
class ConsumableInventoryBILogger {
 public:
  INJECT(ConsumableInventoryBILogger(analytics::IEventTracker& tracker, const QuessaBoostsModel& boosts,
                                     const QuessaConsumablesModel& consumables, const ActiveTimersModel& timers,
                                     const sequencer::GameManifestModel& games,
                                     const sequencer::TessivarViewStateModel& views))
      : tracker_(tracker), boosts_(boosts), consumables_(consumables), timers_(timers), games_(games), views_(views) {}

  void LogInventoryChanged(std::vector<analytics::BoosterInfo> entries);
  /// A completed collection has awarded it.
  void LogBoosterCrafted(const std::string& consumableId, int delta, const std::string& collectionId);
  void LogBoosterInventoryExpanded();
  void LogBoosterSelected(const std::string& consumableId);
  // `consumableCount` is logged as the total as it stands, so pass what is left after the
  // activation.
  void LogBoosterActivated(const std::string& consumableId, int consumableCount);
  // May be called for a spin without a boost too; it then logs nothing.
  void LogBoostedSpinIfBoosted(const Decimal& betAmount);
  /// The pending boosts that haven't been logged yet.
  void LogNewBoosts();

 private:
  std::string GameName() const;

  analytics::IEventTracker& tracker_;
  const QuessaBoostsModel& boosts_;
  const QuessaConsumablesModel& consumables_;
  const ActiveTimersModel& timers_;
  const sequencer::GameManifestModel& games_;
  const sequencer::TessivarViewStateModel& views_;
  // The highest boost number logged so far. It only grows, and as it starts at 0, a boost numbered
  // 0 is never logged.
  uint64_t lastLoggedBoost_ = 0;
};

}  // namespace velkor::meta
