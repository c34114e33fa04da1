#pragma once

#include "ui/widgets/buttons/toggle_button.h"

#include <cstddef>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// A toggle that takes no input while it is active.
class TabButton final : public ToggleButton {
  void OnButtonActiveChanged() override { SetButtonEnabled(!IsButtonActive()); }
};

/// Keeps exactly one of the tabs below it active.
class TabButtonGroup final : public Component {
 public:
  /// Collects the tabs and selects the one that the template names. Runs in the first frame unless called earlier.
  void SetupTabButtonGroup();
  size_t Count() const { return buttons_.size(); }
  /// By object name; null if there is none.
  TabButton* Find(std::string_view name) const;
  void SelectButton(std::string_view buttonName, bool isFiringEvent);

  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, TabButtonGroup& group);
  void DeactivateOthers(const TabButton* active);

  Ref<TabButton> selectedButton_;
  std::vector<Ref<TabButton>> buttons_;
  bool isSetUp_ = false;
  Subscriptions toggles_;
};

}  // namespace velkor::ui
