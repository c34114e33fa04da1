/*
 * Shows one dialog in each available language and checks that its texts change with it. The
 * language documents are all imported first; then every step switches the language, and the
 * labels, which were bound to their keys once, follow by themselves, while the line of figures is
 * put together anew.
 */
#include "base/files.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "engine/content.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "scenes/stage.h"
#include "server/documents.h"
#include "tests/support/test_services.h"

namespace velkor::scenes {

using namespace config;

Task<> CoConfigTexts(Stage& stage) {
  PlayerPrefs prefs(stage.Frames().Tasks());
  ConfigManager config(ContentFolder(), prefs);
  Localizer texts(config, prefs, stage.GetResources(), Logger::Get("LOC"));
  const auto documents = server::ContentDocuments::Read(ContentFolder());
  const auto read = [&](const std::string& id) { return documents.byId.Find(id)->json; };
  const auto languages = Read<LanguageConfig>(read("Languages")).availableLanguages;
  for (const LanguageData& language : languages)
    texts.Import(Read<LocalizationConfig>(read("Localization_" + language.code + "_default")));
  texts.SetCurrentLanguageCode("en");

  stage.Add("Fair/Background");
  TestServices services(texts);
  GameObject& notice = stage.Add("Dialogs/Gift", nullptr, &services);
  // Binds a text to its key and returns it for styling, so later changes of the language reach it
  // without a further call.
  const auto show = [&](std::string_view place, std::string_view textKey, FormatArguments arguments = {}) -> Text& {
    GameObject& object = *notice.Find(place);
    texts.SetLocalizeComponentAndKey(object, textKey, arguments);
    return *object.GetComponent<Text>();
  };
  notice.Find("Body/Picture")->SetLocalPosition({0, 155, -2});
  show("Body/Title/Text", "DIALOG/NEW_VERSION_TITLE").SetSize(56);
  Text& message = show("Body/Text", "DIALOG/NEW_VERSION_CONTENT");
  message.Object().SetLocalPosition({0, -28, -2});
  message.SetWrapWidth(700);
  show("Body/Collect/Label", "META/UI_UPDATE_BUTTON").SetSize(50);
  Text& figures = *notice.Find("Body/Amount")->GetComponent<Text>();
  figures.Object().SetLocalPosition({0, -124, -2});
  figures.SetSize(42);
  co_await Seconds(0.5);

  std::set<std::string> messages, formats;
  for (const LanguageData& language : languages) {
    co_await stage.Step(language.name);
    texts.SetCurrentLanguageCode(language.code);
    figures.SetText(texts.ReplaceTokens("{0:L} · {0:S} · {1}", {12'480'500, texts.GetShortDate(DateTime(2024, 3, 5))}));
    EXPECT_LE(message.TextSize().x, 700);
    // At least two lines, or the wrapping at 700 wouldn't be tried at all.
    EXPECT_GE(message.Layout().Lines().size(), 2U);
    // `insert` reports false for a text already in the set, so a language that shows another one's
    // message fails here.
    EXPECT_TRUE(messages.insert(message.GetText()).second);
    formats.insert(figures.GetText());
  }
  // The set drops duplicates: five languages of which two agree leave four.
  EXPECT_EQ(formats.size(), languages.size() - 1) << "only both kinds of Chinese write figures alike";
}

}  // namespace velkor::scenes
