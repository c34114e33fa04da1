/*
 * Declares a controller that reaches the ad network through IAdService and hears back from it
 * through AdEvent. The video's progress is held in one state, and the handle of a showing under
 * way is held next to it.
 */
#pragma once

#include "social/ads/ad_service.h"
#include "social/ads/i_advertising_sdk_controller.h"
#include "social/forward.h"

namespace velkor::social {

/// The regional edition's ads. The client credits nothing: after each of them it fetches the balances.
class AdiscopeSdkController final : public IAdvertisingSdkController {
 public:
  using Dependencies = Uses<player::BalancesApiController, ui::CurrencyFly, EventManager, ui::ILegacyDialogFactory,
                            PlayerPrefs, ui::SoundManager>;

  INJECT(AdiscopeSdkController(IAdService& ads, const AdiscopeSettings& settings, Dependencies services,
                               CoroutineRunner& runner, Named<Logger, "ADVERTISING"> log));

  void Init() override;
  TaskHandle ShowOfferWall() override;
  /// Does nothing while a video loads or plays.
  TaskHandle ShowRewardedVideoAd() override;
  TaskHandle PreloadRewardedVideoAd() override;
  bool IsRewardedVideoAdLoaded() const override;

 private:
  enum class Video { None, Loading, Starting, Playing, Failed };

  Task<> CoShowVideo();
  void LoadVideo();
  void OnAdEvent(AdEvent event);
  void ShowRewardDialog(const Decimal& amount);
  void ShowNoVideoDialog();

  IAdService& ads_;
  // Held by reference, as are the service, the runner and the log, so these have to outlive the
  // controller.
  const AdiscopeSettings& settings_;
  Dependencies services_;
  CoroutineRunner& runner_;
  Logger& log_;
  bool isInitialized_ = false;
  Video video_ = Video::None;
  TaskHandle showing_;
  Subscriptions subscriptions_;
  // Declared last and so destroyed first, while the fields above that its tasks may use still
  // exist.
  TaskScope tasks_;
};

}  // namespace velkor::social
