#pragma once

#include "base/async/signal.h"
#include "engine/scene/anchor_location.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::ui {

/// Base of full-screen views: anchors at the edges of the screen, and a signal that tells when the view is ready.
class ViewController : public Component {
 public:
  using Dependencies = Uses<CoroutineRunner, Resources>;

  void Inject(Dependencies services);

  /// The child "ViewAnchors", made on first use.
  CameraNinePointAnchor& ViewAnchors();
  /// Null when the resources have no such template.
  GameObject* InstantiateAndAnchorPrefab(std::string_view path, AnchorLocation location, Vector3 offset = {});
  GameObject& InstantiateAndAnchorPrefab(const GameObject& prefab, AnchorLocation location, Vector3 offset = {});
  GameObject& AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset = {});
  /// These two are roots of the scene, injected with this view's services.
  GameObject& InstantiatePrefab(const GameObject& prefab) const;
  GameObject& InstantiateEmpty() const;
  /// Unloads the resources that nobody uses.
  void CleanUpMemory() const;

  virtual void OnObjectTapped(const std::string& /*objectName*/) {}

 protected:
  /// Ends the loading screen. With false, the player gets an error dialog and the lobby instead of this view.
  void InitializationHasCompleted(bool isSuccess = true) { initialized_.Publish(isSuccess); }
  ReadOnlySignal<bool>& InitializedSignal() { return initialized_; }
  /// Unlike `StartTask`, it also runs while the view is inactive, as views often are until they are shown.
  TaskHandle StartViewTask(Task<> task) { return tasks_->Start(std::move(task)); }

 private:
  Dependencies services_;
  Ref<CameraNinePointAnchor> anchors_;
  Signal<bool> initialized_;
  std::optional<TaskScope> tasks_;
};

}  // namespace velkor::ui
