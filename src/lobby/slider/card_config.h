#pragma once

#include "lobby/forward.h"

#include <any>
#include <functional>
#include <string>

namespace velkor::lobby {

/// What one card of a card slider is. Empty members are taken from the slider's default.
struct CardConfig {
  std::string bundleName = {}, assetPath = {};  // of its template
  std::function<void(GameObject& card, int dataIndex)> buttonCallback = {};
  std::any buttonTag = {};  // the view's own data for this card

  CardConfig MergedWith(const CardConfig& defaults) const {
    return {bundleName.empty() ? defaults.bundleName : bundleName, assetPath.empty() ? defaults.assetPath : assetPath,
            buttonCallback ? buttonCallback : defaults.buttonCallback,
            buttonTag.has_value() ? buttonTag : defaults.buttonTag};
  }
};

}  // namespace velkor::lobby
