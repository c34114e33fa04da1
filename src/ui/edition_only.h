#pragma once

#include "engine/scene/component.h"
#include "framework/edition_traits.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Deactivates its object in editions whose menu offers something else: "EditionOnly": { "Menu": "Friends" }.
class EditionOnly final : public Component {
 public:
  void Inject(ConfigManager& config) { config_ = &config; }
  void OnEnabled() override;

 private:
  friend void Describe(Fields& f, EditionOnly& only);

  ConfigManager* config_ = nullptr;
  ProviderMenu menu_ = ProviderMenu::None;
};

}  // namespace velkor::ui
