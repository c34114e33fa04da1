/*
 * Keeps the store's currency as one string that is empty until resolved, from the preferences or
 * by a task that polls the store.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "commerce/forward.h"
#include "commerce/i_store_currency_resolver.h"

#include <string>
#include <utility>

namespace velkor::commerce {

class IStorePurchaser;

/// Asks the store once, and remembers its answer for later runs.
class StoreCurrencyResolver final : public IStoreCurrencyResolver {
 public:
  INJECT(StoreCurrencyResolver(CoroutineRunner& runner, PlayerPrefs& prefs, Lazy<IStorePurchaser> store))
      : prefs_(prefs), store_(store), tasks_(runner) {}

  void GetCurrency() override;
  // Takes effect at once but isn't written to the preferences.
  void SetCurrency(std::string iso) override { iso_ = std::move(iso); }
  bool IsResolved() const override { return !iso_.empty(); }
  std::string CurrencyISO() const override { return iso_; }

 private:
  Task<> CoAskStore();

  PlayerPrefs& prefs_;
  Lazy<IStorePurchaser> store_;
  std::string iso_;
  // Declared last so that it is destroyed first, before the members that the polling task uses.
  TaskScope tasks_;
};

}  // namespace velkor::commerce
