#pragma once

#include "base/json/json.h"
#include "engine/scene/ref.h"
#include "social/ads/ad_service.h"
#include "social/forward.h"
#include "ui/dialogs/dialog_waits.h"

#include <span>
#include <string>
#include <utility>

namespace velkor::social {

/// The ad network's library on desktops: a video is an animated dialog, and the local server simulates the network.
class LocalAdService final : public IAdService {
 public:
  using Dependencies =
      Uses<ConfigManager, CoroutineRunner, Device, ui::DialogServices, config::Localizer, network::NetworkManager>;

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
  Task<> CoTakeOffer(std::string id, TaskHandle previous);
  void AnnounceEarned();
  std::span<GameObject* const> Offers() const;
  void ShowRewards() const;

  Dependencies services_;
  std::string userId_;
  Json video_;
  Json rewards_;  // of the offers that weren't taken yet; null if the network hasn't told them
  Ref<ui::Dialog> wall_;
  Decimal earned_;  // and not yet announced
  TaskHandle loading_, offers_, taking_;
  TaskScope tasks_;
};

}  // namespace velkor::social
