#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "social/forward.h"
#include "social/partner/i_cross_promo_controller.h"
#include "social/partner/sdk/brask_records.h"

#include <cstdint>
#include <memory>
#include <string_view>

namespace velkor::social {

/// Shows the messages of the partner's service: as a corner icon in the lobby, or at once as a popup.
class BraskCrossPromoController final : public ICrossPromoController {
 public:
  using Dependencies = Uses<ui::ClientConfigLoader, EventManager, config::IAssetBundleLoader, analytics::IEventTracker,
                            ui::ILegacyDialogFactory, ui::IMainController, ui::IMainView,
                            sequencer::PresetEventActionLoader, TextureLoader>;

  INJECT(BraskCrossPromoController(BraskSdk& sdk, BraskSdkEventPoller& poller, Dependencies services,
                                   CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  void BackToLobby() override;
  void QueryBackToLobby() override;

 private:
  void OnServiceDisplayMessage(const brask::EventServiceDisplayMessage* display);
  Task<> CoShowIcon(brask::ServiceMessage message);
  bool IsHome() const;
  void RemoveIcon();
  void RenderView(const brask::ServiceMessage& message, bool isIconTouch);
  void FillSimple(ui::Dialog& dialog, uint32_t messageId);
  void FillMultilink5(ui::Dialog& dialog, uint32_t messageId);
  void ConnectLink(ui::Dialog& dialog, GameObject* button, uint32_t messageId);
  // These two hide the object when the message has no such text or image.
  void ShowText(GameObject* label, uint32_t messageId, std::string_view key) const;
  void ShowImage(GameObject* image, uint32_t messageId, std::string_view key) const;

  BraskSdk& sdk_;
  Dependencies services_;
  CoroutineRunner& runner_;
  Logger& log_;
  int screensSinceLoad_ = 0;
  double lastQueryTime_ = 0;
  std::weak_ptr<void> popup_;  // alive while one is queued or open
  Ref<GameObject> icon_;
  TaskHandle loadingIcon_;
  Subscription iconPress_;
  Subscriptions links_, subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::social
