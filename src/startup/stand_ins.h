/*
 * Implementations that satisfy the start-up's interfaces without doing anything: no purchases, age
 * check, terms, campaigns or tutorial.
 */
#pragma once

#include "startup/neighbours.h"

#include <string>

namespace velkor::startup {

/// There is nothing to buy.
struct AlwaysUsdStoreCurrencyResolver final : IStoreCurrencyResolver {
  void GetCurrency() override {}
  // True from the beginning, although GetCurrency does nothing, so a caller that waits for the
  // currency isn't held up.
  bool IsResolved() const override { return true; }
  std::string CurrencyISO() const override { return "USD"; }
};

struct NoAgeGate final : IAgeGateController {
  // An empty handle: no task was started.
  TaskHandle ExecuteAgeGateIfNeeded() override { return {}; }
};

struct NoTerms final : IGdprController {
  TaskHandle VerifyLatestTermsAccepted() override { return {}; }
};

struct NoCampaigns final : ITessivarController {
  void UpdateActionRouterRelatedStuff(const sequencer::EventAction&) override {}
  void ResetStates() override {}
};

/// Everybody begins at the same home screen.
struct NoTutorial final : ISlotsTutorialManager {
  bool IsPlayerNew() const override { return false; }
};

}  // namespace velkor::startup
