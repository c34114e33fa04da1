#pragma once

#include "base/json/json.h"
#include "engine/scene/ref.h"
#include "social/ads/ad_service.h"
#include "social/forward.h"

#include <string>
#include <utility>

namespace velkor::social {

/// The ad network's library on desktops: a video is an animated dialog, and the local server simulates the network.
class LocalAdService final : public IAdService {
 public:
  using Dependencies = Uses<ConfigManager, CoroutineRunner, Device, ui::ILegacyDialogFactory, config::Localizer,
                            network::NetworkManager>;

  INJECT(LocalAdService(Dependencies services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  void Initialize(const std::string&, const std::string&) override {}
  void SetUserId(const std::string& userId) override;
  void LoadVideo(const std::string& unitId) override;
  bool IsVideoLoaded(const std::string&) const override { return bool(video_); }
  void ShowVideo() override { tasks_.Start(CoPlay(std::exchange(video_, {}))); }
  bool ShowOfferWall(const std::string& unitId) override;

 private:
  Task<Json> CoCall(std::string path, Json body);
  /// Null when it can't be shown.
  Task<Ref<ui::Dialog>> CoOpen(std::string name);
  Task<> CoLoad();
  Task<> CoPlay(Json video);
  Task<> CoShowOffers();
  Task<> CoTakeOffer(Ref<GameObject> offer, std::string id, TaskHandle previous);
  void AnnounceEarned();
  /// Hides it for a missing amount.
  void ShowReward(GameObject& offer, const Json& amount) const;

  Dependencies services_;
  std::string userId_;
  Json video_;
  int earned_ = 0;  // and not yet announced
  TaskHandle loading_, offers_, taking_;
  TaskScope tasks_;
};

}  // namespace velkor::social
