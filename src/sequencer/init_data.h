#pragma once

#include "sequencer/forward.h"
#include "sequencer/ombr_config.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace velkor::sequencer {

/// A child element that code describes.
struct InstantiatableElement : InstantiatableElementConfig {
  std::shared_ptr<const InitData> initData;
};

/// A child element that code places inside another element.
struct ExternalElement {
  ViewConfig view;
  InstantiatableElement element;

  /// Active, in the middle of its host and named `id`. This is how pages are made.
  static ExternalElement Create(std::string configId, std::string id, std::shared_ptr<const InitData> initData = {});
};

/// What the creator of an element hands to it.
struct InitData {
  using Overlay = std::function<void(EventParams& params)>;

  Overlay baseData = {};                 // added to the parameters of the element's own events; may be empty
  std::vector<Overlay> buildables = {};  // "BuildableInit", "BuildableIntro" and so on are raised once for each
  std::vector<ExternalElement> pages = {};
  std::vector<ExternalElement> externals = {};  // follow their host's intro, outro and resume
};

}  // namespace velkor::sequencer
