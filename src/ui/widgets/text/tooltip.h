#pragma once

#include "base/text/format.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component.h"
#include "engine/text/text.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// A speech bubble that pops in, stays for a while and pops out, whatever the time scale. A `Show` during a display
/// waits for its end; only the newest one waits. The template is "Prefabs/Widgets/Tooltip".
class Tooltip final : public Component {
 public:
  /// `pointerOffset` moves the arrow sideways, `duration` is in seconds, and `callback` runs once it has hidden.
  void Show(std::string message, float pointerOffset, float duration, std::function<void()> callback = {},
            bool forceResize = false);
  void ShowLocalized(std::string_view textKey, float pointerOffset, float duration,
                     std::vector<FormatArgument> arguments = {});
  /// With the text and the arrow as they are.
  void QuickShow(float duration) { Request({{}, 0, duration}); }
  /// Without `useSetCallback` the callback is dropped.
  void Hide(bool useSetCallback = true);
  bool IsShowing() const { return display_.IsRunning(); }

  void SetText(std::string message);
  void SetPointerOffset(float x);
  void SetUpArrow(bool useUp);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Tooltip& tooltip);
  struct Display {
    std::optional<std::string> message;
    float pointerOffset, duration;
  };

  void Request(Display display);
  void ResizeToText();
  Task<> CoDisplay();

  Ref<GameObject> downPointer_, upPointer_, body_;
  Ref<SpriteRenderer> background_;
  Ref<Text> text_;
  bool destroysOnHide_ = false, backgroundFollows_ = true, resizesToText_ = false;
  Vector3 textScale_{1, 1, 1};
  float widthAdjustment_ = 0, heightAdjustment_ = 0, borderOffsetDownside_ = 0, borderOffsetUpside_ = 0;

  std::optional<Display> waiting_;
  bool isHideRequested_ = false;
  std::function<void()> hideCallback_;
  TaskHandle display_;
};

}  // namespace velkor::ui
