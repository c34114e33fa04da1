/*
 * Shows the log history in a window with a fixed set of text rows, and keeps a small button on
 * screen that opens and closes that window. The rows are made once; `Show` then refills them from
 * the history whenever the page, the filter or the line count changes. Both components poll the
 * history in `OnUpdate`, so nothing has to tell them about new lines. The history must outlive
 * both windows, since they hold plain pointers to it.
 */
#include "devtools/overlays/log_viewer.h"

#include "base/log/log_history.h"
#include "config/assets/asset_manifest_model.h"
#include "devtools/gui/debug_form.h"
#include "engine/device/device.h"
#include "engine/gui/toggle.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "network/account/device_profile.h"
#include "player/player_progress_manager.h"

namespace velkor::devtools {
namespace {

constexpr Vector2 kSize{1640, 1040};
constexpr float kWidth = 1600;
constexpr int kRows = 22;

std::string DescribeBuild(LogViewerServices services) {
  const auto& profile = services.Get<network::DeviceProfile>();
  const DeviceInfo& device = services.Get<Device>().Info();
  return fmt::format("Game Version = {}{}\nGame Content = {}\nGame Support = {}\n{}, {} processors, {} MB",
                     profile.ClientVersion(), profile.ClientEnvironment(),
                     services.Get<config::AssetManifestModel>().ContentKey(),
                     services.Get<player::PlayerProgressManager>().GetAccountSupportCode(), device.operatingSystem,
                     device.processorCount, device.memoryMegabytes);
}

Color ColorOf(LogLevel level) {
  return level >= LogLevel::Error  ? Color{1, 0.45f, 0.4f, 1}
         : level == LogLevel::Warn ? Color{1, 0.85f, 0.3f, 1}
                                   : Color{1, 1, 1, 1};
}

}  // namespace

GameObject& LogViewer::Create(LogViewerServices services, LogHistory& history) {
  GameObject& window = CreateDebugWindow(services, "LogViewer", kSize, DebugDepth::LogViewer);
  auto& viewer = window.AddComponent<LogViewer>();
  viewer.history_ = &history;

  DebugForm form(window, {-kWidth / 2, kSize.y / 2 - 20}, kWidth);
  form.AddLabel("Info", DescribeBuild(services), 780, 4);
  viewer.onlyProblems_ = form.AddToggle("OnlyProblems", "Warnings and errors");
  // Starts again at the newest page, because a page number counts different lines once the filter
  // changes.
  viewer.Keep(viewer.onlyProblems_->Changed().AddListener([&viewer](bool) { viewer.Show(0); }));
  form.AddButton("Older", "Older", [&viewer] { viewer.Show(viewer.pagesBack_ + 1); });
  form.AddButton("Newer", "Newer", [&viewer] { viewer.Show(viewer.pagesBack_ - 1); });
  // Doesn't redraw the rows itself; `OnUpdate` does that when it sees another line count.
  form.AddButton("Clear", "Clear", [&history] { history.Clear(); });
  form.AddButton("Close", "Close", [&window] { window.Destroy(); });
  for (int row = 0; row < kRows; ++row) {
    DebugForm line(window, {-kWidth / 2, 350 - 38 * static_cast<float>(row)}, kWidth);
    viewer.rows_.emplace_back(line.AddLabel(fmt::format("Lines/{}", row), {}, kWidth))->SetSize(22);
  }
  // Must come after the toggle and the rows are made, as `Show` reads both.
  viewer.Show(0);
  return window;
}

void LogViewer::OnUpdate() {
  // `shownCount_` is the count before filtering, so a new line that the filter hides also causes a
  // redraw. The page number stays, and as pages count from the newest line, an older page moves
  // along with the log.
  if (history_->LineCount() != shownCount_) Show(pagesBack_);
}

void LogViewer::Show(int pagesBack) {
  shownCount_ = history_->LineCount();
  std::vector<LogHistory::Line> lines = history_->Lines();
  if (onlyProblems_->IsOn())
    std::erase_if(lines, [](const LogHistory::Line& line) { return line.level < LogLevel::Warn; });
  const int count = static_cast<int>(lines.size());
  // With 50 lines the last page is 49 / 22 = 2, and with none it is 0. The buttons may therefore
  // ask for one page too many or for -1.
  pagesBack_ = std::clamp(pagesBack, 0, std::max(count - 1, 0) / kRows);
  // Page 1 of 50 lines starts at 50 - 44 = 6. Page 2 would start at -16 and starts at 0 instead,
  // so the oldest page is full and repeats some lines of page 1.
  int index = std::max(count - (pagesBack_ + 1) * kRows, 0);
  for (const Ref<Text>& row : rows_) {
    if (index >= count) {
      row->SetText({});
      continue;
    }
    const LogHistory::Line& line = lines[index++];
    std::string text = fmt::format("{}: {}", line.logger, line.text);
    std::ranges::replace(text, '\n', ' ');
    row->SetBoundedText(std::move(text), {kWidth, DebugForm::kLineHeight});
    row->SetColor(ColorOf(line.level));
  }
}

GameObject& ReporterStart::Create(LogViewerServices services, LogHistory& history) {
  GameObject& window = CreateDebugWindow(services, "Reporter", {120, 140}, DebugDepth::Overlay);
  MakeDraggable(window, {-1, 0.2f});
  auto& start = window.AddComponent<ReporterStart>();
  start.history_ = &history;
  DebugForm form(window, {-50, 70}, 100);
  form.AddLabel("Title", "C", 100).SetAnchor(AnchorLocation::MiddleCenter);
  const auto toggle = [services, &start, &history] {
    // Tests the reference rather than a flag of its own, because the viewer's "Close" button
    // destroys the window without telling this component.
    if (start.viewer_) return start.viewer_->Destroy();
    start.viewer_ = LogViewer::Create(services, history);
  };
  form.AddButton("Errors", "0", toggle, 100);
  window.Require<Text>("Errors/Text").SetColor(ColorOf(LogLevel::Error));
  return window;
}

void ReporterStart::OnUpdate() {
  Object().Require<Text>("Errors/Text").SetText(std::to_string(history_->ErrorCount()));
}

void ReporterStart::OnDestroyed() {
  // The viewer is a window of its own, so it has to be closed along with the button that opened
  // it.
  if (viewer_) viewer_->DestroyAfter(0);
}

}  // namespace velkor::devtools
