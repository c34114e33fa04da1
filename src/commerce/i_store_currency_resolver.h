#pragma once

#include <string>

namespace velkor::commerce {

/// In which currency the store sells.
class IStoreCurrencyResolver {
 public:
  virtual ~IStoreCurrencyResolver() = default;
  virtual void GetCurrency() = 0;
  /// For a store that tells its currency by itself. It isn't remembered.
  virtual void SetCurrency(std::string /*iso*/) {}
  /// Within a few seconds, with the currency that is most likely if the store doesn't answer.
  virtual bool IsResolved() const = 0;
  /// ISO 4217; empty until it is resolved.
  virtual std::string CurrencyISO() const = 0;
};

/// For builds without purchases.
struct AlwaysUsdStoreCurrencyResolver final : IStoreCurrencyResolver {
  void GetCurrency() override {}
  bool IsResolved() const override { return true; }
  std::string CurrencyISO() const override { return "USD"; }
};

}  // namespace velkor::commerce
