#pragma once

#include "devtools/forward.h"
#include "engine/scene/component.h"
#include "engine/scene/ref.h"

#include <cstddef>
#include <optional>
#include <vector>

namespace velkor::devtools {

using LogViewerServices = Uses<config::AssetManifestModel, Device, network::DeviceProfile,
                               player::PlayerProgressManager, ui::ViewportManager>;

/// The latest lines of the log, a page at a time, below what identifies the build and the player.
class LogViewer final : public Component {
 public:
  static GameObject& Create(LogViewerServices services, LogHistory& history);

  void OnUpdate() override;

 private:
  void Show(int pagesBack);

  LogHistory* history_ = nullptr;
  Ref<Toggle> onlyProblems_;
  std::vector<Ref<Text>> rows_;
  int pagesBack_ = 0;
  size_t shownCount_ = 0;
};

/// A button that shows the number of logged errors, and opens and closes the log viewer.
class ReporterStart final : public Component {
 public:
  static GameObject& Create(LogViewerServices services, LogHistory& history);

  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  const LogHistory* history_ = nullptr;
  Ref<GameObject> viewer_;
};

}  // namespace velkor::devtools
