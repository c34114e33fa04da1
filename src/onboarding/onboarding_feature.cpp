/*
 * Adds the age gate, the terms and the tutorials to the registry, each through its own function.
 * SkipOnboarding works on the root context instead: its module rebinds the interfaces, so callers
 * needn't know that onboarding is off.
 */
#include "onboarding/onboarding_feature.h"

#include "framework/context.h"
#include "framework/feature_registry.h"
#include "onboarding/age_gate/age_gate_feature.h"
#include "onboarding/age_gate/i_age_gate_controller.h"
#include "onboarding/terms/i_gdpr_controller.h"
#include "onboarding/terms/terms_feature.h"
#include "onboarding/tutorial/tutorial_feature.h"
#include "onboarding/tutorial/tutorial_survey_controller.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::onboarding {
namespace {

// NoAgeGate and NoTerms finish without suspending, so a caller that awaits them goes straight on.
class NoOnboardingBindings final : public ContextBindingModule {
  void OnBind() override {
    Rebind<IAgeGateController>().To<NoAgeGate>().CrossContext();
    Rebind<IGdprController>().To<NoTerms>().CrossContext();
    Rebind<ui::ISlotsTutorialManager>().To<ui::NoTutorial>().CrossContext();
    Rebind<ITutorialSurveyController>().ToSelf().CrossContext();
  }
};

}  // namespace

void AddOnboarding(FeatureRegistry& features) {
  AddAgeGate(features);
  AddTerms(features);
  AddTutorials(features);
}

void SkipOnboarding(Context& root) { root.AddModule<NoOnboardingBindings>(); }

}  // namespace velkor::onboarding
