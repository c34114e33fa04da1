#pragma once

#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// A tree of objects to make copies of: `scene.Instantiate(*card, parent)`. It never runs itself.
class Template final : public RefCounted {
 public:
  static constexpr std::string_view kEnding = ".template";

  explicit Template(GameObject& root) : root_(root) {}
  ~Template() override;
  const GameObject& Root() const { return *root_; }
  operator const GameObject&() const { return *root_; }  // NOLINT: wherever an original is wanted

 private:
  Ref<GameObject> root_;
};

/// "Dialogs/Gift", "Body/Title", "Text.Size: expected a number, found text \"big\"". The top object is ".".
struct TemplateMistake {
  std::string file, object, message;
  std::string ToText() const { return file + ": " + object + ": " + message; }
};

/// Reads templates, which are JSON files:
///
///   { "Name": "GiftDialog", "Active": false,
///     "Components": { "Dialog": { "Title": "Body/Title" } },
///     "Children": [ … { "Name": "Collect", "Template": "Button", "Position": [0, -250, -1] } … ] }
///
/// `Template` starts from another file: same-named children and components are changed, others added. Paths count from
/// the top of the file they are in, "." being the top itself. An object's layer holds for all below it.
class Templates {
 public:
  /// From now on, `resources` loads templates.
  Templates(FrameLoop& frames, const Components& components, Resources& resources);

  /// Reads all templates whose path begins so and that aren't loaded yet, and returns every mistake.
  std::vector<TemplateMistake> Check(std::string_view beginning = "");

 private:
  /// Reads on after a mistake, so that one wrong field doesn't cost a whole screen.
  Shared<Template> Load(Resources& from, std::string_view path);
  Shared<Template> Read(Resources& from, std::string_view path, std::vector<TemplateMistake>& mistakes);

  const Components& components_;
  Resources& resources_;
  Scene library_;  // keeps the originals apart from the game's objects
  GameObject& shelf_;
  std::vector<TemplateMistake>* found_ = nullptr;  // during a check
};

}  // namespace velkor
