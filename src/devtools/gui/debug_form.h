#pragma once

#include "base/async/subscription.h"
#include "base/color.h"
#include "base/reflect/uses.h"
#include "devtools/forward.h"
#include "engine/math.h"

#include <functional>
#include <string>
#include <string_view>

namespace velkor::devtools {

/// Which window covers which. All of them cover the game and its alerts.
enum class DebugDepth { Panel, LogViewer, Overlay };

/// A dark box in the middle of the screen that takes all touches on it. It shrinks to fit a narrow screen.
GameObject& CreateDebugWindow(Uses<ui::ViewportManager> services, std::string name, Vector2 size, DebugDepth depth);
/// Lets fingers move the window. It starts at `place`, from (-1, -1) in the lower left corner to (1, 1).
void MakeDraggable(GameObject& window, Vector2 place);
/// The subscription ends with the object.
void KeepWith(GameObject& object, Subscription subscription);

/// Adds controls to an object, from left to right and line by line. Each is named by its path below that object:
///
///   InputText& level = form.AddInput("LevelTo/InputField", "level");
///   form.AddButton("LevelTo/Button", "Go to level", [&level] { GoTo(level.GetText()); });
///   form.NewLine();
///
/// A width of 0 fits the text. What a callback throws is logged.
class DebugForm {
 public:
  static constexpr float kLineHeight = 60, kGap = 10;

  /// `corner` is the upper left one, in the object's space.
  DebugForm(GameObject& content, Vector2 corner, float width) : content_(&content), corner_(corner), width_(width) {}
  /// In "Viewport/Content" below `parent`, which scrolls up and down inside `area`.
  static DebugForm CreateScrolling(GameObject& parent, const Rectangle& area);

  Text& AddLabel(std::string_view path, std::string text, float width = 0, int lines = 1);
  /// Its caption is the child "Text".
  Button& AddButton(std::string_view path, std::string caption, std::function<void()> click, float width = 0);
  Toggle& AddToggle(std::string_view path, std::string caption, float width = 0);
  InputText& AddInput(std::string_view path, std::string hint, float width = 300);

  void NewLine();
  /// Destroys all controls.
  void Clear();

 private:
  /// An object in the middle of the next free place.
  GameObject& Place(std::string_view path, Vector2 size);
  GameObject& AddControl(std::string_view path, float width, Color color);
  float FitWidth(const std::string& text, float width) const;

  GameObject* content_;
  Vector2 corner_;
  float width_;
  Vector2 used_;  // of the current line, and above it
  float lineHeight_ = 0;
};

}  // namespace velkor::devtools
