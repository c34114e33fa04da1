#include "ui/transitions/view_loader.h"

#include "base/text/letter_case.h"
#include "engine/templates/templates.h"
#include "framework/app_config.h"
#include "ui/transitions/menu_transition.h"

#include <string>
#include <utility>

namespace velkor::ui {
namespace {

GameObject* Add(std::string_view path, GameObject& parent, Resources& resources) {
  const Shared<Template> original = path.empty() ? Shared<Template>() : resources.Load<Template>(path);
  return original ? &parent.GetScene().Instantiate(*original, &parent) : nullptr;
}

}  // namespace

std::string_view MenuBackgroundFor(SocialAuthProvider edition) {
  return edition == SocialAuthProvider::Tevash ? "Prefabs/Transitions/Menu/BackgroundKO"
                                               : "Prefabs/Transitions/Menu/Background";
}

std::string_view MenuLogoFor(SocialAuthProvider edition, std::string_view languageCode) {
  if (edition == SocialAuthProvider::Brask) return {};
  if (edition == SocialAuthProvider::Tevash) return "Prefabs/Transitions/Menu/MenuLogoKO";
  const std::string_view script = languageCode.substr(0, 7);
  if (EqualIgnoringCase(script, "zh-Hant")) return "Prefabs/Transitions/Menu/MenuLogo_zh-Hant";
  if (EqualIgnoringCase(script, "zh-Hans")) return "Prefabs/Transitions/Menu/MenuLogo_zh-Hans";
  return "Prefabs/Transitions/Menu/MenuLogo_en";
}

ViewLoader::ViewLoader(GameObject& parent, Resources& resources, SocialAuthProvider edition,
                       std::string_view languageCode)
    : object_(parent.GetScene().Create("MenuLoader", &parent)) {
  GameObject* screen = Add("Prefabs/Transitions/Menu/MenuTransitionAsia", *object_, resources);
  if (!screen) return;
  viewTransition_ = screen->GetComponent<MenuTransition>();
  Add(MenuBackgroundFor(edition), *screen, resources);
  if (GameObject* logo = Add(MenuLogoFor(edition, languageCode), *screen, resources)) viewTransition_->SetLogo(*logo);
}

ViewLoader::~ViewLoader() {
  if (object_) object_->Destroy();
}

void ViewLoader::StartTransition(Callbacks callbacks) {
  if (viewTransition_) {
    callbacks.completion = [this, completion = std::move(callbacks.completion)] {
      object_->Destroy();
      if (completion) completion();
    };
    viewTransition_->StartTransition(std::move(callbacks));
    return;
  }
  callbacks_ = std::move(callbacks);
  if (callbacks_.readyToLoad) callbacks_.readyToLoad();
  if (callbacks_.waitingForLoad) callbacks_.waitingForLoad();
}

void ViewLoader::EndTransition() {
  if (viewTransition_) {
    viewTransition_->EndTransition();
  } else if (callbacks_.completion) {
    callbacks_.completion();
  }
}

}  // namespace velkor::ui
