#pragma once

namespace velkor::ui {

/// Gives each press to one widget.
class GuiWidgetManager {
 public:
  void EnableInput(bool enable) { isInputEnabled_ = enable; }
  bool IsInputEnabled() const { return isInputEnabled_; }

 private:
  bool isInputEnabled_ = true;
};

}  // namespace velkor::ui
