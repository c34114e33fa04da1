#pragma once

namespace velkor::ui {

/// The sparkle under the finger that buttons show when they are pressed.
class ITapEffect {
 public:
  virtual ~ITapEffect() = default;
  /// Shows nothing unless a module binds an implementation.
  virtual void CreateTapEffect() {}
};

}  // namespace velkor::ui
