#pragma once

#include "engine/scene/ref.h"
#include "ui/transitions/i_transition.h"

#include <string_view>

namespace velkor {
class GameObject;
class Resources;
enum class SocialAuthProvider;
}  // namespace velkor

namespace velkor::ui {

class MenuTransition;

/// Puts the edition's background and logo on the loading screen.
class ViewLoader final : public ITransition {
 public:
  ViewLoader(GameObject& parent, Resources& resources, SocialAuthProvider edition, std::string_view languageCode);
  ~ViewLoader() override;

  void StartTransition(Callbacks callbacks) override;
  void EndTransition() override;

 private:
  Ref<GameObject> object_;
  Ref<MenuTransition> viewTransition_;
  Callbacks callbacks_;  // without a loading screen
};

/// Empty where the edition's background has the logo.
std::string_view MenuLogoFor(SocialAuthProvider edition, std::string_view languageCode);
std::string_view MenuBackgroundFor(SocialAuthProvider edition);

}  // namespace velkor::ui
