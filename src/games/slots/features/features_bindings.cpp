#include "games/slots/features/features_bindings.h"

#include "games/slots/features/slots_choreographer.h"
#include "games/slots/features/slots_game_features_controller.h"

namespace velkor::slots {

void FeaturesBindings::OnBind() {
  Bind<SlotsChoreographer>().ToSelf();
  Bind<SlotsGameFeaturesController>().Bind<IPostWinFeatures>().ToSelf();

  // STUB: the slot features. Each binds its `ISlotsFeature` here; the choreographer skips a type that has none.
}

}  // namespace velkor::slots
