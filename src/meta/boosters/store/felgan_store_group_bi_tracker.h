/*
 * Declares the tracker for booster purchases and the enums that say where an offer was shown and
 * why a purchase failed. The registered offers are its only changing state: a screen clears and
 * fills them, and the reports read them by package id.
 */
#pragma once

#include "base/reflect/enum_names.h"
#include "meta/consumables/model/quessa_flavor_model.h"
#include "meta/forward.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

enum class BoosterPurchaseSource : uint8_t { BoosterStore, BoosterInventory };
// These names are what the reports send as configInAppId, so renaming a value changes the
// analytics data.
ENUM_NAMES(BoosterPurchaseSource, BoosterStore, BoosterInventory)

enum class BoosterPurchaseFailReason : uint8_t { InternalError, NotEnoughGems, NoInternetConnection };

/// The analytics of booster purchases, with the labels of the offers that are on the screen. Nothing is sent for a
/// package that is neither registered nor has a cost tier.
class FelganStoreGroupBITracker {
 public:
  using Boosters = std::vector<analytics::BoosterPair>;

  INJECT(FelganStoreGroupBITracker(analytics::IEventTracker& tracker, const FelganDrawPackagesMetaModel& packages))
      : tracker_(tracker), packages_(packages) {}

  // Afterwards a package without a cost tier is no longer reported until it is registered again,
  // so a purchase still under way can lose its labels.
  void CleanCurrentFelganStoreGroups() { offers_.clear(); }
  void RegisterCurrentFelganStoreBIData(const std::string& packageId, std::optional<FelganStoreBIData> labels,
                                        BoosterPurchaseSource source);

  void ReportStartedBoosterPurchase(const std::string& packageId);
  void ReportSuccessBoosterPurchase(const std::string& packageId, const Boosters& boosters);
  void ReportFailBoosterPurchase(const std::string& packageId, BoosterPurchaseFailReason reason);
  void ReportBoosterInSagaEvent(const std::string& zoneId, const std::string& nodeId, const std::string& difficultyId,
                                const Boosters& boosters);

 private:
  // The default source also applies to packages that have a cost tier but no registration.
  struct Offer {
    std::optional<FelganStoreBIData> labels;
    BoosterPurchaseSource source = BoosterPurchaseSource::BoosterStore;
  };

  // Empty when there is nothing to report; callers must test it before they add their own fields.
  std::optional<analytics::AWSBIEventDetails> DescribeOffer(const std::string& packageId, bool withPrice) const;

  analytics::IEventTracker& tracker_;
  const FelganDrawPackagesMetaModel& packages_;
  std::map<std::string, Offer> offers_;
};

}  // namespace velkor::meta
