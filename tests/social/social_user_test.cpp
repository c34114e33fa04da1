/*
 * Checks three small pieces of the social code without a running program: reading the network's
 * permission reply, ordering people by name, and remembering whether an account was asked for its
 * friends. The last one needs preferences and events, which the test builds by hand on its own
 * task loop.
 */
#include "social/auth/social_user.h"

#include "base/log/log_capture.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "social/auth/social_permission_manager.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace velkor::social {
namespace {

TEST(PermissionsComponentTest, OnlyWhatIsGrantedCounts) {
  const LogCapture log;
  const PermissionsComponent permissions(
      R"({"data":[{"permission":"email","status":"granted"},{"permission":"friends","status":"declined"}]})");
  EXPECT_TRUE(permissions.HasGrantedPermission("email"));
  EXPECT_FALSE(permissions.HasGrantedPermission("friends"));
  EXPECT_FALSE(permissions.HasGrantedPermission("photos"));
  // An empty text, a web page, a list of the wrong type and a missing list must each count as
  // nothing granted, without an exception.
  for (const char* broken : {"", "<html>", R"({"data":"no"})", "{}"}) {
    EXPECT_FALSE(PermissionsComponent(broken).HasGrantedPermission("email")) << broken;
  }
}

TEST(SocialUserTest, PeopleSortByNameInAnyCase) {
  std::vector<SocialUser> people(3);
  people[0].name = "bob";
  people[1].name = "Alice";
  people[2].name = "carol";
  std::ranges::sort(people, std::less());
  EXPECT_EQ(people[0].name + people[1].name + people[2].name, "Alicebobcarol");
}

TEST(SocialPermissionManagerTest, EachAccountIsAskedOnItsOwnUntilItIsReset) {
  FrameClock clock;
  TaskLoop loop(clock);
  CoroutineRunner runner(loop, {});
  EventManager events(runner);
  PlayerPrefs prefs(loop);
  SocialPermissionManager permissions(prefs, events);
  prefs.SetString(PlayerPrefsKey::user_qvaid, "1");
  permissions.SetFriendsPermissionRequestedFlag();
  EXPECT_TRUE(permissions.IsFriendsPermissionRequestedFlagSet());
  // The flag is tied to the account id in the preferences: set for "1", it must not show for "2".
  prefs.SetString(PlayerPrefsKey::user_qvaid, "2");
  EXPECT_FALSE(permissions.IsFriendsPermissionRequestedFlagSet());
  // Back to "1" before the reset, because "2" had no flag and would pass the last check anyway.
  prefs.SetString(PlayerPrefsKey::user_qvaid, "1");
  events.resetPlayerStateSignal.Dispatch();
  EXPECT_FALSE(permissions.IsFriendsPermissionRequestedFlagSet());
}

}  // namespace
}  // namespace velkor::social
