/*
 * Registers the terms check and what its dialog needs. The root module binds the controller, while
 * the module "gdpr" binds TermsLinks and adds the actions that turn a dialog's objects into links.
 * A press on such a link goes through TermsLinks to GdprController::OpenPage, which works only
 * during a check.
 */
#include "onboarding/terms/terms_feature.h"

#include "config/document_types.h"
#include "engine/scene/game_object.h"
#include "framework/feature_registry.h"
#include "onboarding/terms/gdpr_controller.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::onboarding {
namespace {

using sequencer::EventActionPreset;

// Callers of the check ask for the interface; TermsLinks asks for the class, because OpenPage
// isn't part of the interface.
class TermsBindings final : public ContextBindingModule {
  void OnBind() override { Bind<IGdprController>().Bind<GdprController>().To<GdprController>().CrossContext(); }
};

/// The links of one terms dialog.
class TermsLinks {
 public:
  INJECT(TermsLinks(const GdprController& terms)) : terms_(terms) {}

  void Add(const sequencer::TargetsParams& p, EventActionPreset page) {
    for (const sequencer::TargetGameObject& target : p.targets) {
      // A target without a button gets one, so the dialog's objects need no button of their own.
      // The listener captures this, which is why its subscription is kept in pressed_ and ends
      // with this object.
      pressed_ += target.Get().GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(
          [this, page] { terms_.OpenPage(page); });
    }
  }

 private:
  const GdprController& terms_;
  Subscriptions pressed_;
};

void AddTermsActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateTermsOfServiceButton", [](const sequencer::TargetsParams& p, TermsLinks& links) {
    links.Add(p, EventActionPreset::OpenTermsUrl);
  });
  actions.AddInstant("CreatePrivacyPolicyButton", [](const sequencer::TargetsParams& p, TermsLinks& links) {
    links.Add(p, EventActionPreset::OpenPrivacyUrl);
  });
}

class GdprBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<TermsLinks>().ToSelf(); }
  void OnPostBind() override { AddTermsActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddTerms(FeatureRegistry& features) {
  features.AddRootModule<TermsBindings>();
  features.AddModule<GdprBindingModule>("gdpr");
  // The table gets the same function that the module runs after binding, so an action added there
  // appears in both.
  features.Table<sequencer::LocalActions>().Add(&AddTermsActions, {"gdpr"});
  features.Table<config::DocumentTypes>().Add<sequencer::GdprVersionConfig>("GdprVersion");
}

}  // namespace velkor::onboarding
