/*
 * Checks how ConfigManager finds, reads and keeps the app's configuration. Each test writes JSON
 * into a temporary content folder, asks for Config(), and compares the values and the captured log
 * lines. The file is read at the first request and then kept, so a test that changes a file or the
 * override preference calls Clear() before it asks again.
 */
#include "framework/config_manager.h"

#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::Contains;
using testing::HasSubstr;

struct ConfigManagerTest : testing::Test {
  TemporaryFolder folder;
  FrameClock clock;
  TaskLoop loop{clock};
  PlayerPrefs prefs{loop};
  // Built from the folder and the preferences, so it has to stay declared after them: members are
  // initialised in the order of their declaration.
  ConfigManager manager{folder.Path() / "content", prefs};
  LogCapture log;

  void Write(const char* name, std::string_view text) { WriteFile(folder / "content" / name, text); }
  std::vector<std::string> Logged(LogLevel level) {
    std::vector<std::string> texts;
    for (const LogCapture::Line& line : log.Take()) {
      if (line.level == level) texts.push_back(line.text);
    }
    return texts;
  }
};

/// What the program itself brings along.
const std::string kBuiltIn = "Dunmarrow";

TEST_F(ConfigManagerTest, TheSampleEditionKeepsItsSchema) {
  const std::string text = ReadFile("content/AppConfig.json").value();
  Write("AppConfig.json", text);
  const AppConfig& config = manager.Config();
  EXPECT_THAT(Logged(LogLevel::Error), testing::IsEmpty());
  EXPECT_EQ(config.appName, "Dunmarrow");
  EXPECT_EQ(config.socialAuthProvider, SocialAuthProvider::Facebook);
  std::vector<std::string> keys;
  for (const auto& [key, value] : Json::Parse(text).Members()) keys.emplace_back(key);
  // Compares both ways: a key without a field fails, and so does a field without a key.
  EXPECT_THAT(KeysOf(config), testing::UnorderedElementsAreArray(keys));
}

TEST_F(ConfigManagerTest, TheFileIsReadOnceUntilCleared) {
  Write("AppConfig.json", R"({"APP_NAME": "DunmarrowKO", "PROJECT_NAME": "Dunmarrow", "STORE_TYPE": 2})");
  // "DunmarrowKO" beyond the project name "Dunmarrow" leaves "KO".
  EXPECT_EQ(manager.Config().AppRegion(), "KO");
  EXPECT_EQ(manager.Config().storeType, StoreType::GooglePlay);
  EXPECT_EQ(manager.Config().MasterAnimationTuner(0.5f), 0);
  Write("AppConfig.json", R"({"APP_NAME": "Later"})");
  EXPECT_EQ(manager.Config().appName, "DunmarrowKO");
  manager.Clear();
  EXPECT_EQ(manager.Config().appName, "Later");
  // The second file has no STORE_TYPE, so a value left over from the first would show here as
  // GooglePlay.
  EXPECT_EQ(manager.Config().storeType, StoreType::Unknown);
}

TEST_F(ConfigManagerTest, AFileThatBreaksTheSchemaIsReportedAndUsed) {
  // Four different breaches: a required key left out, a text that is too short, a number outside
  // the enum, and an unknown key. The valid header still has to arrive.
  Write("AppConfig.json", R"({"NETWORK_ENDPOINT": "", "ENVIRONMENT": 99, "Typo": 1, "NETWORK_HEADERS": {"a": "b"}})");
  EXPECT_EQ(manager.Config().networkHeaders.At("a"), "b");
  std::vector<std::string> errors = Logged(LogLevel::Error);
  for (const char* text :
       {"APP_NAME: is missing", "NETWORK_ENDPOINT: is shorter", "ENVIRONMENT: expected one of", "Typo"}) {
    EXPECT_THAT(errors, Contains(HasSubstr(text)));
  }
}

TEST_F(ConfigManagerTest, WithoutAReadableFileTheBuiltInCopyCounts) {
  for (const char* text : {"", "{", "[]", R"({"DIALOG_SCALE_INTERVAL": "wide"})"}) {
    // The empty text stands for no file at all, so nothing is written in that round.
    if (*text) Write("AppConfig.json", text);
    manager.Clear();
    EXPECT_EQ(manager.Config().appName, kBuiltIn) << text;
    EXPECT_FALSE(manager.Config().hasCheats) << text;
    EXPECT_THAT(Logged(LogLevel::Warn), Contains(HasSubstr("StreamingAssets"))) << text;
  }
}

TEST_F(ConfigManagerTest, DevelopersChooseAnotherFileOfTheBuildOnly) {
  Write("AppConfig.json", R"({"APP_NAME": "Usual", "hasCheats": true})");
  Write("Test.json", R"({"APP_NAME": "Test"})");
  WriteFile(folder / "Evil.json", R"({"APP_NAME": "Evil"})");
  const char* key = "APP_CONFIG_PATH_OVERRIDE";
  prefs.SetString(key, "Test.json");
  EXPECT_EQ(manager.Config().appName, "Test");
  EXPECT_TRUE(prefs.HasKey(key));
  // Seen from the content folder, both paths lead to a file that exists, so they are refused for
  // where they lie and not for being absent.
  for (const std::string& elsewhere : {std::string("../Evil.json"), (folder / "Evil.json").string()}) {
    prefs.SetString(key, elsewhere);
    manager.Clear();
    EXPECT_EQ(manager.Config().appName, "Usual") << elsewhere;
    EXPECT_FALSE(prefs.HasKey(key));
  }
  prefs.SetString(key, "Missing.json");
  manager.Clear();
  // An override that names a missing file leads to the built-in copy, not to AppConfig.json, and
  // is forgotten as well.
  EXPECT_EQ(manager.Config().appName, kBuiltIn);
  EXPECT_FALSE(prefs.HasKey(key));

  // Without hasCheats in the usual file the override has no effect, although Test.json is still
  // there.
  Write("AppConfig.json", R"({"APP_NAME": "Usual"})");
  prefs.SetString(key, "Test.json");
  manager.Clear();
  EXPECT_EQ(manager.Config().appName, "Usual") << "in players' hands";
}

}  // namespace
}  // namespace velkor
