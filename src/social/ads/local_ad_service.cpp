#include "social/ads/local_ad_service.h"

#include "base/async/answer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "social/local_service.h"
#include "social/publisher/publisher_bundle.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {

void LocalAdService::SetUserId(const std::string& userId) {
  if (userId.empty()) throw std::invalid_argument("The user id is empty.");
  if (std::exchange(userId_, userId) != userId) video_ = {};
}

Task<Json> LocalAdService::CoCall(std::string path, Json body) {
  co_return co_await CoCallService(services_.Get<network::NetworkManager>(),
                                   network::Request::Post("ad-network/" + path, body.Set("UserId", userId_)));
}

void LocalAdService::LoadVideo(const std::string&) {
  if (!loading_.IsRunning()) loading_ = tasks_.Start(CoLoad());
}

Task<> LocalAdService::CoLoad() {
  video_ = co_await CoCall("videos", Json::Object());
  events.Dispatch(video_ ? AdEvent::VideoLoaded : AdEvent::VideoFailedToLoad);
}

Task<Ref<ui::Dialog>> LocalAdService::CoOpen(std::string name) {
  Answer<Ref<ui::Dialog>> opened;
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::WARNING, kPublisherBundle, std::move(name),
      [give = opened.Giver()](ui::Dialog& dialog) { give(dialog); });
  co_return (co_await opened).value_or(nullptr);
}

Task<> LocalAdService::CoPlay(Json video) {
  const Ref<ui::Dialog> dialog = co_await CoOpen("RewardedVideo");
  if (!dialog) co_return events.Dispatch(AdEvent::VideoFailedToShow);
  events.Dispatch(AdEvent::VideoOpened);
  const auto isWatching = [&dialog] { return dialog && !dialog->IsClosing(); };
  for (int left = video["Seconds"].AsInt(0); left > 0 && isWatching(); --left) {
    dialog->SetMessage(true, "DIALOG/VIDEO_COUNTDOWN", {left});
    co_await RealSeconds(1);
  }
  if (isWatching()) {
    const Json reward = co_await CoCall("rewards", Json::Object({{"VideoId", video["VideoId"]}}));
    if (dialog) dialog->OnOk();
    if (reward) rewarded.Dispatch(reward["Amount"].AsInt(0));
  }
  events.Dispatch(AdEvent::VideoClosed);
}

bool LocalAdService::ShowOfferWall(const std::string&) {
  if (offers_.IsRunning()) return false;
  offers_ = tasks_.Start(CoShowOffers());
  return true;
}

/// Each offer opens the page that it is named after.
Task<> LocalAdService::CoShowOffers() {
  const Ref<ui::Dialog> dialog = co_await CoOpen("OfferWall");
  if (!dialog) co_return events.Dispatch(AdEvent::OfferWallFailedToShow);
  events.Dispatch(AdEvent::OfferWallOpened);
  Subscriptions taps;
  const GameObject* offers = dialog->Object().FindDeep("Offers");
  for (size_t i = 0; offers && i < offers->Children().size(); ++i) {
    const GameObject& offer = *offers->Children()[i];
    taps += offer.Require<ui::BaseButton>().ButtonPressedEvent().AddListener(
        [this, page = fmt::format("pages/{}", offer.Name())] {
          services_.Get<Device>().OpenAddress(
              network::ResolveUri(services_.Get<ConfigManager>().Config().networkEndpoint, page));
        });
  }
  co_await Until([&dialog] { return !dialog; });
  events.Dispatch(AdEvent::OfferWallClosed);
}

}  // namespace velkor::social
