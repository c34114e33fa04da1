// Whatever one reply or one file of the profile contained, the player keeps the account and reaches the lobby.

#include "base/files.h"
#include "config/localizer.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"
#include "network/account/stored_credentials.h"
#include "tests/support/program_fixture.h"

namespace velkor::startup {
namespace {

using server::Misbehaviour;
using server::Trouble;
using testing::IsEmpty;

// The status stays 200, so the client can notice the fault only from the body. The text goes
// through Json::Parse, so it can stand only for well-formed JSON with the wrong content; broken
// JSON needs Trouble::BrokenJson instead.
Misbehaviour AnswerWith(std::string path, std::string_view json, int times = 1) {
  return {
      .path = std::move(path), .trouble = Trouble::Status, .times = times, .status = 200, .body = Json::Parse(json)};
}

struct RecoveryTest : ProgramTest {
  std::string Account() { return Get<network::StoredCredentials>().GetQvaId(); }
  // The path follows the hash that the server's manifest carries in its meta entry: a hash of
  // "ab12" gives "assets/ab12". It is read anew with each call.
  std::string AssetManifestPath() {
    return fmt::format("assets/{}", server.GetWorld().ReadAssetManifest()["meta"]["_hash"].AsText());
  }

  /// In this run, at the latest after a dialog, and in the next without any.
  void ExpectToReachTheLobby() {
    // The first dialog ends the trouble, so a fault may last until the player has been told, but
    // no longer.
    onMessage = [this](const std::string&) { server.GetWorld().misbehaviours.Clear(); };
    StartProgram();
    EXPECT_TRUE(ArriveHome());
    // Clears the trouble even if no dialog has done so. Whatever goes wrong in the second run must
    // then come from what the first one left in the profile.
    server.GetWorld().misbehaviours.Clear();
    StartProgram();
    // Dialogs of the first run are allowed and forgotten here; a single one in the second run
    // fails the test.
    messages.clear();
    EXPECT_TRUE(ArriveHome());
    EXPECT_THAT(messages, IsEmpty());
  }

  /// Signs in at the dialog about a lost account, and arrives in the lobby.
  int CountRestartsAfterSigningIn() {
    // Callers turn dismissesMessages off before they start the program, so that this dialog stays
    // open until it is tapped.
    EXPECT_TRUE(RunUntil([this] { return FindActive("AccountResetDialog"); }));
    RunFor(1);
    int restarts = 0;
    // Counting begins only now, so restarts that led to the dialog don't count. The listener has
    // to return a task, and an empty handle gives the restart nothing to wait for.
    const Subscription counting =
        Get<EventManager>().restartAppWithStartup.AddListener([&] { return ++restarts, TaskHandle(); });
    EXPECT_TRUE(Tap("AccountResetDialog/SignIn"));
    RunFor(1);
    dismissesMessages = true;
    EXPECT_TRUE(ArriveHome());
    // Another second after the arrival, so that a late second restart would still be counted.
    RunFor(1);
    return restarts;
  }
};

TEST_F(RecoveryTest, AFirstStartWithoutTheAssetManifestEndsInOneDialogThatStartsAgain) {
  // The cases are valid JSON without content, a page of HTML, and a 404. Their path is filled in
  // inside the loop.
  for (Misbehaviour trouble : {AnswerWith("", "{}"), Misbehaviour{.trouble = Trouble::Html},
                               Misbehaviour{.trouble = Trouble::Status, .times = 0, .status = 404}}) {
    SCOPED_TRACE(EnumName(trouble.trouble));
    // The program has to be stopped before its profile is deleted. Without the deletion, the
    // second and third case would not be first starts.
    StopProgram();
    std::filesystem::remove_all(profileFolder);
    trouble.path = AssetManifestPath();
    server.Misbehave(trouble);
    // For 30 seconds nobody answers a dialog, which gives a program that piles them up the time to
    // do so.
    dismissesMessages = false;
    StartProgram();
    RunFor(30);
    dismissesMessages = true;
    // Counting starts after the wait, so the single message expected below is one that comes once
    // dialogs are dismissed again. The server behaves from that message on.
    messages.clear();
    onMessage = [this](const std::string&) { server.Behave(); };
    EXPECT_TRUE(ArriveHome());
    RunFor(3);
    EXPECT_EQ(messages.size(), 1);
    EXPECT_TRUE(FindActive("StoreButton"));
  }
}

TEST_F(RecoveryTest, AfterAMaintenanceOneRestartIsEnough) {
  const Misbehaviour maintenance{.trouble = Trouble::Status, .times = 0, .status = 418};
  edition = "social";  // the partner would be out of reach, too
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The first round restarts the running program by its event, the second boots a new one. Both
  // begin in the lobby, since each round ends with the player at home.
  for (const bool isBooting : {false, true}) {
    SCOPED_TRACE(isBooting);
    server.Misbehave(maintenance);
    if (isBooting) {
      StartProgram();
    } else {
      Get<EventManager>().restartAppWithStartup.Dispatch();
    }
    RunFor(20);  // the player has another look, more than once
    // The dialog now stays open while the server recovers, so the client has to get home from a
    // dialog that tells of an outage already over.
    dismissesMessages = false;
    RunFor(10);
    server.GetWorld().misbehaviours.Clear();
    // Each also holds for an empty list, so this checks only that no other dialog came, not how
    // many there were.
    EXPECT_THAT(messages, testing::Each("DIALOG/SERVER_MAINTENANCE_TITLE"));
    messages.clear();
    dismissesMessages = true;
    ASSERT_TRUE(ArriveHome());
    RunFor(5);
    // Exactly one more message: dismissing it once must lead home, and a second one would mean
    // that the restart had failed again.
    EXPECT_THAT(messages, testing::ElementsAre("DIALOG/SERVER_MAINTENANCE_TITLE"));
  }
}

TEST_F(RecoveryTest, AFailureWithoutConsequencesForTheNextStartLeavesNoDialogBehind) {
  server.Misbehave({.path = "initial", .trouble = Trouble::BrokenJson});
  dismissesMessages = false;
  StartProgram();
  RunFor(10);
  dismissesMessages = true;
  EXPECT_TRUE(ArriveHome());
  RunFor(3);
  // ElementsAre asks for this one dialog and no other, so a second one that had waited behind it
  // during the ten seconds would fail the test.
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/GENERIC_ERROR_TITLE"));
}

TEST_F(RecoveryTest, AnAssetManifestThatNamesWrongFilesIsFetchedAgain) {
  // Only the file of dunmarrow/common is changed and the rest stays as it was. The manifest
  // therefore looks valid, and a client that kept it would ask for missing.zip at the next start,
  // too.
  Json manifest = server.GetWorld().ReadAssetManifest(), bundles = manifest["bundles"];
  bundles.Set("dunmarrow/common", Json(bundles["dunmarrow/common"]).Set("file", "missing.zip"));
  server.Misbehave(AnswerWith(AssetManifestPath(), manifest.Set("bundles", bundles).ToText()));
  ExpectToReachTheLobby();
}

TEST_F(RecoveryTest, AnErrorInPlaceOfTheTextsIsNotTakenForThem) {
  server.Misbehave(AnswerWith("yendraconfig/Localization_en_default", R"({"Error": "busy"})"));
  ExpectToReachTheLobby();
  // Looks up a real key in the second run, because reaching the lobby alone would not prove that
  // the texts are there.
  EXPECT_TRUE(Get<config::Localizer>().HasTranslation("META/DATE_SHORT"));
}

TEST_F(RecoveryTest, AMapOfDocumentsThatLeadsNowhereIsFetchedAgain) {
  // The map is well-formed, but its only entry leads to a document "x". If the client kept the
  // map, the second run would fail like the first.
  server.Misbehave(
      AnswerWith("yendraconfig/ConfigsMap", R"({"Configs": [{"ConfigKey": "PreloadItems", "ConfigId": "x"}]})"));
  ExpectToReachTheLobby();
}

TEST_F(RecoveryTest, AStartThatWasKilledWhileItFailedLeavesNoBadCache) {
  server.Misbehave(
      AnswerWith("yendraconfig/ConfigsMap", R"({"Configs": [{"ConfigKey": "PreloadItems", "ConfigId": "x"}]})"));
  // Nobody answers the dialog, so the client gets no chance to tidy up in response to it.
  dismissesMessages = false;
  StartProgram();
  RunFor(20);
  // Makes sure that the first start did fail; otherwise the second would prove nothing about the
  // cache.
  ASSERT_FALSE(IsHome());
  // Replaces the program in the middle of its failure. Dialogs are still not dismissed, so this
  // start has to get home without help.
  StartProgram();
  EXPECT_TRUE(RunUntil([this] { return IsHome(); }));
}

struct WrongReplyTest : RecoveryTest, testing::WithParamInterface<uint32_t> {};

TEST_P(WrongReplyTest, OneWrongValueInAnyReplyOfTheStartDoesNoLastingHarm) {
  const std::string paths[] = {"users/device",
                               "session",
                               "yendra/manifest",
                               "initial",
                               "yendraconfig/ConfigsMap",
                               "yendraconfig/PreloadItems",
                               "yendraconfig/batch",
                               AssetManifestPath()};
  // The seed chooses the path and is also handed to the trouble. With eight paths, seeds 0 to 7
  // cover each of them once, and seed 10 gives 10 % 8 = 2, "yendra/manifest".
  const uint32_t seed = GetParam();
  server.Misbehave({.path = paths[seed % std::size(paths)], .trouble = Trouble::WrongJson, .seed = seed});
  ExpectToReachTheLobby();
}
/// VELKOR_SEEDS=1000 tries more.
INSTANTIATE_TEST_SUITE_P(Seeds, WrongReplyTest,
                         testing::Range<uint32_t>(0, std::getenv("VELKOR_SEEDS")
                                                         ? std::stoi(std::getenv("VELKOR_SEEDS"))
                                                         : 8));

TEST_F(RecoveryTest, EitherCopyOfTheCredentialsMayBeDamagedOrMissing) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  const std::string account = Account();
  for (const char* name : {"credentials.json", "credentials.json.backup"}) {
    StopProgram();
    // Turns the key "user_qvaid" into "xser_qvaid". The file keeps its form, but the account can't
    // be found under its name.
    std::string oneCharacterOff = ReadFile(profile / name).value();
    oneCharacterOff[oneCharacterOff.find("user_qvaid")] = 'x';
    for (const std::string& damage : {oneCharacterOff, std::string("{}"), std::string("{\"user"), std::string()}) {
      StopProgram();
      // An empty damage means that the file is deleted, not that it is emptied. The cast to void
      // is there because both branches of the conditional need the same type and remove returns a
      // bool.
      damage.empty() ? void(std::filesystem::remove(profile / name)) : WriteFile(profile / name, damage);
      StartProgram();
      EXPECT_EQ(Account(), account) << name << ": " << damage;
    }
  }
}

TEST_F(RecoveryTest, CredentialsThatTheServerRejectsAreSetAside) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The file is read before the rejection, so that its exact text can be compared with the copy
  // that is set aside.
  const std::string account = Account(), credentials = ReadFile(profile / "credentials.json").value();
  server.Misbehave({.path = "initial",
                    .trouble = Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"ShouldCreateNewAccount", true}})});
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The order matters: the player first learns that the account is lost, and then that there is a
  // new one.
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/ACCOUNT_LOST_TITLE", "DIALOG/ACCOUNT_RESET_TITLE"));
  EXPECT_NE(Account(), account);
  EXPECT_EQ(ReadFile(profile / "credentials.json.damaged"), credentials);
}

TEST_F(RecoveryTest, WhoeverHasLostAnAccountCanSignInAtOnce) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  Get<network::StoredCredentials>().StoreAnonymousCredentials("4711", "of another server");
  dismissesMessages = false;
  StartProgram();
  // The helper counts only dispatches of restartAppWithStartup, so 0 does not mean that nothing
  // was loaded again.
  EXPECT_EQ(CountRestartsAfterSigningIn(), 0) << "signing in restarts by itself";
  EXPECT_THAT(messages, IsEmpty());
  EXPECT_TRUE(Get<network::StoredCredentials>().HasSocialAuthCredentials());
}

TEST_F(RecoveryTest, SigningInAgainEndsWhatTheLostAccountWasWaitingFor) {
  edition = "regional";
  dismissesMessages = false;
  server.Misbehave({.path = "inbox",
                    .trouble = Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"ShouldCreateNewAccount", true}})});
  StartProgram();
  // Here the rejection comes from the inbox request rather than from stored credentials, and
  // signing in has to dispatch the restart exactly once.
  EXPECT_EQ(CountRestartsAfterSigningIn(), 1);
}

TEST_F(RecoveryTest, SigningInAgainRestartsOnceWheneverAnotherCallSucceeds) {
  // With animations, the dialog and the sign-in are spread over frames, which gives the loop below
  // different moments to hit.
  skipsAnimations = false;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  int restarts = 0;
  const Subscription counting = Get<EventManager>().initialLoadCompleteSignal.AddListener([&] { ++restarts; });
  Get<network::ISignInFlow>().Login("test");
  ASSERT_TRUE(RunUntil([&] { return restarts > 0; }));
  auto& credentials = Get<network::StoredCredentials>();
  // Each round lets another call succeed a frame later after the tap: at once in round 0, after 39
  // frames in the last.
  for (int frame = 0; frame < 40; ++frame) {
    SCOPED_TRACE(frame);
    ASSERT_TRUE(ArriveHome());
    // Reset only after the arrival, so that the load of the round before isn't counted.
    restarts = 0;
    dismissesMessages = false;
    credentials.SetRejected(true);
    Get<EventManager>().accountResetSignal.Dispatch();
    RunFor(1);
    ASSERT_TRUE(Tap("AccountResetDialog/SignIn"));
    for (int i = 0; i < frame; ++i) RunFrame();
    credentials.SetRejected(false);  // as after each success
    dismissesMessages = true;
    EXPECT_TRUE(RunUntil([&] { return restarts > 0; }, 10));
    // The wait above ends with the first load; this second would reveal another one.
    RunFor(1);
    EXPECT_EQ(restarts, 1);
  }
}

TEST_F(RecoveryTest, ASecondProgramCannotUseTheSameProfile) {
  StartProgram();
  EXPECT_THROW(Program(*engine, workers, {.profile = profileFolder}), std::runtime_error);
}

TEST_F(RecoveryTest, ABootThatBeginsAnewCountsOneSession) {
  server.Misbehave({.path = "initial", .trouble = Trouble::Status, .status = 418});
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Proves that the boot was interrupted. Without that, a session count of 1 would say nothing.
  EXPECT_THAT(messages, testing::Not(IsEmpty()));
  EXPECT_EQ(Get<PlayerPrefs>().GetInt(PlayerPrefsKey::SessionCount), 1);
}

TEST_F(RecoveryTest, RestartsOfOneFrameBecomeOneThatDoesAllTheyAskFor) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  auto& events = Get<EventManager>();
  int loads = 0, startUps = 0;
  const Subscription counting = events.playerProgressUpdatedSignal.AddListener([&] { ++startUps; });
  // No frame runs between the three dispatches. The load of the first must survive the later ones
  // that bring none, and the start-up must happen although the last asks for none.
  events.restartAppWithLoadAndStartup.Dispatch([&] { return ++loads, TaskHandle(); });
  events.restartAppWithStartup.Dispatch();
  events.restartAppNoStartup.Dispatch();
  ASSERT_TRUE(ArriveHome());
  EXPECT_EQ(loads, 1);
  EXPECT_EQ(startUps, 1);
}

TEST_F(RecoveryTest, ForcedSignInFollowsAnAccountReset) {
  edition = "social";
  configure = [](AppConfig& config) { config.socialAuthStrategy = SocialAuthStrategy::Forced; };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  Get<EventManager>().accountResetSignal.Dispatch();
  // Waits for the reset to show, since the player is still in the old lobby right after the
  // dispatch and ArriveHome could be content with that.
  ASSERT_TRUE(RunUntil([this] { return !messages.empty(); }));
  RunFor(2);
  ASSERT_TRUE(ArriveHome());
  EXPECT_TRUE(Get<network::StoredCredentials>().HasSocialAuthCredentials());
}

TEST_F(RecoveryTest, ForcedSignInWithAProviderThatHasNoneEnds) {
  configure = [](AppConfig& config) {
    config.socialAuthProvider = SocialAuthProvider::Tevash;
    config.socialAuthStrategy = SocialAuthStrategy::Forced;
  };
  StartProgram();
  EXPECT_TRUE(ArriveHome());
}

TEST_F(RecoveryTest, WhatListenersWriteAtQuitIsSaved) {
  StartProgram();
  const Subscription listener = program->GetDevice().Quitting().AddListener(
      [this] { Get<PlayerPrefs>().SetInt(PlayerPrefsKey::app_start_count, 4711); });
  program->GetDevice().Quit();
  // No frame runs after Quit, so the preferences must have been written before it returned, and
  // after the listener had set its value.
  EXPECT_THAT(ReadFile(profile / "preferences.json").value(), testing::HasSubstr("4711"));
}

}  // namespace
}  // namespace velkor::startup
