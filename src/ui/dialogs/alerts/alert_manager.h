/*
 * Keeps the active alert in a Ref, which reads as null once the object is destroyed, so an alert
 * that ends by itself need not be reported here.
 */
#pragma once

#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/forward.h"

namespace velkor::ui {

class AlertManager final : public IAlertManager {
 public:
  INJECT(AlertManager(Uses<> services, Scene& scene, Resources& resources, ViewportManager& viewport,
                      Named<Logger, "DIALOG"> log))
      : services_(services), scene_(scene), resources_(resources), viewport_(viewport), log_(log) {}

  Alert* ShowAlert(const Template& alertPrefab) override;
  void DismissAlert() override { DeactivateActiveDialog(); }
  void DismissAllDialogs() override;
  // Turns false as soon as closing starts, even while active_ still refers to the alert.
  bool IsDialogVisible() const override;
  void DeactivateActiveDialog() override;
  bool OnAndroidBackButtonPressed() override;

 private:
  Uses<> services_;
  Scene& scene_;
  Resources& resources_;
  ViewportManager& viewport_;
  Logger& log_;
  Ref<AlertBase> active_;
};

}  // namespace velkor::ui
