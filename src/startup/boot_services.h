/*
 * Gathers references to nine features into one struct, so that whoever leads the boot can take
 * them as a single injected argument. It owns nothing and runs nothing: the features are made
 * elsewhere and must outlive it.
 */
#pragma once

#include "base/reflect/inject.h"
#include "commerce/i_store_currency_resolver.h"
#include "network/account/i_sign_in_flow.h"
#include "onboarding/age_gate/i_age_gate_controller.h"
#include "onboarding/terms/i_gdpr_controller.h"
#include "platform/deep_links/deeplink_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "social/partner/i_brask_event_tracker.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::startup {

/// The features that take part in the boot.
struct BootDependencies {
  // Parameters and members share their names: in signIn(signIn) the outer name is the member and
  // the inner one the parameter. A reference must be bound at construction, so the struct can't
  // exist with a feature left out.
  INJECT(BootDependencies(network::ISignInFlow& signIn, commerce::IStoreCurrencyResolver& currency,
                          onboarding::IAgeGateController& ageGate, onboarding::IGdprController& terms,
                          sequencer::ITessivarController& campaigns, ui::ISlotsTutorialManager& tutorial,
                          ui::ILegacyDialogFactory& dialogs, platform::DeeplinkManager& deepLinks,
                          social::IBraskEventTracker& partner))
      : signIn(signIn),
        currency(currency),
        ageGate(ageGate),
        terms(terms),
        campaigns(campaigns),
        tutorial(tutorial),
        dialogs(dialogs),
        deepLinks(deepLinks),
        partner(partner) {}

  // Reference members also rule out assigning one such struct to another.
  network::ISignInFlow& signIn;
  commerce::IStoreCurrencyResolver& currency;
  onboarding::IAgeGateController& ageGate;
  onboarding::IGdprController& terms;
  sequencer::ITessivarController& campaigns;
  ui::ISlotsTutorialManager& tutorial;
  ui::ILegacyDialogFactory& dialogs;
  platform::DeeplinkManager& deepLinks;
  social::IBraskEventTracker& partner;
};

}  // namespace velkor::startup
