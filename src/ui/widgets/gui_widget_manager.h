#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

class GuiWidgetBase;

/// Gives each frame's touches to one widget at a time: the nearest one that is being pressed.
class GuiWidgetManager {
 public:
  INJECT(GuiWidgetManager(Scene& scene));
  ~GuiWidgetManager() { EnableInput(true); }

  /// While it is off, nothing is pressed anywhere, and what is being pressed stays so.
  void EnableInput(bool enable);
  bool IsInputEnabled() const;

  /// Widgets register themselves. One that is added during an update gets input from the next frame on.
  void AddGuiWidget(GuiWidgetBase& widget);
  void RemoveGuiWidget(GuiWidgetBase& widget);

 private:
  struct Entry {
    float z;  // in the world; the smaller the nearer
    Ref<GuiWidgetBase> widget;
  };
  void Update();
  void Sort();

  InputGate& gate_;
  std::vector<Entry> widgets_, newWidgets_;
  Subscription frames_;
};

}  // namespace velkor::ui
