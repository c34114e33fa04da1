#pragma once

#include "engine/scene/component.h"
#include "engine/scene/ref.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/navigation/i_sub_view_responder.h"
#include "ui/navigation/i_view_controller.h"

#include <string>
#include <vector>

namespace velkor {
class ConfigManager;
class Resources;
class Scene;
}  // namespace velkor

namespace velkor::lobby {

/// Where players arrive and choose a game.
class HomeScreen final : public Component, public ui::ISubViewController {
 public:
  void Inject(ConfigManager& config, ui::ILegacyDialogFactory& dialogs) {
    config_ = &config;
    dialogs_ = &dialogs;
  }

  std::vector<std::string> GetBundleDependencies() const override { return {}; }
  GameObject& Object() const override { return Component::Object(); }
  Context* GetContext() const override { return nullptr; }
  bool UseDefaultBackground() const override { return true; }
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType) const override { return true; }
  void AddSubViewHudItem(ui::HUDItem&) override {}
  bool RemoveSubViewHudItem(ui::HUDItem&) override { return false; }

  TaskHandle PrepareView() override;
  ReadOnlySignal<bool>& OnInitializationComplete() override { return initialized_; }
  void OnViewWillAppear() override {}
  TaskHandle PlayOpeningAnimation() override;
  void OnViewOpeningAnimationPlayComplete() override {}
  void OnViewDidAppear() override {}
  void OnViewWillDisappear() override {}
  TaskHandle PlayClosingAnimation() override { return {}; }
  void DestroyView() override { Object().Destroy(); }

 private:
  friend void Describe(Fields& f, HomeScreen& screen);
  Task<> CoDealCards();

  ConfigManager* config_ = nullptr;
  ui::ILegacyDialogFactory* dialogs_ = nullptr;
  Ref<GameObject> cards_;
  Signal<bool> initialized_;
};

/// Leads to the home screen.
class HomeSystem final : public ui::ISubViewResponder {
 public:
  INJECT(HomeSystem(Services& services, Scene& scene, Resources& resources))
      : services_(services), scene_(scene), resources_(resources) {}
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Services& services_;
  Scene& scene_;
  Resources& resources_;
};

}  // namespace velkor::lobby
