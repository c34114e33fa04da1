#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// Shows messages above everything else, one at a time.
class IAlertManager {
 public:
  virtual ~IAlertManager() = default;
  /// Null when it can't be shown.
  virtual Alert* ShowAlert(const Template& alertPrefab) = 0;
  virtual void DismissAlert() = 0;
  virtual void DismissAllDialogs() = 0;
  virtual bool IsDialogVisible() const = 0;
  virtual void DeactivateActiveDialog() = 0;
  /// True when the alert had a use for the press.
  virtual bool OnAndroidBackButtonPressed() = 0;
};

}  // namespace velkor::ui
