#pragma once

#include "base/async/task.h"
#include "engine/scene/ref.h"
#include "games/core/game_config.h"
#include "games/forward.h"

#include <vector>

namespace velkor::bonus {

/// Builds the views of one choice from its format: `view` below `parent`, and `children` below that. Returns the first;
/// null when it can't be built, which is logged.
Task<GameObject*> CoBuildChoiceViews(ui::ConfigurableViewBuilder& builder, games::ChildViewConfig view,
                                     std::vector<games::ChildViewConfig> children, Ref<GameObject> parent);

}  // namespace velkor::bonus
