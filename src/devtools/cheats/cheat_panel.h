#pragma once

#include "devtools/forward.h"
#include "devtools/gui/debug_form.h"
#include "engine/scene/component.h"
#include "engine/scene/ref.h"

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace velkor::devtools {

/// What the next panel takes over from the last one.
struct CheatPanelMemory {
  std::optional<size_t> lastTab;
  size_t fpsIndex = 5;
};

/// The window with the developers' cheats. It is built anew each time it opens; `tabs/` has its pages.
class CheatPanel final : public Component {
 public:
  using Dependencies =
      Uses<CheatPanelMemory, ConfigManager, sequencer::IActionRouter, ui::IMainController, ui::ViewportManager>;

  static CheatPanel& Create(Dependencies services);
  /// Lets `Context::CheckBindings` ask for what the tabs use.
  static void AddChecks(Uses<> context);

  void Close();
  bool HasInputFocus() const;

  // For the tabs.

  /// Adds a tab, and returns the form in "TabBar/Panels/<name>/Viewport/Content". With `header`, a line for controls
  /// that don't scroll is left above it, in "TabBar/Panels/<name>".
  DebugForm AddTab(const std::string& name, std::optional<DebugForm>* header = nullptr);
  /// The cheat, and then `Close` unless it has thrown.
  std::function<void()> Closing(std::function<void()> cheat);
  using Component::StartTask;

  void StartAction(const sequencer::EventAction& action) const;

 private:
  void Build();
  void Appear();

  Dependencies services_;
  std::optional<DebugForm> tabBar_;
  std::vector<Ref<Toggle>> tabs_;
};

}  // namespace velkor::devtools
