/*
 * Measures the frame rate and writes it to a small draggable window. Each frame of positive length
 * adds its rate to a running sum and to a sliding list. Once a tenth of a second has gathered, the
 * sum gives the shown rate and starts anew, while the list goes on.
 */
#include "devtools/overlays/fps_counter.h"

#include "devtools/gui/debug_form.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"

#include <numeric>

namespace velkor::devtools {
namespace {

constexpr float kSampleSeconds = 0.1f;
constexpr size_t kMostRates = 101;

Color ColorOf(float rate) {
  constexpr Color kGreen{0, 1, 0, 1}, kRed{1, 0.3f, 0.3f, 1}, kYellow{1, 1, 0, 1};
  return rate >= 30 ? kGreen : rate > 10 ? kRed : kYellow;
}

}  // namespace

GameObject& FPSCounter::Create(Uses<ui::ViewportManager> services) {
  GameObject& window = CreateDebugWindow(services, "FPSCounter", {180, 170}, DebugDepth::Overlay);
  MakeDraggable(window, {1, 0.2f});
  DebugForm(window, {-75, 72}, 150).AddLabel("Text", {}, 150, 4);
  window.AddComponent<FPSCounter>();
  return window;
}

/// In real time, so that it goes on while the game is paused.
void FPSCounter::OnUpdate() {
  const float duration = GetScene().Clock().UnscaledDeltaTime();
  if (duration <= 0) return;
  if (lastRates_.size() == kMostRates) lastRates_.pop_front();
  rateSum_ += lastRates_.emplace_back(1 / duration);
  ++frames_;
  seconds_ += duration;
  if (seconds_ >= kSampleSeconds) ShowSample();
}

void FPSCounter::ShowSample() {
  // The mean of the frames' rates, not frames per elapsed time: frames of 0.05 and 0.1 seconds
  // give (20 + 10) / 2 = 15, not 2 / 0.15 = 13.3. `OnUpdate` counts a frame before it calls this,
  // so the divisor isn't zero.
  const float rate = std::exchange(rateSum_, 0) / static_cast<float>(std::exchange(frames_, 0));
  seconds_ = 0;
  const auto [lowest, highest] = std::ranges::minmax(lastRates_);
  const float average =
      std::accumulate(lastRates_.begin(), lastRates_.end(), 0.f) / static_cast<float>(lastRates_.size());
  auto& label = Object().Require<Text>("Text");
  label.SetText(fmt::format("{:.1f} FPS\n{:.1f} Min\n{:.1f} Max\n{:.1f} Avg", rate, lowest, highest, average));
  label.SetColor(ColorOf(rate));
}

}  // namespace velkor::devtools
