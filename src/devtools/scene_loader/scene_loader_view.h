#pragma once

#include "devtools/forward.h"
#include "engine/scene/component.h"
#include "engine/scene/ref.h"
#include "engine/templates/templates.h"
#include "ui/widgets/gradient_controller.h"

#include <functional>
#include <string>
#include <vector>

namespace velkor::devtools {

struct SceneLoaderEntry {
  std::string path, displayName;
  bool enabled = true;
};

/// A button of the scene picker. Its object has a `Button`, and a sprite that becomes a gradient.
class SceneSelectionButton final : public Component {
 public:
  enum class ColorDirection { Horizontal, Vertical };

  void Populate(const std::string& buttonText, int index, bool interactable, std::function<void()> click);
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, SceneSelectionButton& button);

  Ref<Text> sceneNameLabel_, sceneIndexLabel_;
  ui::ColorGradient buttonColor_;
  ColorDirection colorDirection_ = ColorDirection::Horizontal;
};
ENUM_NAMES(SceneSelectionButton::ColorDirection, Horizontal, Vertical)

/// The scene picker: a button for each entry of the resource "Calvet/Calvet_SceneLoader_Config", and a progress bar.
class SceneLoaderView final : public Component {
 public:
  void Inject(SceneLoaderService& loader, Resources& resources);
  void OnFirstFrame() override;

  /// An entry whose scene doesn't exist gets no button, and shows the warning. So does an empty list.
  void Populate(const std::vector<SceneLoaderEntry>& entries);

 private:
  friend void Describe(Fields& f, SceneLoaderView& view);
  void UpdateProgress(float progress);

  SceneLoaderService* loader_ = nullptr;
  Resources* resources_ = nullptr;
  Shared<Template> buttonPrefab_;
  Ref<GameObject> anchor_, progressBar_, invalidEntryWarning_;
  Ref<SpriteRenderer> progressBarFill_;
  ui::ColorGradient progressColor_;
};

}  // namespace velkor::devtools
