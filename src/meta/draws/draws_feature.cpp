/*
 * Binds the draw controller and the cheat data across contexts, so that a cheat set in one context
 * is found by a draw in another.
 */
#include "meta/draws/draws_feature.h"

#include "framework/feature_registry.h"
#include "meta/draws/basic_gacha_api_controller.h"

namespace velkor::meta {

namespace {

class DrawsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<BasicGachaApiController>().ToSelf().CrossContext();
    Bind<GachaCheatData>().ToSelf().CrossContext();
  }
};

}  // namespace

void AddDraws(FeatureRegistry& features) { features.AddRootModule<DrawsBindings>(); }

}  // namespace velkor::meta
