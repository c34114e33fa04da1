/*
 * Builds the menu loading screen from templates and passes the transition calls on to its
 * MenuTransition. The constructor puts screen, background and logo under one object, which goes
 * when the transition completes or the loader is destroyed. If the screen's template can't be
 * loaded, the loader answers the callbacks itself: ready and waiting at the start, completion at
 * the end.
 */
#include "ui/transitions/view_loader.h"

#include "base/text/letter_case.h"
#include "engine/templates/templates.h"
#include "framework/edition_traits.h"
#include "ui/transitions/menu_transition.h"

#include <string>
#include <utility>

namespace velkor::ui {
namespace {

// An empty path or a template that doesn't load gives null, which the constructor takes as nothing
// to add.
GameObject* Add(std::string_view path, GameObject& parent, Resources& resources) {
  const Shared<Template> original = path.empty() ? Shared<Template>() : resources.Load<Template>(path);
  return original ? &parent.GetScene().Instantiate(*original, &parent) : nullptr;
}

}  // namespace

std::string MenuLogoFor(const EditionTraits& edition, std::string_view languageCode) {
  std::string_view script = "en";
  for (const std::string_view other : {"zh-Hant", "zh-Hans"}) {
    // Compares the prefix, so "zh-Hant-TW" gives "zh-Hant" and "fr" stays at "en"; substr copes
    // with codes shorter than that.
    if (EqualIgnoringCase(languageCode.substr(0, other.size()), other)) script = other;
  }
  return fmt::format(fmt::runtime(edition.menuLogo), script);
}

ViewLoader::ViewLoader(GameObject& parent, Resources& resources, const EditionTraits& edition,
                       std::string_view languageCode)
    : object_(parent.GetScene().Create("MenuLoader", &parent)) {
  GameObject* screen = Add("Prefabs/Transitions/Menu/MenuTransitionAsia", *object_, resources);
  if (!screen) return;
  viewTransition_ = screen->GetComponent<MenuTransition>();
  Add(edition.menuBackground, *screen, resources);
  if (GameObject* logo = Add(MenuLogoFor(edition, languageCode), *screen, resources)) viewTransition_->SetLogo(*logo);
}

ViewLoader::~ViewLoader() {
  if (object_) object_->Destroy();
}

void ViewLoader::StartTransition(Callbacks callbacks) {
  if (viewTransition_) {
    // The object goes first, since the caller's completion may give up this loader, as
    // ViewManager's does.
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
