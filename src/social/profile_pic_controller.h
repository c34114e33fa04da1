#pragma once

#include "engine/scene/component.h"
#include "social/forward.h"

#include <string>
#include <string_view>

namespace velkor::social {

/// A player's or a friend's picture and level. It uses the children "ImagePlane", "DefaultImage", "LevelPlacard" and
/// "LevelPlacard/LevelText", each of which may be missing. "Widgets/ProfilePicture" has them all.
class ProfilePicController final : public With<Component, ISocialSdkController*, config::WWWImageGet> {
 public:
  void OnCreated() override;
  void OnEnabled() override;

  void SetPlayerProfileInfo(const SocialUser& user, int level);
  /// Shows the default image until that user's picture has been downloaded, and if it can't be.
  void SetFacebookFriendInfo(const std::string& userId);
  /// Hidden below 1.
  void SetLevel(int level);
  /// Also cancels a download.
  void ShowDefaultUserImage();
  bool HasProfileImage() const { return hasProfileImage_; }

 private:
  Task<> CoDownload();
  void ShowImage(bool isDownloaded);

  std::string url_;
  int level_ = -1;
  bool hasProfileImage_ = false;
};

/// Shows the signed-in player in its child "ProfilePicture", and the default image while nobody is.
class FacebookPicController final : public With<Component, ISocialAuthFlowController, player::PlayerProgressManager> {
 public:
  void OnUpdate() override;

 private:
  std::string shownUserId_;
};

/// An action that loads the picture of the user "Id", or else the player's, into the widgets "Targets".
void AddProfilePictureAction(sequencer::EventSequencerActionMap& actions, std::string_view name);

}  // namespace velkor::social
