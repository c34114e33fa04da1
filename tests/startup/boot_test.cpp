/*
 * Boots the whole program against a server that can be told to misbehave, and checks that the
 * player still gets home, with the right message or with none. A test sets the edition,
 * configuration, profile folder and trouble first, because StartProgram is what puts them to use.
 * Calling StartProgram again in one test stands for the next launch on the same device, which is
 * how remembered accounts and settings are checked.
 */
#include "base/files.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/stored_credentials.h"
#include "platform/quality_manager.h"
#include "player/player_progress_manager.h"
#include "tests/support/program_fixture.h"
#include "ui/effects/small_effects_controller.h"

namespace velkor::startup {
namespace {

using server::Misbehaviour;
using server::Trouble;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(ProgramTest, APlayerArrivesAtTheHomeScreenAndFindsTheAccountAgain) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_EQ(Get<player::PlayerProgressManager>().GetBalances().credits, 1'000'000);
  const std::string account = Get<network::StoredCredentials>().GetQvaId();
  const std::string installed = Get<PlayerPrefs>().GetString(PlayerPrefsKey::InstallDate);
  // Noon that day is 1709640000 seconds after 1970, and 1601 lies another 11644473600 earlier,
  // which makes 13354113600. Only the beginning is compared, so the finer digits stay open.
  EXPECT_THAT(installed, testing::StartsWith("13354113600")) << "that is noon on 5 March 2024";
  EXPECT_EQ(Get<PlayerPrefs>().GetInt(PlayerPrefsKey::SessionCount), 1);

  // The second launch must find the account and install date of the first, while the session count
  // goes from 1 to 2.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_EQ(Get<network::StoredCredentials>().GetQvaId(), account);
  EXPECT_EQ(Get<PlayerPrefs>().GetString(PlayerPrefsKey::InstallDate), installed);
  EXPECT_EQ(Get<PlayerPrefs>().GetInt(PlayerPrefsKey::SessionCount), 2);
  EXPECT_THAT(messages, IsEmpty());
}

// Makes the server answer a path with an error status. With a flag the body is, for example,
// {"ShouldCreateNewAccount": true}; without one it is an empty object.
Misbehaviour Refuse(std::string path, int status, std::string_view flag = "") {
  Json body = Json::Object();
  if (!flag.empty()) body.Set(flag, true);
  return {.path = std::move(path), .trouble = Trouble::Status, .status = status, .body = body};
}

struct TroubleAtStart {
  // Also becomes the name of the test case, so it must be unique and hold only letters and digits.
  const char* name;
  Misbehaviour misbehaviour;
  const char* message = nullptr;  // that the player must read, if any
  bool lasts = false;             // until then
};
// GoogleTest finds this overload by the argument's type and prints the name in failures.
void PrintTo(const TroubleAtStart& trouble, std::ostream* stream) { *stream << trouble.name; }

struct BootTroubleTest : ProgramTest, testing::WithParamInterface<TroubleAtStart> {};

TEST_P(BootTroubleTest, ThePlayerLearnsWhatIsWrongAndGetsHomeAllTheSame) {
  edition = "social";  // in which no provider fails first
  const auto& [name, misbehaviour, message, lasts] = GetParam();
  // The parameter is constant and shared, so the number of times is changed in a copy.
  Misbehaviour trouble = misbehaviour;
  // Zero sets no limit: the trouble goes on until the message below clears it.
  if (lasts) trouble.times = 0;
  server.Misbehave(trouble);
  // The server recovers as soon as the player is told. Without this, a lasting trouble such as
  // NothingWorks would never let the player arrive.
  onMessage = [this](const std::string&) { server.GetWorld().misbehaviours.Clear(); };
  StartProgram();
  EXPECT_TRUE(ArriveHome());
  // An expected message may come with others, but a case without one, such as Forbidden, must stay
  // entirely silent.
  if (message) {
    EXPECT_THAT(messages, Contains(message));
  } else {
    EXPECT_THAT(messages, IsEmpty());
  }
  // Being home isn't enough: a positive balance shows that the player's state was loaded too.
  EXPECT_GT(Get<player::PlayerProgressManager>().GetBalances().credits, 0);
}

INSTANTIATE_TEST_SUITE_P(
    All, BootTroubleTest,
    testing::Values(
        TroubleAtStart{"NoAccountYet", Refuse("users/device", 500)},
        TroubleAtStart{"SessionEnded", Refuse("yendra/manifest", 401)},
        TroubleAtStart{"AccountUnknown", Refuse("initial", 401, "ShouldCreateNewAccount"),
                       "DIALOG/ACCOUNT_RESET_TITLE"},
        TroubleAtStart{"OtherDevice", Refuse("initial", 401, "SessionAcquiredElsewhere"),
                       "DIALOG/MULTIPLE_DEVICE_TITLE"},
        TroubleAtStart{"SignInNeeded", Refuse("initial", 401, "ShouldAuthenticateFacebook")},
        TroubleAtStart{"Forbidden", Refuse("initial", 403)},
        TroubleAtStart{"Maintenance", Refuse("initial", 418), "DIALOG/SERVER_MAINTENANCE_TITLE"},
        TroubleAtStart{"Unavailable", Refuse("initial", 503)},
        TroubleAtStart{
            "BrokenState", {.path = "initial", .trouble = Trouble::BrokenJson}, "DIALOG/GENERIC_ERROR_TITLE"},
        TroubleAtStart{"NoAnswer", {.path = "initial", .trouble = Trouble::NoAnswer}, "DIALOG/CONNECTION_ERROR_TITLE"},
        TroubleAtStart{"NoDocument", Refuse("yendraconfig/PreloadItems", 404), "DIALOG/CONNECTION_ERROR_TITLE", true},
        TroubleAtStart{"BrokenDocuments",
                       {.path = "yendraconfig/batch", .trouble = Trouble::BrokenJson},
                       "DIALOG/ASSET_ERROR_TITLE",
                       true},
        TroubleAtStart{"NothingWorks", {.trouble = Trouble::Dropped}, "DIALOG/CONNECTION_TIMEOUT_TITLE", true}),
    [](const auto& info) { return info.param.name; });

TEST_F(ProgramTest, AHotelsLoginPageIsLoggedAsSuchWhateverWasAskedFor) {
  edition = "social";
  for (const char* path : {"initial", "yendra/manifest", "yendraconfig", "assets"}) {
    SCOPED_TRACE(path);
    profileFolder = profile / path;  // a new device has no documents
    server.Misbehave({.path = path, .trouble = Trouble::Html});
    // Discards the lines of the previous round, so the search below sees this start alone.
    log.Take();
    StartProgram();
    EXPECT_TRUE(ArriveHome());
    std::string logged;
    for (const LogCapture::Line& line : log.Take()) logged += line.text + "\n";
    EXPECT_THAT(logged, HasSubstr("but it is a web page"));
    // The web page has to be recognised before it reaches the JSON parser, whose complaint would
    // hide the real cause.
    EXPECT_THAT(logged, testing::Not(HasSubstr("unexpected '<'")));
  }
}

TEST_F(ProgramTest, AFullDiskIsNoDeadEnd) {
  // An ordinary file stands where the profile's parent folder should be, so creating the folder
  // fails on any system without really filling a disk.
  WriteFile(profile / "full", "");
  profileFolder = profile / "full" / "profile";  // where nothing can be written
  StartProgram();
  EXPECT_TRUE(ArriveHome());
  RunFor(2);
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/PROFILE_UNSAVED_TITLE"));
}

TEST_F(ProgramTest, ABundleThatTheServerLacksIsTriedAgainAndOneThatNobodyKnowsIsSkipped) {
  // The common bundle fails seven times with 404 and is served after that, so it arrives only if
  // the program keeps trying.
  server.Misbehave({.path = "assets/dunmarrow/common", .trouble = Trouble::Status, .times = 7, .status = 404});
  // The unknown bundle comes first in the list, so giving up on it must not keep the common one
  // from loading.
  server.Misbehave({.path = "yendraconfig/PreloadItems",
                    .trouble = Trouble::Status,
                    .status = 200,
                    .body = Json::Parse(R"({"PersistentBundles": ["dunmarrow/nothing", "dunmarrow/common"]})")});
  StartProgram();
  EXPECT_TRUE(ArriveHome());
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/ASSET_ERROR_TITLE"));
  EXPECT_TRUE(Get<ui::SmallEffectsController>().Spawn("UnderFingerSparkle", {})) << "its pools had been asked for";
}

TEST_F(ProgramTest, ANewPlayersBatteryIsSparedWhereConfigurationSaysSo) {
  // The configuration keeps asking for low power in all three launches, so the last check shows
  // the player's choice winning against it.
  server.Misbehave({.path = "yendraconfig/batch",
                    .trouble = Trouble::Status,
                    .times = 0,
                    .status = 200,
                    .body = Json::Parse(R"({"ClientMeta": {"FirstTimePowerMode": "Low"}})")});
  StartProgram();
  EXPECT_TRUE(ArriveHome());
  // The frame rate is read only after some more frames have run.
  for (int frame = 0; frame < 10; ++frame) RunFrame();
  EXPECT_EQ(engine->frames.FramesPerSecond(), 30);
  StartProgram();
  EXPECT_EQ(engine->frames.FramesPerSecond(), 30) << "it is remembered";
  Get<platform::QualityManager>().TogglePowerSaving();
  EXPECT_EQ(engine->frames.FramesPerSecond(), 60);
  StartProgram();
  EXPECT_EQ(engine->frames.FramesPerSecond(), 60) << "the player's choice wins";
}

struct EditionTest : ProgramTest, testing::WithParamInterface<SocialAuthProvider> {};

TEST_P(EditionTest, EveryServiceCanBeHad) {
  // GetParam is static, so the lambda can call it without capturing the test.
  configure = [](AppConfig& config) { config.socialAuthProvider = GetParam(); };
  StartProgram();
  EXPECT_THAT(program->Root().CheckBindings(), IsEmpty());
  EXPECT_TRUE(ArriveHome()) << "also with every service alive";
}

TEST_F(ProgramTest, AnUnknownSignInProviderStopsTheStart) {
  for (const auto provider : {SocialAuthProvider::Unknown, static_cast<SocialAuthProvider>(9)}) {
    configure = [provider](AppConfig& config) { config.socialAuthProvider = provider; };
    // The start has to fail at once with a hint at the configuration, not later, when something
    // first asks for the sign-in flow.
    EXPECT_THAT([this] { StartProgram(); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr("Check AppConfig")));
  }
  StopProgram();
}

// Unknown is left out because a start with it throws, as the test above expects.
INSTANTIATE_TEST_SUITE_P(All, EditionTest,
                         testing::Values(SocialAuthProvider::Facebook, SocialAuthProvider::Tevash,
                                         SocialAuthProvider::Brask),
                         [](const auto& info) { return std::string(EnumName(info.param)); });

}  // namespace
}  // namespace velkor::startup
