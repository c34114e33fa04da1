#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/models/award_info.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::network {

/// Makes awards of what the server has changed, such as by a purchase, for the dialogs that show awards.
class AwardInfoUtils {
 public:
  INJECT(AwardInfoUtils(const IConsumables& consumables, Named<Logger, "DEFAULT"> log))
      : consumables_(consumables), log_(log) {}

  /// The currencies that these balances gained for that reason, and the consumables of the last reply.
  AwardInfo CreateAwardItemFromBalances(const Balances& balances, DeltaReason reason) const;

  // Empty, with an error in the log, without an id; empty also for an unknown consumable.
  std::optional<AwardItemInfo> CreateAwardItemInfoConsumableFromConsumableId(const std::string& consumableId,
                                                                             int amount) const;
  std::optional<AwardItemInfo> CreateAwardItemInfoConsumableFromConsumableShortId(const std::string& consumableShortId,
                                                                                  int amount) const;

  static AwardItemInfo CreateAwardItemInfoCurrency(MetaCurrencyTypes subtype, const Decimal& amount);
  /// For a purchase that isn't shown among the boosters.
  static AwardItemInfo CreateAwardItemInfoConsumableQuest(std::string name, const Decimal& amount);
  /// One container with all of it, a gift box for two items or more.
  static AwardInfo CreateAwardInfo(std::vector<AwardItemInfo> items);

 private:
  const IConsumables& consumables_;
  Logger& log_;
};

}  // namespace velkor::network
