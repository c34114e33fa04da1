#pragma once

#include "base/inject.h"
#include "base/started_task.h"
#include "network/neighbours.h"
#include "sequencer/event_action.h"

#include <string>

// What start and restart ask of features that stand elsewhere. `StartupBindings` binds stand-ins until they do.

namespace velkor::startup {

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

class IAgeGateController {
 public:
  virtual ~IAgeGateController() = default;
  virtual TaskHandle ExecuteAgeGateIfNeeded() = 0;
};

class IGdprController {
 public:
  virtual ~IGdprController() = default;
  virtual TaskHandle VerifyLatestTermsAccepted() = 0;
};

/// The rules of campaigns.
class ITessivarController {
 public:
  virtual ~ITessivarController() = default;
  virtual void UpdateActionRouterRelatedStuff(const sequencer::EventAction& action) = 0;
  virtual void ResetStates() = 0;
};

class ISlotsTutorialManager {
 public:
  virtual ~ISlotsTutorialManager() = default;
  /// At level one and without experience.
  virtual bool IsPlayerNew() const = 0;
};

/// All that the boot asks.
struct BootServices {
  INJECT(BootServices(network::ISocialAuthFlowController& signIn, IStoreCurrencyResolver& currency,
                      IAgeGateController& ageGate, IGdprController& terms, ITessivarController& campaigns,
                      ISlotsTutorialManager& tutorial))
      : signIn(signIn), currency(currency), ageGate(ageGate), terms(terms), campaigns(campaigns), tutorial(tutorial) {}

  network::ISocialAuthFlowController& signIn;
  IStoreCurrencyResolver& currency;
  IAgeGateController& ageGate;
  IGdprController& terms;
  ITessivarController& campaigns;
  ISlotsTutorialManager& tutorial;
};

}  // namespace velkor::startup
