#include "games/slots/features/features_bindings.h"

#include "games/slots/features/slots_choreographer.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/features/win_line_multiplier_feature.h"

namespace velkor::slots {

void FeaturesBindings::OnBind() {
  Bind<SlotsChoreographer>().ToSelf();
  Bind<SlotsGameFeaturesController>().Bind<IPostWinFeatures>().ToSelf();

  Bind<ISlotsFeature>().To<WinLineMultiplierFeature>().ToName(SlotsFeatureType::WinLineMultiplier);
  // STUB: the other slot features. Each binds its `ISlotsFeature` here; the choreographer skips a type that has none.
}

}  // namespace velkor::slots
