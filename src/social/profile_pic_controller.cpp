/*
 * Shows a user's picture and level on a widget, with a default image whenever there is no
 * downloaded one. Setting a user works out the picture's address, and a coroutine fetches it and
 * swaps the images. The address and the flag for a finished download are shared by these steps,
 * and decide whether a download is needed, put off or already done. Around this, one component
 * follows the signed-in player, and a sequencer action sets pictures on chosen widgets.
 */
#include "social/profile_pic_controller.h"

#include "config/www_image_get.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"
#include "player/player_progress_manager.h"
#include "sequencer/params/action_params.h"
#include "sequencer/playback/action_map.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/hud/vip_widgets.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::social {
namespace {

constexpr int kPictureSize = 200;

// Null both when nobody is logged in and when the flow has no user to give, so callers need just
// one check.
const SocialUser* SignedInUser(const ISocialAuthFlowController& flow) {
  return flow.IsLoggedIn() ? flow.GetCurrentUser() : nullptr;
}

struct LoadPictureParams : sequencer::TargetsParams {
  std::string id;  // empty for the player
};
void Describe(Fields& f, LoadPictureParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("Id", p.id);
}

void LoadPicture(ISocialAuthFlowController& flow, const LoadPictureParams& params) {
  const SocialUser* player = SignedInUser(flow);
  // An empty id stands for the player, so with nobody signed in there is nothing to load. Past
  // this line, player is non-null wherever the loop reads it.
  if (params.id.empty() && !player) return;
  for (const sequencer::TargetGameObject& target : params.targets) {
    target.Get().Require<ProfilePicController>().SetFacebookFriendInfo(params.id.empty() ? player->userId : params.id);
  }
}

}  // namespace

void ProfilePicController::OnCreated() {
  // Brings the children in line with the fields: the initial level of -1 hides the placard.
  ShowImage(false);
  SetLevel(level_);
}

void ProfilePicController::OnEnabled() {
  // Starts the download that SetFacebookFriendInfo put off while this was inactive, and tries
  // again after one that brought no image.
  if (!url_.empty() && !hasProfileImage_) StartTask(CoDownload());
}

void ProfilePicController::SetPlayerProfileInfo(const SocialUser& user, int level) {
  SetLevel(level);
  SetFacebookFriendInfo(user.userId);
}

void ProfilePicController::SetFacebookFriendInfo(const std::string& userId) {
  const auto* sdk = services_ ? services_.TryGet<ISocialSdkController>() : nullptr;
  std::string url = sdk && !userId.empty() ? sdk->GetProfileImageUrl(userId, kPictureSize, kPictureSize) : "";
  // The same picture is already on show, so it stays without a flicker. If its download hasn't
  // finished, it starts over below.
  if (hasProfileImage_ && url == url_) return;
  // Must come before url_ is set, because it clears url_. It also stops the download for the
  // previous user, which could otherwise put the wrong picture here later.
  ShowDefaultUserImage();
  url_ = std::move(url);
  if (!url_.empty() && IsActiveAndEnabled()) StartTask(CoDownload());
}

Task<> ProfilePicController::CoDownload() {
  const Shared<Texture> image = co_await services_.Get<config::WWWImageGet>().CoGetDataForImageURL(url_);
  auto* plane = ui::FindComponent<SpriteRenderer>(Object(), "ImagePlane");
  // On failure the default image stays and hasProfileImage_ remains false, which lets OnEnabled
  // try again.
  if (!image || !plane) co_return;
  plane->SetSprite(Shared(new Sprite(image)));
  ShowImage(true);
}

void ProfilePicController::ShowDefaultUserImage() {
  StopTasks();
  url_.clear();
  ShowImage(false);
}

void ProfilePicController::ShowImage(bool isDownloaded) {
  hasProfileImage_ = isDownloaded;
  if (GameObject* plane = Object().Find("ImagePlane")) plane->SetActive(isDownloaded);
  if (GameObject* image = Object().Find("DefaultImage")) image->SetActive(!isDownloaded);
}

void ProfilePicController::SetLevel(int level) {
  level_ = level;
  if (GameObject* placard = Object().Find("LevelPlacard")) placard->SetActive(level > 0);
  if (auto* text = ui::FindComponent<Text>(Object(), "LevelPlacard/LevelText")) text->SetText(std::to_string(level));
  if (auto* placard = ui::FindComponent<SpriteRenderer>(Object(), "LevelPlacard"))
    placard->SetColor(ui::VIPColors::GetColorForLevel(level));
}

void FacebookPicController::OnUpdate() {
  const SocialUser* user = SignedInUser(services_.Get<ISocialAuthFlowController>());
  const std::string_view userId = user ? std::string_view(user->userId) : "";
  // Runs each frame but acts only when the user changes. Both ids start out empty, so nothing
  // happens until somebody signs in.
  if (userId == shownUserId_) return;
  shownUserId_ = userId;
  auto* picture = ui::FindComponent<ProfilePicController>(Object(), "ProfilePicture");
  if (!picture) return;
  if (!user) return picture->ShowDefaultUserImage();
  // Activated first, since SetFacebookFriendInfo starts a download at once only on an active
  // widget.
  picture->Object().SetActive(true);
  picture->SetPlayerProfileInfo(*user, services_.Get<player::PlayerProgressManager>().CurrentLevel());
}

void AddProfilePictureAction(sequencer::EventSequencerActionMap& actions, std::string_view name) {
  actions.AddInstant(name, &LoadPicture);
}

}  // namespace velkor::social
