/*
 * Runs the whole client with its terms dialog on and checks when it comes, what counts as
 * accepting and that no fault in the documents keeps a player out. The accepted version is stored
 * in the preferences, which outlive a start, so most tests change something, start again and look
 * at `Accepted`. `SetVersion` decides which version is asked for and which action shows it.
 * Closing the dialog stores the version; a restart that takes the dialog away, or a dialog that
 * can't be shown, stores nothing.
 */
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "tests/onboarding/onboarding_fixture.h"
#include "tests/support/recorded_events.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::onboarding {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

struct TermsTest : OnboardingTest {
  TermsTest() { asksForTerms = true; }
  // The base class stops the program too, but only after `events` is gone, to which the running
  // client may still be bound.
  ~TermsTest() override { StopProgram(); }

  // The version is put in quotes by the format, while the action goes in as it is and has to be
  // JSON already.
  void SetVersion(std::string_view version, std::string_view action = R"({"System": "Dialog",
                      "SystemType": "LunetDialog", "ActionId": "TermsDialog", "BindingModules": ["gdpr"]})") {
    Edit("GdprVersion",
         fmt::format(R"({{"TermsAndConditionsVersion": "{}", "OnTermsAndConditionVersionMismatch": {}}})", version,
                     action));
  }
  // Tells the test server directly, not through the client, who will sign in next, and only then
  // starts the login. The task is returned while it is still running, because the terms may have
  // to be answered before it can end.
  TaskHandle SignInAs(std::string_view user) {
    const Json next = Json::Object({{"User", user}});
    server.Answer({.method = "POST", .path = "social-network/next", .query = {}, .headers = {}, .body = next.ToText()});
    return Get<network::ISignInFlow>().Login("test");
  }
  std::string Accepted() { return Prefs().GetString(PlayerPrefsKey::gdpr_tos_version); }

  analytics::RecordedEvents events;
};

TEST_F(TermsTest, EachVersionIsAcceptedOnce) {
  // Has to be set before the start, which makes the bindings.
  bindMore = [this](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  StartProgram();
  ASSERT_TRUE(TapInDialog("TermsLink"));
  ASSERT_TRUE(Tap("PrivacyLink"));
  PressBackKey();
  EXPECT_THAT(openedAddresses, ElementsAre(EndsWith("pages/terms?language=en"), EndsWith("pages/privacy?language=en")));
  // Neither reading the pages nor the back key accepts anything, and the dialog is still there for
  // its Ok.
  EXPECT_EQ(Accepted(), "");
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(ReachesLobby());
  // Keeps only the events of the terms; the check below then fixes their number and order.
  std::erase_if(events.lines, [](const std::string& line) { return line.find("0-ts") == std::string::npos; });
  EXPECT_THAT(events.lines, ElementsAre(R"(m/10-tso {"tv":"1"})", R"(m/20-tsd {"tv":"1"})", R"(m/20-tsd {"tv":"1"})",
                                        R"(m/30-tsa {"tv":"1"})"));

  // The same version again: the lobby has to come without a question.
  StartProgram();
  ASSERT_TRUE(ReachesLobby());

  SetVersion("2");
  StartProgram();
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(ReachesLobby());
  EXPECT_EQ(Accepted(), "2");
}

TEST_F(TermsTest, EachAccountAcceptsThemOnceAndAGuestOnlyOnANewDevice) {
  edition = "social";
  StartProgram();
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(ArriveHome());
  dismissesMessages = true;
  auto& signIn = Get<network::ISignInFlow>();
  const struct {
    const char* user;
    bool isAsked;
  } kSignIns[] = {{"anna", false}, {"ben", true}, {"anna", false}, {"ben", false}};
  for (const auto& [user, isAsked] : kSignIns) {
    SCOPED_TRACE(user);
    const TaskHandle login = SignInAs(user);
    // Answered while the login is still running; waiting for its end first would wait for the
    // dialog.
    if (isAsked) ASSERT_TRUE(TapInDialog("TermsDialog/Ok", 30));
    ASSERT_TRUE(RunUntil([&login] { return !login.IsRunning(); }));
    ASSERT_TRUE(signIn.IsLoggedIn());
    signIn.Logout();
    RunFor(3);
    // Arriving home also shows that the guest who is back after the logout isn't asked again.
    ASSERT_TRUE(ArriveHome());
  }
}

TEST_F(TermsTest, ADialogThatARestartHoldsBackDoesNotKeepThemWaiting) {
  StartProgram();
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(ReachesLobby());
  // Forgets the acceptance, so that the restart below has to ask again.
  Get<PlayerPrefs>().DeleteKey(PlayerPrefsKey::gdpr_tos_version);
  // The restart's own work opens another dialog and returns an empty handle, so there is nothing
  // to wait for. The terms must come first all the same, and the other dialog after them.
  Get<EventManager>().restartAppWithLoadAndStartup.Dispatch([this] {
    ui::ShowLoadFailure(Get<ui::ILegacyDialogFactory>());
    return TaskHandle();
  });
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(Hides("TermsDialog"));
  ASSERT_TRUE(Shows("GenericDialog"));
  EXPECT_FALSE(Get<ui::IMainController>().IsTransitioning()) << "it opens over the loading screen";
}

TEST_F(TermsTest, AnOperatorsOwnDialogIsAcceptedHoweverItCloses) {
  // Lets Ok play an event sequence instead of the preset that closes the dialog. The sequence
  // "Leave", added below in front of "Intro", closes it by another method, and that has to count
  // as accepting too.
  documents.EditText("TermsDialog", R"("Actions":[{"Preset":"CloseCurrentDialog"}])",
                     R"("EventSequenceIdToPlay":"Leave")");
  std::string dialog = documents.edited["TermsDialog"].ToText();
  dialog.insert(dialog.find(R"({"Id":"Intro")"),
                R"({"Id":"Leave","Root":"leave","Items":[{"Id":"leave","Method":"CloseCurrentElement"}]},)");
  Edit("TermsDialog", dialog);
  StartProgram();
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok"));
  ASSERT_TRUE(ReachesLobby());
  EXPECT_EQ(Accepted(), "1");

  SetVersion("2", R"({"System": "Dialog", "SystemType": "LegacyDialog", "ActionParams":
      {"Bundle": "dunmarrow/_dialogs/_main/share", "Asset": "TicketEducationDialog"}})");
  StartProgram();
  ASSERT_TRUE(Shows("TicketEducationDialog"));
  // Gives the lobby time to appear wrongly behind the dialog. Only the back key lets the player
  // in, and it counts as accepting here.
  RunFor(2);
  EXPECT_FALSE(FindActive("LanternMoor"));
  PressBackKey();
  ASSERT_TRUE(ReachesLobby());
  EXPECT_EQ(Accepted(), "2");
}

TEST_F(TermsTest, ARestartAcceptsNothing) {
  StartProgram();
  ASSERT_TRUE(Shows("TermsDialog/Ok"));
  // The failure takes the dialog away without the player's doing, so after the restart the
  // question has to come again.
  Get<EventManager>().fatalFailureSignal.Dispatch();
  ASSERT_TRUE(Hides("TermsDialog"));
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok"));
  ASSERT_TRUE(Shows("TermsDialog/Ok"));
  EXPECT_EQ(Accepted(), "");
}

TEST_F(TermsTest, WhatCannotBeShownKeepsNobodyOutAndIsNotAccepted) {
  dismissesMessages = true;
  for (const char* id : {"GdprVersion", "TermsDialog"}) {
    Remove(id);
    StartProgram();
    EXPECT_TRUE(ReachesLobby()) << id;
    EXPECT_EQ(Accepted(), "") << id;
    documents.edited.clear();
  }
  // An empty action, an unknown preset, an unknown system and an unknown type: each is valid JSON
  // that leads to no dialog.
  for (const char* action : {"{}", R"({"Preset": "Termsdialog"})", R"({"System": "Dialogue", "SystemType": "Terms"})",
                             R"({"System": "Dialog", "SystemType": "LunetDialg", "ActionId": "TermsDialog"})"}) {
    SetVersion("1", action);
    StartProgram();
    EXPECT_TRUE(ReachesLobby()) << action;
    EXPECT_EQ(Accepted(), "") << action;
  }
  documents.edited.clear();
  // With the proper documents back, the terms are asked for, which shows that none of the failed
  // starts counted as accepted.
  StartProgram();
  EXPECT_TRUE(Shows("TermsDialog/Ok"));
}

TEST_F(TermsTest, AnAnalyticsServiceThatNeverAnswersDelaysItByAFewSeconds) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    // The server still handles the request; only its reply is held back, so the client is left
    // waiting.
    if (request.path.find("analytics") != std::string::npos) reply.delivery = server::Delivery::Nothing;
    return reply;
  };
  StartProgram();
  // The limits are the point here: the dialog has six seconds to be ready, and the acceptance
  // three to be stored.
  ASSERT_TRUE(TapInDialog("TermsDialog/Ok", 6));
  EXPECT_TRUE(RunUntil([this] { return Accepted() == "1"; }, 3));
}

}  // namespace
}  // namespace velkor::onboarding
