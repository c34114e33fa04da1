/*
 * Plays the ad network with dialogs and POST requests below "ad-network/", and tells every outcome
 * through `events` and `rewarded`. A loaded video waits in `video_` until it is played as a
 * countdown that pays at its end. The offer wall is one task, and each tap on it starts another
 * that adds to `earned_`. The wall's task announces the sum when it closes, so `rewarded` comes
 * before the closing event.
 */
#include "social/ads/local_ad_service.h"

#include "base/async/answer.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "social/local_service.h"
#include "social/time_limit.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {

namespace {
constexpr double kLongestWaitForRewards = 3;  // seconds, after the offer wall has closed
}

void LocalAdService::SetUserId(const std::string& userId) {
  if (userId.empty()) throw std::invalid_argument("The user id is empty.");
  // The exchange gives back the former id, so a loaded video is dropped only when the user really
  // changes. Setting the same id again keeps it.
  if (std::exchange(userId_, userId) != userId) video_ = {};
}

Task<Json> LocalAdService::CoCall(std::string path, Json body) {
  co_return co_await CoCallService(services_.Get<network::NetworkManager>(),
                                   network::Request::Post("ad-network/" + path, body.Set("UserId", userId_)));
}

void LocalAdService::LoadVideo(const std::string&) {
  // A request during a load starts nothing: the event of the running load answers both.
  if (!loading_.IsRunning()) loading_ = tasks_.Start(CoLoad());
}

Task<> LocalAdService::CoLoad() {
  // A failed call also replaces a video that was loaded earlier, so IsVideoLoaded agrees with the
  // event that follows.
  video_ = co_await CoCall("videos", Json::Object());
  events.Dispatch(video_ ? AdEvent::VideoLoaded : AdEvent::VideoFailedToLoad);
}

Task<Ref<ui::Dialog>> LocalAdService::CoOpen(std::string name) {
  Answer<Ref<ui::Dialog>> opened;
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::WARNING, services_.Get<ConfigManager>().Config().edition.publisherBundle, std::move(name),
      [give = opened.Giver(), isNew = true](ui::Dialog& dialog) mutable {
        // It has ended when an error has pushed it back.
        std::exchange(isNew, false) ? give(dialog) : dialog.OnCancel();
      });
  // Without an answer the result is a null Ref, which CoPlay treats as a failure to show.
  co_return (co_await opened).value_or(nullptr);
}

Task<> LocalAdService::CoPlay(Json video) {
  const Ref<ui::Dialog> dialog = co_await CoOpen("RewardedVideo");
  const std::string id(video["VideoId"].AsText(""));
  // The dialog comes first: if it can't open, the condition stops there and the server isn't told
  // of a showing.
  if (!dialog || !co_await CoCall("videos/" + id, Json::Object())) {
    if (dialog) dialog->OnOk();
    co_return events.Dispatch(AdEvent::VideoFailedToShow);
  }
  events.Dispatch(AdEvent::VideoOpened);
  // The dialog can close or vanish during any wait, so this is asked again after each of them.
  const auto isWatching = [&dialog] { return dialog && !dialog->IsClosing(); };
  // With 3 seconds the dialog shows 3, 2 and 1 for a second each. A missing length counts as 0 and
  // goes straight to the reward.
  for (int left = video["Seconds"].AsInt(0); left > 0 && isWatching(); --left) {
    dialog->SetMessage(true, "DIALOG/VIDEO_COUNTDOWN", {left});
    co_await RealSeconds(1);
  }
  // A player who closes the dialog early gets no reward, but VideoClosed is still dispatched
  // below.
  if (isWatching()) {
    const Json reward = co_await CoCall("rewards", Json::Object({{"VideoId", video["VideoId"]}}));
    if (dialog) dialog->OnOk();
    if (reward) rewarded.Dispatch(reward["Amount"].AsDecimal(0));
  }
  events.Dispatch(AdEvent::VideoClosed);
}

bool LocalAdService::ShowOfferWall(const std::string&) {
  // One wall at a time. True means only that the task has started; whether the wall opened is told
  // by an event.
  if (offers_.IsRunning()) return false;
  offers_ = tasks_.Start(CoShowOffers());
  return true;
}

/// Each offer is named after the page that it opens. The first visit pays, which is announced when the wall closes.
Task<> LocalAdService::CoShowOffers() {
  rewards_ = (co_await CoCall("offers", Json::Object()))["Offers"];
  Subscriptions taps;
  bool hasOpened = false;
  const auto setUp = [&](ui::Dialog& wall) {  // once more when an error has pushed it back
    if (!std::exchange(hasOpened, true)) events.Dispatch(AdEvent::OfferWallOpened);
    // The setup can run twice, and without this a tap would be handled twice.
    taps.Clear();
    wall_ = wall;
    ShowRewards();
    for (GameObject* offer : Offers()) {
      taps += offer->Require<ui::BaseButton>().ButtonPressedEvent().AddListener(
          [this, id = std::string(offer->Name())] { taking_ = tasks_.Start(CoTakeOffer(id, taking_)); });
    }
  };
  co_await ui::CoShowDialog(services_, ui::DialogPriority::PURCHASE,
                            services_.Get<ConfigManager>().Config().edition.publisherBundle, "OfferWall", setUp);
  // The setup never ran, so there were no taps and nothing to announce.
  if (!hasOpened) co_return events.Dispatch(AdEvent::OfferWallFailedToShow);
  // A lost reply must not keep the client from reading its balances.
  const TimeLimit limit(services_.Get<CoroutineRunner>(), kLongestWaitForRewards);
  co_await Until([&] { return !taking_.IsRunning() || limit.HasPassed(); });
  AnnounceEarned();
  events.Dispatch(AdEvent::OfferWallClosed);
}

// Waiting for the previous task at the end makes `taking_` stand for all taps so far: after taps
// on A and B, the task of B ends only when A's has ended too. The wall then has one handle to wait
// for.
Task<> LocalAdService::CoTakeOffer(std::string id, TaskHandle previous) {
  services_.Get<Device>().OpenAddress(network::ResolveUri(
      services_.Get<ConfigManager>().Config().networkEndpoint,
      fmt::format("pages/{}?language={}", id, services_.Get<config::Localizer>().CurrentLanguageCode())));
  if (rewards_[id]) {
    const Json reward = co_await CoCall("offers/" + id, Json::Object());
    // A failed call adds 0, and the offer stays in `rewards_`, so a later tap can try again.
    earned_ += reward["Amount"].AsDecimal(0);
    if (!offers_.IsRunning()) AnnounceEarned();  // the reply came late
    if (reward) rewards_.Remove(id);
    ShowRewards();
  }
  co_await previous;
}

void LocalAdService::AnnounceEarned() {
  // The sum is taken and zeroed in one step, so it can't be announced twice. Offers of 50 and 25
  // are told as one reward of 75, and a second call tells nothing.
  if (const Decimal amount = std::exchange(earned_, 0); amount > 0) rewarded.Dispatch(amount);
}

std::span<GameObject* const> LocalAdService::Offers() const {
  // A late reply can find the wall gone. The empty span then makes ShowRewards do nothing.
  const GameObject* offers = wall_ ? wall_->Object().FindDeep("Offers") : nullptr;
  return offers ? offers->Children() : std::span<GameObject* const>();
}

void LocalAdService::ShowRewards() const {
  for (GameObject* offer : Offers()) {
    const Json& amount = rewards_[offer->Name()];
    offer->Require("Reward").SetActive(bool(amount));
    // An offer missing from a known list was taken. While the list itself is null, neither mark is
    // shown.
    offer->Require("Taken").SetActive(rewards_ && !amount);
    if (amount)
      offer->Require<Text>("Reward/Amount")
          .SetText(services_.Get<config::Localizer>().GetTranslation("DIALOG/OFFER_REWARD", {amount.AsDecimal()}));
  }
}

}  // namespace velkor::social
