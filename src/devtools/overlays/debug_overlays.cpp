/*
 * Opens or closes each diagnostic window with the same call. The `Ref` members are the only state
 * of the toggles: a window that is gone, whoever destroyed it, makes its reference empty, and the
 * next call creates a new one. The log history belongs to `DebugOverlays` instead of the viewer,
 * so it outlasts closed windows.
 */
#include "devtools/overlays/debug_overlays.h"

#include "config/localizer.h"
#include "devtools/gui/debug_form.h"
#include "devtools/overlays/detect_leaks.h"
#include "devtools/overlays/fps_counter.h"
#include "devtools/overlays/log_viewer.h"
#include "engine/device/device_info.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"

namespace velkor::devtools {
namespace {

// Calls `create` only when there is no window.
void ToggleWindow(Ref<GameObject>& window, const std::function<GameObject&()>& create) {
  if (window) {
    window->Destroy();
  } else {
    window = create();
  }
}

GameObject& CreateSimpleLanguage(Uses<config::Localizer, ui::ViewportManager> services) {
  GameObject& window = CreateDebugWindow(services, "SimpleLanguage", {440, 130}, DebugDepth::Overlay);
  MakeDraggable(window, {0, -1});
  // The corner is half of the label's size, 410 by 3 * 36 = 108, which centers it in the window.
  Text& label = DebugForm(window, {-205, 54}, 410).AddLabel("Text", {}, 410, 3);
  auto& localizer = services.Get<config::Localizer>();
  const auto show = [&label, &localizer] {
    const std::string &code = localizer.CurrentLanguageCode(), &region = localizer.CurrentRegionCode();
    // The code "pt" with the region "BR" shows as "pt_BR", and without a region as "pt".
    label.SetText(fmt::format("SystemLanguage={}\nCurrentLanguage={}\nCurrentLanguageCode={}",
                              DeviceLanguage::Read().language, region.empty() ? code : code + "_" + region, code));
  };
  // `show` refers to the label, so the subscription must not outlive the window.
  KeepWith(window, localizer.LanguageChanged().AddListener(show));
  // The listener hears only of later changes, so the first text needs a direct call.
  show();
  return window;
}

}  // namespace

void DebugOverlays::ToggleFPSCounterAndConsole() {
  // Each window follows its own state: if just one of the two is open, this closes it and opens
  // the other.
  ToggleWindow(fpsCounter_, [this]() -> GameObject& { return FPSCounter::Create(services_); });
  ToggleWindow(reporter_, [this]() -> GameObject& { return ReporterStart::Create(services_, history_); });
}

void DebugOverlays::ToggleDetectLeaks() {
  ToggleWindow(detectLeaks_, [this]() -> GameObject& { return DetectLeaks::Create(services_); });
}

void DebugOverlays::ToggleSimpleLanguage() {
  ToggleWindow(simpleLanguage_, [this]() -> GameObject& { return CreateSimpleLanguage(services_); });
}

}  // namespace velkor::devtools
