#pragma once

#include "base/color.h"
#include "engine/forward.h"
#include "engine/scene/component.h"

#include <cstddef>
#include <functional>
#include <string>

namespace velkor::scenes {

class Stage;

/// The line below a scene, with its next step, and the list of all scenes. It is seen by a camera of its own.
class Panel final : public Component {
 public:
  /// Scenes by their numbers in `AllScenes`. `choose` is called with the one that should be shown next.
  void Show(Stage& stage, size_t present, std::function<void(size_t)> choose);

  void OnUpdate() override;

 private:
  using Click = std::function<void()>;
  /// A text that can be pressed; its left end is given.
  Text& AddButton(GameObject& parent, std::string text, Vector2 place, Vector2 size, Click click);
  GameObject& AddGround(const char* name, Color color);
  void AddList();
  /// To the next step, or from the last one to the next scene.
  void GoOn();
  void Fit();
  void ShowState();

  Stage* stage_ = nullptr;
  size_t present_ = 0;
  std::function<void(size_t)> choose_;
  Ref<Camera> camera_;
  Ref<GameObject> line_, list_;
  Ref<Text> step_;
};

}  // namespace velkor::scenes
