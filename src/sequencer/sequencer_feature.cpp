#include "sequencer/sequencer_feature.h"

#include "framework/feature_registry.h"
#include "sequencer/actions/material_extract_module.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/sequencer_bindings.h"

namespace velkor::sequencer {
namespace {

class RoutingBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<GameManifestModel>().ToSelf().CrossContext();
    Bind<PresetEventActionLoader>().ToSelf().CrossContext();
    Bind<ITessivarController>().To<NoCampaigns>().CrossContext();
  }
};

}  // namespace

void AddSequencer(FeatureRegistry& features) {
  features.AddRootModule<SharedSequencerBindings>();
  features.AddRootModule<RoutingBindings>();
  features.AddLoadable<PresetEventActionLoader>();
  features.AddLoadable<GameManifestModel>();
  features.AddComponent<MaterialExtractModule>("MaterialExtractModule");
}

}  // namespace velkor::sequencer
