#pragma once

#include "engine/scene/ref.h"
#include "ui/forward.h"
#include "ui/transitions/i_transition.h"

#include <string>
#include <string_view>

namespace velkor::ui {

class MenuTransition;

/// Puts the edition's background and logo on the loading screen.
class ViewLoader final : public ITransition {
 public:
  ViewLoader(GameObject& parent, Resources& resources, const EditionTraits& edition, std::string_view languageCode);
  ~ViewLoader() override;

  void StartTransition(Callbacks callbacks) override;
  void EndTransition() override;

 private:
  Ref<GameObject> object_;
  Ref<MenuTransition> viewTransition_;
  Callbacks callbacks_;  // without a loading screen
};

/// The template of the edition's logo in that language. Empty where the loading screen has its own.
std::string MenuLogoFor(const EditionTraits& edition, std::string_view languageCode);

}  // namespace velkor::ui
