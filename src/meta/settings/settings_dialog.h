#pragma once

#include "meta/forward.h"
#include "ui/dialogs/slider_dialog.h"

#include <functional>
#include <string_view>

namespace velkor::meta {

class LanguageCard;

/// Two cards: the general settings and the languages. It stores nothing itself; each toggle calls the service that owns
/// the setting. Controls that the template lacks are skipped.
class SettingsDialog final
    : public With<ui::SliderDialog, config::AssetManifestModel, DeviceClock, network::DeviceProfile,
                  ui::ILegacyDialogFactory, network::ISignInFlow, social::ISocialAuthFlowController*,
                  platform::NotificationManager, player::PlayerProgressManager, platform::QualityManager, Resources,
                  ui::VibrationManager> {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  void OnSliderStartDrag() override { ShowAllCards(); }
  void OnSlideToStart() override;
  void OnSlideToEnd() override;

  /// Below the general card; null when there is none.
  GameObject* FindControl(std::string_view path) const;
  void SetUpToggles();
  void SetUpToggle(std::string_view row, bool isOn, std::function<void()> toggle);
  void SetUpButton(GameObject* button, std::function<void()> pressed);
  void SetUpSignIn();
  void OfferToSignOut() const;
  void SetupInfoText();
  void ShowCurrentCard();
  void ShowAllCards();
  void ShowNotificationTooltip(bool isOn);
  void ShowSharedDialog(std::string_view name) const;
  void OnLanguageButtonPressed();
  void PlayClick() const;

  Ref<LanguageCard> languageCard_;
  Ref<ui::Tooltip> tooltip_;
};

}  // namespace velkor::meta
