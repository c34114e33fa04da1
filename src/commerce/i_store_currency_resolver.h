#pragma once

#include <string>

namespace velkor::commerce {

/// In which currency the store sells.
class IStoreCurrencyResolver {
 public:
  virtual ~IStoreCurrencyResolver() = default;
  virtual void GetCurrency() = 0;
  /// Within a few seconds, with the currency that is most likely if the store doesn't answer.
  virtual bool IsResolved() const = 0;
  /// ISO 4217; empty until it is resolved.
  virtual std::string CurrencyISO() const = 0;
};

// STUB: there is no store to ask yet.
struct AlwaysUsdStoreCurrencyResolver final : IStoreCurrencyResolver {
  void GetCurrency() override {}
  bool IsResolved() const override { return true; }
  std::string CurrencyISO() const override { return "USD"; }
};

}  // namespace velkor::commerce
