/*
 * Declares the screen with the game cards and the responder that opens it. The responder gets its
 * collaborators in the constructor and holds references; the screen is a component and gets them
 * through `Inject`, so its pointers are null until then and its other methods must come later.
 */
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/ref.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/navigation/sub_view_controller.h"

#include <string>
#include <vector>

namespace velkor {
class ConfigManager;
class Resources;
class Scene;
}  // namespace velkor

namespace velkor::lobby {

/// Where players arrive and choose a game.
class HomeScreen final : public ui::SubViewController {
 public:
  void Inject(Services& services, ConfigManager& config, ui::ILegacyDialogFactory& dialogs) {
    // The base class takes its own services from the same container.
    SubViewController::Inject(services);
    config_ = &config;
    dialogs_ = &dialogs;
  }

  bool UseDefaultBackground() const override { return true; }
  TaskHandle PrepareView() override;
  TaskHandle PlayOpeningAnimation() override;

 private:
  friend void Describe(Fields& f, HomeScreen& screen);
  Task<> CoDealCards();

  ConfigManager* config_ = nullptr;
  ui::ILegacyDialogFactory* dialogs_ = nullptr;
  // The parent of the cards, filled in from the template's "Cards" field through `Describe`.
  Ref<GameObject> cards_;
};

/// Leads to the home screen.
class HomeSystem final : public sequencer::ISubViewResponder {
 public:
  INJECT(HomeSystem(Services& services, Scene& scene, Resources& resources))
      : services_(services), scene_(scene), resources_(resources) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Services& services_;
  Scene& scene_;
  Resources& resources_;
};

}  // namespace velkor::lobby
