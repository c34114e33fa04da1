#include "config/localizer.h"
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
    Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::SETTINGS,
                                                            "dunmarrow/_dialogs/_main/share", "SettingsDialog");
    RunFor(1);
  }
  /// And waits for what that starts.
  void Press(std::string_view names) {
    ASSERT_TRUE(Tap(names));
    RunFor(0.5);
  }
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
  EXPECT_TRUE(Get<ui::SoundManager>().IsSoundEnabled());
  EXPECT_TRUE(Get<platform::QualityManager>().IsPowerSavingEnabled());
  EXPECT_EQ(TextOf("GeneralCard/Music/ToggleButton/Text"), "Off");
}

TEST_F(SettingsTest, ALanguageIsOnlyPreviewedUntilItIsConfirmed) {
  const auto language = [this] { return Get<config::Localizer>().CurrentLanguageCode(); };
  Press("Groups/Language/Button");
  EXPECT_FALSE(Tap("LanguageCard/Confirm/Button", 0.1)) << "nothing has changed yet";
  Press("LanguageCard/de");
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "Einstellungen");
  EXPECT_EQ(language(), "en");
  Press("Groups/Language/Button");
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "Settings");

  Press("Groups/Language/Button");
  Press("LanguageCard/ja");
  Press("LanguageCard/Confirm/Button");
  ASSERT_TRUE(ArriveHome());
  EXPECT_EQ(language(), "ja");
  SetUp();
  EXPECT_EQ(TextOf("SettingsDialog/NP-titleText"), "設定");
}

TEST_F(SettingsTest, SigningInClosesTheSettingsAndLeadsHome) {
  Press("GeneralCard/Facebook/ToggleButton");
  ASSERT_TRUE(RunUntil([this] { return !messages.empty(); }));
  ASSERT_TRUE(ArriveHome());
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/FACEBOOK_SYNCED_TITLE", "DIALOG/FACEBOOK_CHIPS_BONUS_TITLE"));
  EXPECT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
  EXPECT_FALSE(FindActive("SettingsDialog"));
}

TEST_F(SettingsTest, ClearingTheCacheDeletesDownloadsAndFetchesWhatIsNeeded) {
  const std::filesystem::path unused = profileFolder / "Bundles" / "unused";
  std::filesystem::create_directories(unused);
  Press("GeneralCard/Clear/Button");
  ASSERT_TRUE(ArriveHome());
  EXPECT_FALSE(std::filesystem::exists(unused));
  EXPECT_TRUE(std::filesystem::exists(profileFolder / "Bundles" / "dunmarrow" / "common"));
}

}  // namespace
}  // namespace velkor::meta
