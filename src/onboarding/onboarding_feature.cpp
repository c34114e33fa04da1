#include "onboarding/onboarding_feature.h"

#include "framework/feature_registry.h"
#include "onboarding/i_age_gate_controller.h"
#include "onboarding/i_gdpr_controller.h"

namespace velkor::onboarding {
namespace {

class OnboardingBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<IAgeGateController>().To<NoAgeGate>().CrossContext();
    Bind<IGdprController>().To<NoTerms>().CrossContext();
  }
};

}  // namespace

void AddOnboarding(FeatureRegistry& features) { features.AddRootModule<OnboardingBindings>(); }

}  // namespace velkor::onboarding
