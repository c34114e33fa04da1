/*
 * Settles the currency from the first source that has one: the value held, the preferences, the
 * store, and finally "USD".
 */
#include "commerce/purchases/store_currency_resolver.h"

#include "commerce/purchases/i_store_purchaser.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::commerce {

namespace {

constexpr std::string_view kCurrencyKey = "APP_STORE_CURRENCY";
constexpr double kPollSeconds = 0.1;
constexpr int kMostPolls = 50;

}  // namespace

void StoreCurrencyResolver::GetCurrency() {
  if (!IsResolved()) iso_ = prefs_.GetString(kCurrencyKey);
  if (!IsResolved()) tasks_.Start(CoAskStore());
}

Task<> StoreCurrencyResolver::CoAskStore() {
  // Waits at most 50 times 0.1 seconds, about 5 in all. SetCurrency may end the wait early, and
  // its value is then kept.
  for (int i = 0; i < kMostPolls && !IsResolved() && store_->GetCurrency().empty(); ++i)
    co_await RealSeconds(kPollSeconds);
  if (IsResolved()) co_return;
  iso_ = store_->GetCurrency();
  if (iso_.empty()) iso_ = "USD";
  prefs_.SetString(kCurrencyKey, iso_);
}

}  // namespace velkor::commerce
