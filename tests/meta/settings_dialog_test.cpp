/*
 * Drives the settings dialog in a running program by tapping objects found by name, then reads the
 * result from texts on screen, from the services and from the titles collected in messages. SetUp
 * starts the program and opens the dialog, and a test that calls it again gets a restart on the
 * same profile, which shows what was stored. Signing in, confirming a language and clearing the
 * cache lead through loading back to the home screen, so tests wait for ArriveHome before they go
 * on.
 */
#include "config/localizer.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/text/text.h"
#include "network/account/i_sign_in_flow.h"
#include "platform/quality_manager.h"
#include "tests/support/program_fixture.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"

#include <filesystem>

namespace velkor::meta {
namespace {

struct SettingsTest : ProgramTest {
  void SetUp() override {
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    OpenSettings();
  }
  void OpenSettings() {
    Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::SETTINGS,
                                                            "dunmarrow/_dialogs/_main/share", "SettingsDialog");
    RunFor(1);
  }
  /// And waits for what that starts.
  void Press(std::string_view names) {
    // A failed assertion leaves just this method, not the test that called it.
    ASSERT_TRUE(Tap(names));
    RunFor(0.5);
  }
  // The object has to be active and carry a Text, as the result of the search is used directly.
  std::string TextOf(std::string_view names) { return FindActive(names)->Require<Text>().GetText(); }
};

TEST_F(SettingsTest, TogglesChangeTheirSettingsWhichTheNextStartStillHas) {
  EXPECT_FALSE(FindActive("GeneralCard/Notification"));
  EXPECT_EQ(TextOf("GeneralCard/Music/ToggleButton/Text"), "On");
  Press("GeneralCard/Music/ToggleButton");
  Press("GeneralCard/PowerSaving/ToggleButton");
  EXPECT_EQ(TextOf("GeneralCard/Music/ToggleButton/Text"), "Off");

  SetUp();
  EXPECT_FALSE(Get<ui::SoundManager>().IsMusicEnabled());
  // Sound wasn't tapped, so it shows that a toggle changes no setting but its own.
  EXPECT_TRUE(Get<ui::SoundManager>().IsSoundEnabled());
  EXPECT_TRUE(Get<platform::QualityManager>().IsPowerSavingEnabled());
  EXPECT_EQ(TextOf("GeneralCard/Music/ToggleButton/Text"), "Off");
}

TEST_F(SettingsTest, ARestartIsNotDisturbedByTapsWhileTheSettingsClose) {
  // Signed in, a tap on the Facebook toggle would ask whether to sign out, which is the
  // disturbance the second round looks for.
  const TaskHandle login = Get<network::ISignInFlow>().Login("test");
  ASSERT_TRUE(RunUntil([&login] { return !login.IsRunning(); }));
  for (const char* button : {"GeneralCard/Clear/Button", "GeneralCard/Facebook/ToggleButton"}) {
    SCOPED_TRACE(button);
    // Waits for the login's return in the first round and for the restart after clearing in the
    // second.
    ASSERT_TRUE(ArriveHome());
    OpenSettings();
    Press("GeneralCard/Clear/Button");
    ASSERT_TRUE(Tap("ClearCacheDialog/Ok"));
    ASSERT_TRUE(RunUntil([this] { return FindActive("SettingsDialog"); }, 2)) << "it comes back, and closes";
    messages.clear();
    while (FindActive("SettingsDialog")) static_cast<void>(Tap(button, 0));
    // Has to wait the full 5 to pass, since the dialog must not appear at any time while the
    // program loads.
    EXPECT_FALSE(RunUntil([this] { return FindActive("ClearCacheDialog"); }, 5)) << "over the loading screen";
    EXPECT_THAT(messages, testing::IsEmpty()) << "such as the question whether to sign out";
  }
}

TEST_F(SettingsTest, ALanguageIsOnlyPreviewedUntilItIsConfirmed) {
  // Looks the localizer up at each call, because SetUp replaces the program between two uses.
  const auto language = [this] { return Get<config::Localizer>().CurrentLanguageCode(); };
  Press("Groups/Language/Button");
  EXPECT_EQ(TextOf("Groups/Language/Button/Text"), "Back");
  EXPECT_FALSE(Tap("LanguageCard/Confirm/Button", 0.1)) << "nothing has changed yet";
  Press("LanguageCard/de");
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "Einstellungen");
  EXPECT_EQ(language(), "en");
  // This button reads "Back" while the languages are shown. Leaving that way drops the preview, so
  // the German title turns English again.
  Press("Groups/Language/Button");
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "Settings");

  Press("Groups/Language/Button");
  Press("LanguageCard/ja");
  Press("LanguageCard/Confirm/Button");
  ASSERT_TRUE(ArriveHome());
  EXPECT_EQ(language(), "ja");
  // The restart shows that the confirmed language was stored and not merely applied.
  SetUp();
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "設定");
}

TEST_F(SettingsTest, TheMetersTakeTheNewLanguagesNumberFormat) {
  ASSERT_EQ(TextOf("ChipMeter/Text"), "1,000,000");
  for (const char* button : {"Groups/Language/Button", "LanguageCard/de", "LanguageCard/Confirm/Button"}) Press(button);
  ASSERT_TRUE(ArriveHome());
  RunFor(1);
  EXPECT_EQ(TextOf("ChipMeter/Text"), "1.000.000");
}

TEST_F(SettingsTest, InPortraitAllControlsAreOnThePaperApartAndLargeEnoughToTap) {
  const Screen portrait{720, 1280};
  const std::unique_ptr<Graphics> window = MakeNullGraphics(portrait);
  engine->scene.System<Drawing>().SetGraphics(window.get());
  engine->frames.RunFor(0.05);
  // The frames above have laid the dialog out for portrait. The window is a local, so the drawing
  // system has to let go of it before the test ends.
  engine->scene.System<Drawing>().SetGraphics(nullptr);

  // Takes the size as centred on the object: {200, 100} gives the local corners (-100, -50) and
  // (100, 50). Going through ToWorld includes the scale of the parents, so the areas can be
  // compared with each other.
  const auto areaOf = [](const GameObject& object, Vector2 size) {
    return Rectangle::FromCorners(object.ToWorld().Point({-size.x / 2, -size.y / 2, 0}).XY(),
                                  object.ToWorld().Point({size.x / 2, size.y / 2, 0}).XY());
  };
  const GameObject& paperObject = *FindActive("SettingsDialog/Paper");
  const Rectangle paper = areaOf(paperObject, paperObject.Require<SpriteRenderer>().Size());
  EXPECT_LE(paper.width, portrait.Size().x);
  std::vector<Rectangle> taken;
  for (const BoxCollider* control : FindActive("GeneralCard")->GetComponentsInChildren<BoxCollider>()) {
    SCOPED_TRACE(control->Object().Path());
    const Rectangle area = areaOf(control->Object(), control->Size().XY());
    EXPECT_GE(area.height, 144);
    EXPECT_TRUE(paper.Contains({area.x, area.y}) && paper.Contains({area.Right(), area.Top()}));
    // Comparing with the areas before it covers each pair once.
    for (const Rectangle& other : taken) EXPECT_FALSE(area.Overlaps(other));
    taken.push_back(area);
  }
  // Keeps the checks above from passing on a card where few or no controls were found.
  EXPECT_EQ(taken.size(), 7);
}

TEST_F(SettingsTest, SigningInClosesTheSettingsAndLeadsHome) {
  Press("GeneralCard/Facebook/ToggleButton");
  ASSERT_TRUE(RunUntil([this] { return !messages.empty(); }));
  ASSERT_TRUE(ArriveHome());
  constexpr const char* kWelcome = "";  // its title names the player, so it has no key of its own
  // The order counts: the welcome comes before the bonus.
  EXPECT_THAT(messages, testing::ElementsAre(kWelcome, "DIALOG/FACEBOOK_CHIPS_BONUS_TITLE"));
  EXPECT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
  EXPECT_FALSE(FindActive("SettingsDialog"));
}

TEST_F(SettingsTest, SigningOutAsksFirst) {
  const TaskHandle login = Get<network::ISignInFlow>().Login("test");
  ASSERT_TRUE(RunUntil([&login] { return !login.IsRunning(); }));
  ASSERT_TRUE(ArriveHome());
  // From here on a question stays open until the test answers it. Set after the login, whose own
  // messages are still dismissed.
  dismissesMessages = false;
  OpenSettings();
  // Cancel has to come first, because the second round needs a player who is still signed in.
  for (const char* answer : {"NP-cancelButton", "Ok"}) {
    Press("GeneralCard/Facebook/ToggleButton");
    RunFor(1);
    EXPECT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
    ASSERT_TRUE(Tap(answer));
    RunFor(3);
    EXPECT_EQ(Get<network::ISignInFlow>().IsLoggedIn(), answer == std::string_view("NP-cancelButton"));
  }
}

TEST_F(SettingsTest, ClearingTheCacheDeletesDownloadsAndFetchesWhatIsNeeded) {
  // A bundle folder that nothing asks for, so it doesn't come back after the clearing, while the
  // common one is there again once the program is home.
  const std::filesystem::path unused = profileFolder / "Bundles" / "unused";
  std::filesystem::create_directories(unused);
  Press("GeneralCard/Clear/Button");
  ASSERT_TRUE(ArriveHome());
  EXPECT_FALSE(std::filesystem::exists(unused));
  EXPECT_TRUE(std::filesystem::exists(profileFolder / "Bundles" / "dunmarrow" / "common"));
}

}  // namespace
}  // namespace velkor::meta
