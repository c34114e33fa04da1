/*
 * Runs the whole client with its age gate on and checks who is asked, what an answer leads to and
 * what the client remembers of it between starts. The tests answer through the real picker and
 * buttons, and `StartProgram` stands for closing and opening the app, with the stored preferences
 * kept. A first answer that is too young brings a second question, another one a lockout, which
 * the tests outlast by moving the clock on by a day.
 */
#include "config/localizer.h"
#include "network/account/stored_credentials.h"
#include "tests/onboarding/onboarding_fixture.h"
#include "ui/dialogs/dialog.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

namespace velkor::onboarding {
namespace {

using namespace std::chrono_literals;

struct AgeGateTest : OnboardingTest {
  // Early enough, since the fixture's `bind` reads the flag only when it is called for a program.
  AgeGateTest() { asksForAge = true; }

  bool IsAsked() { return Shows("AgeGateDialog/Content/13"); }
  // The picker's items count from 12, so 13 is item 1, 17 is item 5 and 40 is item 28.
  void Answer(int age) {
    ASSERT_TRUE(IsAsked());
    RunFor(0.2);
    FindActive("AgeGateDialog/Picker")->Require<ui::ScrollViewSnapVertical>().SnapToItem(age - 12);
    ASSERT_TRUE(TapInDialog("AgeGateDialog/Ok"));
    ASSERT_TRUE(Hides("AgeGateDialog"));
  }
  // Recognises the notice by the key of its title, not by its text, so it works in any language.
  // No dialog, or one of another class, counts as not yet there.
  bool ShowsNotice(std::string_view title) {
    return RunUntil(
        [&] {
          const auto* dialog = dynamic_cast<ui::Dialog*>(Get<ui::IDialogQueueManager>().CurrentDialog());
          return dialog && dialog->GetTitleKey() == title;
        },
        15);
  }
  bool IsLockedOut() { return ShowsNotice("META/AGE_GATE_LOCKOUT_TITLE"); }
  // Uses up both questions: 17 leads to the retry notice, and 13 then to the lockout.
  void FailTwice() {
    Answer(17);
    ASSERT_TRUE(ShowsNotice("META/AGE_GATE_RETRY_TITLE"));
    ASSERT_TRUE(TapInDialog("Ok"));
    Answer(13);
    ASSERT_TRUE(IsLockedOut());
  }
};

TEST_F(AgeGateTest, OkWaitsForAnAgeAndThePassingAgeIsAskedForOnce) {
  StartProgram();
  ASSERT_TRUE(IsAsked());
  // The back key must not get the player past the question; the taps below need the dialog to be
  // still open.
  PressBackKey();
  EXPECT_FALSE(FindActive("AgeGateDialog/Ok"));
  // From the first item this goes 10, 20, 19, 9, which is the age of 21. The loop then taps four
  // times down to 17, and "Older" makes it 18, the age that has to stand level with the picker and
  // pass.
  for (const char* button : {"TenOlder", "TenOlder", "Younger", "TenYounger"}) ASSERT_TRUE(Tap(button));
  for (int age = 21; age > 17; --age) ASSERT_TRUE(Tap("Younger"));
  ASSERT_TRUE(Tap("Older"));
  RunFor(1);
  EXPECT_NEAR(FindActive("Content/18")->Position().y, FindActive("Picker")->Position().y, 1);
  ASSERT_TRUE(TapInDialog("AgeGateDialog/Ok"));
  ASSERT_TRUE(ReachesLobby());

  StartProgram();
  EXPECT_TRUE(ReachesLobby());
}

TEST_F(AgeGateTest, ALockoutSurvivesAKillAndAChangeOfLanguageAndEndsWithOneQuestion) {
  StartProgram();
  FailTwice();
  Get<config::Localizer>().SetCurrentLanguageCode("ja");

  StartProgram();
  Get<config::Localizer>().SetCurrentLanguageCode("de");
  bool hasQuit = false;
  Subscription quitting = program->GetDevice().Quitting().AddListener([&] { hasQuit = true; });
  ASSERT_TRUE(IsLockedOut());
  PressBackKey();
  ASSERT_TRUE(TapInDialog("Ok"));
  // Waits the full 15 seconds for a lobby that mustn't come, which also gives the quitting time to
  // happen.
  EXPECT_FALSE(ReachesLobby());
  EXPECT_TRUE(hasQuit);
  // Ends the listener before the next start, as it belongs to this program's device.
  quitting.End();

  clock.Advance(24h);
  StartProgram();
  // After a lockout there is no second question: one wrong answer locks again, for another day.
  Answer(17);
  ASSERT_TRUE(IsLockedOut());

  clock.Advance(24h);
  StartProgram();
  Answer(40);
  EXPECT_TRUE(ReachesLobby());
}

TEST_F(AgeGateTest, WhoeverSignsInAfterLosingAnAccountIsAsked) {
  StartProgram();
  ASSERT_TRUE(IsAsked());
  // Credentials that this server doesn't know make the next start offer the account reset.
  Get<network::StoredCredentials>().StoreAnonymousCredentials("4711", "of another server");
  StartProgram();
  ASSERT_TRUE(TapInDialog("AccountResetDialog/SignIn"));
  Answer(40);
  EXPECT_TRUE(ReachesLobby());
}

TEST_F(AgeGateTest, AnUnreadableDateMeansOneQuestion) {
  StartProgram();
  Prefs().SetInt(PlayerPrefsKey::age_gate_passed, 0);
  // Takes the place of a stored date. The first wrong answer then locks at once, as after a real
  // lockout.
  Prefs().SetString(PlayerPrefsKey::age_gate_check_date, "the fifth of March");
  Answer(15);
  EXPECT_TRUE(IsLockedOut());
}

TEST_F(AgeGateTest, ADialogThatClosesWithoutAnAgeComesAgain) {
  StartProgram();
  ASSERT_TRUE(IsAsked());
  Get<ui::IDialogQueueManager>().DismissAllDialogs();
  ASSERT_TRUE(Hides("AgeGateDialog"));
  EXPECT_TRUE(IsAsked());
  EXPECT_FALSE(Prefs().HasKey(PlayerPrefsKey::age_gate_passed));
}

TEST_F(AgeGateTest, NobodyPassesWithoutTheDocumentOrTheDialog) {
  dismissesMessages = true;
  for (const char* id : {"AgeGate", "AgeGateDialog"}) {
    documents.edited.clear();
    messages.clear();
    Remove(id);
    StartProgram();
    EXPECT_FALSE(ReachesLobby()) << id;
    EXPECT_FALSE(messages.empty()) << id;
    // The document is back, and the program that is already running has to find it by itself,
    // without a new start.
    documents.edited.clear();
    EXPECT_TRUE(IsAsked()) << id;
  }
}

TEST_F(AgeGateTest, AnUnreadableAssetManifestLeadsToANewLoad) {
  dismissesMessages = true;
  bool isSpoiled = false;
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    // Spoils only the first manifest: the exchange runs for no other path and returns true from
    // the second time on.
    if (request.path.ends_with("AssetManifest.json") && !std::exchange(isSpoiled, true)) reply.body = "<html>";
    return reply;
  };
  StartProgram();
  EXPECT_TRUE(RunUntil([this] { return FindActive("AgeGateDialog/Picker") != nullptr; }));
  EXPECT_TRUE(isSpoiled);
}

TEST_F(AgeGateTest, OtherPlatformsAndADisabledEntryAskNothing) {
  // The first document has an entry for another platform only, the second turns its entry off.
  for (const char* document : {R"({"Google": {"Enabled": true}})", R"({"Editor": {"Enabled": false}})"}) {
    Edit("AgeGate", document);
    StartProgram();
    EXPECT_TRUE(ReachesLobby()) << document;
  }
}

TEST_F(AgeGateTest, APlayerAboveLevelOneIsNotAsked) {
  StartAtLevel(2);
  EXPECT_TRUE(ReachesLobby());
  // Being spared the question isn't recorded as having passed it.
  EXPECT_FALSE(Prefs().HasKey(PlayerPrefsKey::age_gate_passed));
}

}  // namespace
}  // namespace velkor::onboarding
