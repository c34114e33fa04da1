#pragma once

#include "base/async/signal.h"
#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "commerce/forward.h"
#include "commerce/purchases/purchase_packages.h"
#include "framework/i_loadable.h"
#include "ui/dialogs/dialog_analytics.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::commerce {

/// What can be bought, from the common block of the server's replies, and what it costs, from configuration.
class PurchasePackageStore final : public ui::ISmartPackages, public ILoadable {
 public:
  INJECT(PurchasePackageStore(config::ConfigsMap& configs, network::CommonResponseProcessor& replies,
                              const player::PlayerProgressManager& player, const IStoreCurrencyResolver& currency,
                              const config::Localizer& texts));

  Task<> CoLoad() override;
  void SetPurchasePackages(PurchasePackages packages);
  /// A partner's store may word its prices itself. They are given by product id.
  void SetPartnerPrices(OrderedMap<std::string, std::string> displayPrices);

  const PurchasePackages& Packages() const { return packages_; }
  std::optional<std::string> FindPurchasePackageId(const std::string& smartPackageId) const override;
  /// Empty for an unknown pricing package, like the next.
  std::optional<std::string> FindProductId(std::string_view pricingPackageId) const;
  /// In the store's currency, or else in "USD".
  std::optional<CurrencyInfo> GetPrice(std::string_view pricingPackageId) const;
  /// As the language writes it, unless there is a format, with the currency as {0} and the amount as {1}. "ERROR" for
  /// an unknown pricing package.
  std::string GetDisplayPrice(std::string_view pricingPackageId, std::string_view priceFormat = {}) const;

  /// The packages or their prices have changed.
  ReadOnlySignal<>& UpdatedSignal() { return updated_; }

 private:
  config::ConfigsMap& configs_;
  const IStoreCurrencyResolver& currency_;
  const config::Localizer& texts_;
  Json received_;
  PurchasePackages packages_;
  PurchasePricingPackagesConfig pricing_;
  OrderedMap<std::string, std::string> partnerPrices_;
  Signal<> updated_;
  Subscription replies_;
};

}  // namespace velkor::commerce
