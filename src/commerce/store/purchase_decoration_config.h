#pragma once

#include "commerce/forward.h"

#include <array>
#include <optional>
#include <string>

namespace velkor::commerce {

/// How an element shows one package: an entry of its "PurchasePackageDecorations". A path names a text, whose parent is
/// shown and hidden; only the two paths of the consumable are shown and hidden themselves. A part's format may be a
/// text key.
struct PurchaseDecorationConfig {
  struct Part {
    std::string path, format;
    bool active = false;
  };
  struct Currency {
    Part total, base, bonus, bonusPercent;
  };

  std::string purchasePackageId, smartPackageId;  // the second wins
  std::string packageId;                          // accepted only
  std::string buyButtonPath, pricePath, priceFormat;
  std::string biPosition, biPurpose, biDetails;
  Currency credits, loyalty, premium, premiumSilver, premiumGold;
  std::optional<std::string> consumableTag;
  std::string consumableAmountPath, consumableAmountFormat, consumableIconPath;
  bool respondsToLock = false;
};
void Describe(Fields& f, PurchaseDecorationConfig& c);

}  // namespace velkor::commerce
