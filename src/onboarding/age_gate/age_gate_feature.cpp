/*
 * Puts the age gate into the registry: a root module binds IAgeGateController to
 * AgeGateController, and the module "agegatecontroller" binds the dialog's own controller. The
 * action InitAgeGate passes its targets on to that dialog controller. AddAgeGateActions fills the
 * sequencer's action map after binding and is also listed in the LocalActions table, so both know
 * the same name.
 */
#include "onboarding/age_gate/age_gate_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "onboarding/age_gate/age_gate_controller.h"
#include "onboarding/age_gate/age_gate_dialog_controller.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/local_actions.h"

namespace velkor::onboarding {
namespace {

class AgeGateBindings final : public ContextBindingModule {
  void OnBind() override { Bind<IAgeGateController>().To<AgeGateController>().CrossContext(); }
};

// The parameters are taken by value so that they live in the coroutine's frame; dialog is a
// reference and must outlive the task.
Task<> CoInitAgeGate(sequencer::TargetsParams p, AgeGateDialogController& dialog) {
  co_await dialog.CoInitAgeGate(std::move(p));
}

void AddAgeGateActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("InitAgeGate", &CoInitAgeGate);
}

class AgeGateBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<AgeGateDialogController>().ToSelf(); }
  void OnPostBind() override { AddAgeGateActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddAgeGate(FeatureRegistry& features) {
  features.AddRootModule<AgeGateBindings>();
  features.AddModule<AgeGateBindingModule>("agegatecontroller");
  features.Table<sequencer::LocalActions>().Add(&AddAgeGateActions, {"agegatecontroller"});
  features.Table<config::DocumentTypes>().Add<AgeGateConfig>("AgeGate");
}

}  // namespace velkor::onboarding
