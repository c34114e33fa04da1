#pragma once

#include "ui/forward.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/navigation/view_controller.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// Base of sub views, with a default for everything: override what differs. One with something to build overrides
/// `PrepareView` and calls `InitializationHasCompleted`.
class SubViewController : public With<ViewController, ConfigManager>, public ISubViewController {
 public:
  GameObject& Object() const override { return Component::Object(); }
  std::vector<std::string> GetBundleDependencies() const override { return {}; }
  /// Of a `ContextView` on the same object.
  Context* GetContext() const override;
  bool UseDefaultBackground() const override { return false; }
  bool IsMainViewHudItemVisible(MainViewHudItemType) const override { return true; }
  /// It slides in and out with the view.
  void AddSubViewHudItem(HUDItem& item) override;
  bool RemoveSubViewHudItem(HUDItem& item) override;

  virtual std::string GetDisplayName() const { return {}; }
  virtual std::string GetSubviewName() const { return "Not_Set"; }
  virtual void Reload() {}

  /// Completes the initialization in the next frame.
  TaskHandle PrepareView() override;
  ReadOnlySignal<bool>& OnInitializationComplete() final { return InitializedSignal(); }
  void OnViewWillAppear() override {}
  /// Shows its HUD items, one after another.
  void OnViewDidAppear() override;
  TaskHandle PlayOpeningAnimation() override;
  void OnViewOpeningAnimationPlayComplete() override {}
  void OnViewWillDisappear() override {}
  /// Hides them.
  TaskHandle PlayClosingAnimation() override;
  void DestroyView() override;

 protected:
  /// An object outside this view's tree that is destroyed with the view.
  void AddViewObject(GameObject& object) { viewObjects_.emplace_back(object); }
  Task<> CoShowSubViewHudItems();
  Task<> CoHideSubViewHudItems();

 private:
  Task<> CoPrepare();
  Task<> CoClose();
  float CascadeInterval() const;

  std::vector<Ref<GameObject>> viewObjects_;
  std::vector<Ref<HUDItem>> subViewHudItems_;
  TaskHandle showingItems_;
};

}  // namespace velkor::ui
