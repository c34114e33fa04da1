/*
 * Tests which translation a LanguageLoader leaves in the localizer. The fixture keeps the remote
 * documents in a map and lists them in a manifest; Greet then chooses a language and region, lets
 * the loading task run on the frame loop and reads one key back. A built-in text for the same key
 * stands behind the documents, so a result shows whether a fetched text or a fallback was used.
 * Documents have to be published before Greet, since the loader looks them up while it runs.
 */
#include "config/texts/language_loader.h"

#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/text/text.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "config/configs_map.h"
#include "config/documents/yendra_local.h"
#include "config/documents/yendra_model.h"
#include "config/yendra_settings.h"
#include "engine/content.h"
#include "engine/scene/frame_loop.h"
#include "engine/text/font.h"
#include "engine/text/resources.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "tests/support/given_configs.h"
#include "tests/support/given_texts.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor::config {
namespace {

struct LanguageLoaderTest : testing::Test {
  void Publish(const char* id, const char* text) {
    Json data = Json::Array({Json::Object({{"Key", "META/HELLO"}, {"Value", text}})});
    // The language is the second part of the id: "Localization_de_ch" gives "de", and
    // "Localization_zh-Hant_default" keeps its hyphen and gives "zh-Hant".
    const std::string language(Split(id, '_')[1]);
    given.documents[id] = Json::Object({{"Language", language}, {"LanguageSource", Json::Object({{"Data", data}})}});
    YendraManifest manifest;
    // The manifest is rebuilt from the whole map, so documents stored directly, such as
    // "Languages", are listed too if a Publish follows them. A document published again keeps
    // version 1.
    for (const auto& [name, document] : given.documents) manifest.manifestList[name] = {.version = 1};
    model.SetManifest(std::move(manifest));
  }
  /// What a player with these settings reads after the start.
  std::string Greet(const char* language, const char* region) {
    texts.localizer.SetCurrentLanguageCode(language);
    texts.localizer.SetCurrentRegionCode(region);
    const TaskHandle loading = loader.InitLanguageSource();
    frames.Run(0.1);
    EXPECT_EQ(loading.Outcome(), TaskOutcome::Finished);
    return texts.localizer.GetTranslation("META/HELLO");
  }

  // Later members take references to earlier ones, so the order of declaration is also the order
  // they need for construction and, reversed, for destruction.
  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), nullptr};
  EventManager events{runner};
  TemporaryFolder folder;
  GivenTexts texts{{"META/HELLO", "built in"}};
  ConfigManager app{folder.Path(), texts.prefs};
  YendraSettings settings{app};
  YendraLocal local{settings};
  YendraModel model{local};
  GivenConfigs given;
  ConfigsMap configs{given, settings, runner, Logger::Get("YENDRA")};
  Resources inBundles;
  LocalAssetBundleLoader bundles{inBundles, Logger::Get("ASSETBUNDLES")};
  LanguageLoader loader{
      runner, events, app, model, given, configs, bundles, texts.resources, texts.localizer, Logger::Get("LOC")};
};

TEST_F(LanguageLoaderTest, FindsTheNearestTexts) {
  given.documents["ConfigsMap"] = Json::Object({{"Configs", Json::Array()}});
  given.documents["Languages"] = Json::Parse(
      R"({"DefaultLanguageCode": "en", "AvailableLanguages": [{"Code": "en"}, {"Code": "de"}, {"Code": "fr"}]})");
  Publish("Localization_en_default", "Hello");
  Publish("Localization_de_default", "Hallo");
  Publish("Localization_de_ch", "Grüezi");
  EXPECT_EQ(Greet("de", ""), "Hallo");
  EXPECT_EQ(Greet("de", "ch"), "Grüezi");
  // French is in the list but has no document, while Portuguese isn't in the list at all. Both end
  // at the default language.
  EXPECT_EQ(Greet("fr", "ca"), "Hello") << "a language without texts";
  EXPECT_EQ(Greet("pt", "br"), "Hello") << "a language that can't be chosen";
  // The code itself has changed, not just the texts: the last Greet had set it to "pt".
  EXPECT_EQ(texts.localizer.CurrentLanguageCode(), "en");

  EXPECT_EQ(Greet("de", ""), "Hallo");
  Publish("Localization_de_default", "Servus");
  // The signal alone has to bring the new text, as neither Greet nor a frame runs after it.
  given.configsUnloadedSignal.Dispatch({"Localization_de_default"});
  EXPECT_EQ(texts.localizer.GetTranslation("META/HELLO"), "Servus");
}

TEST_F(LanguageLoaderTest, BringsTheLanguagesLetters) {
  for (Resources* resources : {&texts.resources, &inBundles}) {
    AddContent(*resources);
    AddTextResources(*resources);
  }
  WriteFile(folder / "Fonts/Sentences.font", R"({"File": "NotoSansCJK-Bold.ttc", "Face": 3})");
  inBundles.AddFolder(folder.Path());
  Publish("Localization_zh-Hant_default", "你好");
  // This changes the document after the manifest was made, which does no harm because the manifest
  // holds only names and versions.
  given.documents["Localization_zh-Hant_default"].Set(
      "FontStyles",
      Json::Parse(R"({"Bundle": "letters", "Data": [{"Type": "TextMeshProFont", "Value": "Sentences"}]})"));
  const Shared<Font> sentences = texts.resources.Load<Font>("Sentences");
  const size_t before = sentences->Fallbacks().size();
  // The second round loads the same language again and must not add the font a second time. The
  // bundle's font stands first among the fallbacks.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Greet("zh-Hant", "tw"), "你好");
    EXPECT_EQ(sentences->Fallbacks().size(), before + 1);
    EXPECT_EQ(sentences->Fallbacks()[0].Get(), inBundles.Load<Font>("Sentences").Get());
  }
}

TEST_F(LanguageLoaderTest, TheNextScreenFetchesTextsThatCouldNotBeHad) {
  Publish("Localization_ja_default", "やあ");
  // Taken out after publishing, the document is still in the manifest but can't be fetched.
  auto japanese = given.documents.extract("Localization_ja_default");
  EXPECT_EQ(Greet("ja", ""), "built in");
  // A retry that fails must leave room for another one at the next signal.
  events.subViewLoadSignal.Dispatch();  // still without a network
  given.documents.insert(std::move(japanese));
  events.subViewLoadSignal.Dispatch();
  EXPECT_EQ(texts.localizer.GetTranslation("META/HELLO"), "やあ");
}

TEST_F(LanguageLoaderTest, GoesOnWithoutRemoteConfiguration) {
  // Greet also expects the task to finish, so a missing manifest must not make loading fail.
  model.SetManifestMissing(true);
  EXPECT_EQ(Greet("de", "de"), "built in");
}

}  // namespace
}  // namespace velkor::config
