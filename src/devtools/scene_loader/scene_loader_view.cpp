/*
 * Builds the scene picker from a JSON resource. On its first frame the view checks its references,
 * listens to the loader's progress, reads the entries and creates a button for each usable one. A
 * click passes the entry's path to the loader, whose progress signal then comes back to scale and
 * colour the bar. The `Describe` functions link the fields to the names used in the template data,
 * and the components refuse to run while a required reference is empty.
 */
#include "devtools/scene_loader/scene_loader_view.h"

#include "devtools/scene_loader/scene_loader_service.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/button.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor::devtools {
namespace {

constexpr float kRowHeight = 110;
constexpr int kGradientSize = 32;

Color Evaluate(const ui::ColorGradient& colors, float t) { return colors.start + (colors.end - colors.start) * t; }

Shared<Sprite> MakeGradient(const ui::ColorGradient& colors, bool isVertical) {
  constexpr int kLast = kGradientSize - 1;
  Image image(kGradientSize, kGradientSize);
  for (int y = 0; y <= kLast; ++y) {
    for (int x = 0; x <= kLast; ++x) {
      // The divisor is the last index, so both end colours are reached exactly. In a vertical
      // gradient, row 0 gets `end` and row 31 gets `start`.
      const Color color = Evaluate(colors, static_cast<float>(isVertical ? kLast - y : x) / kLast);
      // Rounds to the nearest byte, so 0.5 becomes 128. Channels must lie between 0 and 1: 1.2
      // would give 306, which wraps to 50.
      std::ranges::transform(std::array{color.r, color.g, color.b, color.a}, image.At(x, y),
                             [](float channel) { return static_cast<uint8_t>(std::lround(channel * 255)); });
    }
  }
  return Shared<Sprite>(new Sprite(Shared<Texture>(new Texture(std::move(image)))));
}

}  // namespace

static void Describe(Fields& f, SceneLoaderEntry& e) {
  f("path", e.path)("displayName", e.displayName)("enabled", e.enabled);
}

void SceneSelectionButton::OnCreated() {
  if (!sceneNameLabel_ || !sceneIndexLabel_) {
    throw std::runtime_error("Text is required. Assign the correct references and restart.");
  }
  Object().Require<SpriteRenderer>().SetSprite(MakeGradient(buttonColor_, colorDirection_ == ColorDirection::Vertical));
}

// Meant for one call per button, as each call adds another click listener beside the earlier ones.
void SceneSelectionButton::Populate(const std::string& buttonText, int index, bool interactable,
                                    std::function<void()> click) {
  sceneNameLabel_->SetText(buttonText);
  sceneIndexLabel_->SetText(fmt::format("<b>{}</b>", index));
  std::string name = "Button:" + buttonText;
  // A text of "Big Win" gives the object the name "Button:BigWin".
  std::erase(name, ' ');
  Object().SetName(name);
  auto& button = Object().Require<Button>();
  button.SetInteractable(interactable);
  Keep(button.Clicked().AddListener(std::move(click)));
}

void Describe(Fields& f, SceneSelectionButton& button) {
  f("SceneNameLabel", button.sceneNameLabel_)("SceneIndexLabel", button.sceneIndexLabel_);
  f("ButtonColor", button.buttonColor_)("ColorDirection", button.colorDirection_);
}

void SceneLoaderView::Inject(SceneLoaderService& loader, Resources& resources) {
  loader_ = &loader;
  resources_ = &resources;
}

void SceneLoaderView::OnFirstFrame() {
  if (!buttonPrefab_ || !anchor_ || !progressBar_ || !progressBarFill_ || !invalidEntryWarning_) {
    throw std::runtime_error("SceneLoaderView lacks a reference.");
  }
  Keep(loader_->loadSceneProgressSignal.AddListener([this](float progress) { UpdateProgress(progress); }));
  std::vector<SceneLoaderEntry> entries;
  // Without the resource the list stays empty, and `Populate` shows the warning instead of
  // failing.
  if (const auto config = resources_->Load<TextAsset>("Calvet/Calvet_SceneLoader_Config")) {
    ReadInto(Json::Parse(config->text)["entries"], entries);
  }
  Populate(entries);
}

void SceneLoaderView::Populate(const std::vector<SceneLoaderEntry>& entries) {
  UpdateProgress(0);
  while (!anchor_->Children().empty()) anchor_->Children().back()->Destroy();
  // Sets the warning afresh for this list; the loop below can turn it on but not off.
  invalidEntryWarning_->SetActive(entries.empty());
  int count = 0;
  for (const SceneLoaderEntry& entry : entries) {
    // Leaves out the picker itself, and any other path that contains this word, without a warning.
    if (entry.path.find("SceneLoader") != std::string::npos) continue;
    if (!loader_->HasScene(entry.path)) {
      invalidEntryWarning_->SetActive(true);
      continue;
    }
    GameObject& button = GetScene().Instantiate(*buttonPrefab_, anchor_.Get());
    // `count` grows only with buttons that are made, so skipped entries leave neither a gap nor a
    // missing number: the first button is at 0 with number 1, the second at -110 with number 2.
    button.SetLocalPosition({0, -kRowHeight * static_cast<float>(count)});
    button.Require<SceneSelectionButton>().Populate(entry.displayName, ++count, entry.enabled,
                                                    [this, path = entry.path] { loader_->LoadSceneAsync(path); });
  }
}

void SceneLoaderView::UpdateProgress(float progress) {
  progressBar_->SetLocalScale({progress, 1, 1});
  progressBarFill_->SetColor(Evaluate(progressColor_, progress));
}

void Describe(Fields& f, SceneLoaderView& view) {
  f("ButtonPrefab", view.buttonPrefab_)("Anchor", view.anchor_)("InvalidEntryWarning", view.invalidEntryWarning_);
  f("ProgressBar", view.progressBar_)("ProgressBarFill", view.progressBarFill_)("ProgressColor", view.progressColor_);
}

}  // namespace velkor::devtools
