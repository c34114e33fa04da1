#pragma once

#include "platform/forward.h"

#include <vector>

namespace velkor::platform {

/// Tell analytics where the player is. A table of `FeatureRegistry`; each function ignores screens that aren't its own:
///
///   features.Table<platform::ScreenDescribers>().games.push_back(&DescribeGameScreen);
struct ScreenDescribers {
  using Describer = void (*)(const ui::ISubViewController& screen, analytics::AWSBIEventDetails& details);

  std::vector<Describer> games;    // for screenshots
  std::vector<Describer> lobbies;  // the name and page of a paged lobby, for screenshots and shares
};

}  // namespace velkor::platform
