/*
 * Walks the steps in enum order and dispatches the common block to the listeners of each, passing
 * over steps whose data is absent or outdated.
 */
#include "network/controllers/common_response_processor.h"

#include "framework/event_manager.h"
#include "network/models/common_response.h"

namespace velkor::network {

void CommonResponseProcessor::Process(const CommonResponseBlock& common, DateTime requestTime, bool isOutdated) {
  const bool hasBalances = common.balances && !isOutdated;
  for (size_t i = 0; i < steps_.size(); ++i) {
    const auto step = static_cast<CommonStep>(i);
    if (step == CommonStep::Experience) {
      // Loyalty goes out ahead of the balance check below, so it is announced even when the
      // Experience step itself is skipped; null means that the reply carried none.
      const LoyaltyAccumulator* loyalty = common.loyaltyAccumulator ? &*common.loyaltyAccumulator : nullptr;
      events_.loyaltyAccumulatorSignal.Dispatch(loyalty, common.isLoyaltyAvailable);
    }
    if ((step == CommonStep::Balances || step == CommonStep::Experience) && !hasBalances) continue;
    if (step == CommonStep::LevelUp && !common.levelUpEvent) continue;
    steps_[i].Dispatch(common, requestTime);
  }
}

}  // namespace velkor::network
