/*
 * Puts one alert at a time on the screen. Whatever is active gets closed before the next prefab is
 * even checked, so a prefab that is refused still takes the previous alert down.
 */
#include "ui/dialogs/alerts/alert_manager.h"

#include "base/log/log.h"
#include "engine/templates/templates.h"
#include "ui/dialogs/alerts/alert.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::ui {

Alert* AlertManager::ShowAlert(const Template& alertPrefab) {
  DeactivateActiveDialog();
  if (!alertPrefab.Root().GetComponent<AlertBase>()) {
    log_.Error("Dialog prefab[{}] did not contain a 'Dialog' script on the root object", alertPrefab.Root().Name());
    return nullptr;
  }
  GameObject& object = scene_.Instantiate(alertPrefab, nullptr, &services_.Container());
  viewport_.AttachGameObjectToDepthAnchor(object, {}, "AlertAnchor");
  object.SetActive(true);
  active_ = object.GetComponent<AlertBase>();
  active_->Open();
  return object.GetComponent<Alert>();
}

void AlertManager::DeactivateActiveDialog() {
  // Emptied before Close() runs, so code that Close() calls back into finds no active alert, and
  // one that it shows is not cleared afterwards.
  if (const Ref<AlertBase> alert = std::exchange(active_, nullptr)) alert->Close();
}

void AlertManager::DismissAllDialogs() {
  DeactivateActiveDialog();
  resources_.FreeUnused();
}

bool AlertManager::IsDialogVisible() const { return active_ && !active_->IsClosing(); }

bool AlertManager::OnAndroidBackButtonPressed() { return IsDialogVisible() && active_->OnAndroidBackButtonPressed(); }

}  // namespace velkor::ui
