#pragma once

#include "engine/scene/component.h"

#include <vector>

namespace velkor {
class ConfigManager;
enum class SocialAuthProvider;
}  // namespace velkor

namespace velkor::ui {

/// Deactivates its object in editions with another sign-in provider: "EditionOnly": { "Providers": ["Tevash"] }.
class EditionOnly final : public Component {
 public:
  void Inject(ConfigManager& config) { config_ = &config; }
  void OnEnabled() override;

 private:
  friend void Describe(Fields& f, EditionOnly& only);

  ConfigManager* config_ = nullptr;
  std::vector<SocialAuthProvider> providers_;
};

}  // namespace velkor::ui
