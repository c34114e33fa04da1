/*
 * Follows help and support from the menu to the native desk, and on a desktop to web pages and a
 * mail. The phone cases compare the recorded calls in order, so they also show that nothing else
 * was asked of the desk. The desktop cases use the plain program fixture without a phone and read
 * the addresses that were opened. Most cases need the home screen first, since the desk is
 * installed on the way there.
 */
#include "config/localizer.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "platform/support/helpshift_callback.h"
#include "platform/support/helpshift_manager.h"
#include "platform/support/i_support_user.h"
#include "player/player_progress_manager.h"
#include "tests/platform/simulated_phone.h"
#include "tests/support/test_context.h"

namespace velkor::platform {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// The test dispatches these signals itself, so a sign-in can be played without any account.
struct SupportUser final : ISupportUser {
  Json GetMetadata() const override { return Json::Object({{"Name", "Wren"}}); }
  ReadOnlySignal<>& LoginSuccessSignal() override { return login; }
  ReadOnlySignal<>& LogoutSuccessSignal() override { return logout; }
  Signal<> login, logout;
};

using SupportTest = PhoneTest;

TEST_F(SupportTest, TheDeskStartsOnceAndFollowsTheSignIn) {
  SupportUser user;
  bindMore = [&user](TestModule& module) { module.Rebind<ISupportUser>().To(user).CrossContext(); };
  Launch();
  user.login.Dispatch();
  user.logout.Dispatch();
  Get<EventManager>().initialLoadCompleteSignal.Dispatch();
  // The launch gives the first two calls, and the sign-in gives the third. Signing out gives a
  // logout and a new anonymous login. The repeated load signal logs in once more but does not
  // install again.
  EXPECT_THAT(phone.calls, ElementsAre("install", "login AnonymousUser", "login SocialUser", "logout",
                                       "login AnonymousUser", "login AnonymousUser"));
  // The program refers to the local user, which is gone before the fixture's destructor would stop
  // it.
  StopProgram();
}

TEST_F(SupportTest, TheDeskGetsAnEarlyTokenAndOnlyItsOwnPushes) {
  StartProgram();
  // The token is stored before the desk exists, so it has to be handed over after the install.
  Get<PlayerPrefs>().SetString(PlayerPrefsKey::OL_AndroidToken, "abc");
  ASSERT_TRUE(ArriveHome());
  // This push does not name the desk as its origin, so it must not show up among the calls.
  phone.Push(R"({"alert": "Hello"})");
  phone.Push(R"({"origin": "helpshift"})");
  EXPECT_THAT(phone.calls, ElementsAre("install", "token abc", "login AnonymousUser", "support push"));
}

TEST_F(SupportTest, TheFaqsGetThePlayersDataAndTheLogDoesNot) {
  Launch();
  Get<config::Localizer>().SetCurrentLanguageCode("zh-Hant");
  // Lines from the launch are dropped, so the count below covers only the opening of the
  // questions.
  log.Take();
  Get<HelpshiftManager>().ShowFAQs({"purchase_support"});
  const std::string& session = Get<player::PlayerProgressManager>().SessionId();
  const Json metadata = phone.faqConfig["hs-custom-metadata"];
  EXPECT_EQ(phone.calls.back(), "faqs zh_hk");
  EXPECT_EQ(metadata["sessionId"].AsText(), session);
  // Nobody has signed in, so the "anonymous" tag stands before the one that the caller passed.
  EXPECT_EQ(metadata["hs-tags"], Json::Array({"anonymous", "purchase_support"}));
  EXPECT_EQ(CountLogged(session), 0);
}

TEST_F(SupportTest, TheReviewPromptDependsOnPlatformAndVersion) {
  Launch();
  // Versions must be compared part by part as numbers: as text, "9.14" would come after "10.3".
  // 10.2 lies just below the first iOS version that gets the store's own prompt.
  const std::tuple<Platform, const char*, std::string_view> cases[] = {{Platform::Android, "9", "rate alert"},
                                                                       {Platform::Ios, "9.14", ""},
                                                                       {Platform::Ios, "10.2", ""},
                                                                       {Platform::Ios, "10.3", "store review"},
                                                                       {Platform::Linux, "11", ""}};
  for (const auto& [platform, version, expected] : cases) {
    // One entry is left in the list, so back() is valid even when the reminder asks nothing of the
    // phone.
    phone.calls = {""};
    phone.info.platform = platform;
    phone.osVersion = version;
    Get<HelpshiftManager>().ShowReviewReminder();
    EXPECT_EQ(phone.calls.back(), expected) << version;
  }
}

TEST_F(SupportTest, TheMenuShowsUnreadMessages) {
  Launch();
  auto& callback = Get<HelpshiftCallback>();
  callback.DidReceiveUnreadMessagesCount("3");
  // Text that is not a number leaves the count at 3.
  callback.DidReceiveUnreadMessagesCount("many");
  ASSERT_TRUE(Tap("MenuButton"));
  RunFor(1);
  EXPECT_EQ(TextOf("Support/AlertBadge/Text"), "3");
  callback.DidReceiveUnreadMessagesCount("0");
  EXPECT_FALSE(FindActive("Support/AlertBadge"));
}

using DesktopSupportTest = ProgramTest;

TEST_F(DesktopSupportTest, HelpLeadsToItsPagesAndToAMailWithTheSupportCode) {
  dismissesMessages = false;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The order matters, as each tap needs the screen that earlier ones have opened. Nine taps give
  // five addresses, because the first three and "faqBtn" only lead further into the program.
  for (const char* button : {"MenuButton", "MainMenu/Settings", "Help/Button", "fanPageBtn", "privacyBtn", "policyBtn",
                             "termsBtn", "faqBtn", "SupportDeskDialog/Contact"}) {
    ASSERT_TRUE(Tap(button));
    RunFor(1);
  }
  const std::string code = Get<player::PlayerProgressManager>().AccountSupportCode();
  EXPECT_THAT(openedAddresses, ElementsAre(EndsWith("/fans?language=en"), EndsWith("/privacy?language=en"),
                                           EndsWith("/policy?language=en"), EndsWith("/terms?language=en"),
                                           "mailto:support@dunmarrow.example?subject=Support%20code%3A%20" + code));
}

TEST_F(DesktopSupportTest, WithoutABrowserThePageIsNamed) {
  dismissesMessages = hasBrowser = false;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  for (const char* button : {"MenuButton", "MainMenu/Help", "privacyBtn"}) {
    ASSERT_TRUE(Tap(button)) << button;
    RunFor(2);
  }
  // Without a browser the player still has to learn the address, so it is looked for in the
  // message.
  const GameObject* message = FindActive("GenericDialog/NP-messageText");
  ASSERT_TRUE(message);
  EXPECT_THAT(message->Require<Text>().GetText(), EndsWith("/pages/privacy"));
}

}  // namespace
}  // namespace velkor::platform
