// The sample edition's texts, as players will see them.

#include "base/files.h"
#include "base/reflect/fields.h"
#include "base/text/utf8.h"
#include "config/texts/localization_config.h"
#include "engine/content.h"
#include "engine/resources.h"
#include "engine/text/font.h"
#include "engine/text/resources.h"
#include "server/documents.h"

#include <gmock/gmock.h>

#include <regex>

namespace velkor::config {
namespace {

using Texts = std::map<std::string, std::string>;

// Merges the texts built into the program with those the server sends, for "en" the documents
// Localization_en and Localization_en_default. A key may stand in just one of them; a second
// occurrence is reported and the first text kept. Paths are relative to the working directory, and
// a missing built-in file throws.
Texts TextsIn(const std::string& language) {
  Texts texts;
  const std::string builtIn =
      ReadFile("content/resources/Localization/Texts/Localization_" + language + ".json").value();
  const auto remote = server::ContentDocuments::Read("content");
  for (const Json& json : {Json::Parse(builtIn), remote.byId.Find("Localization_" + language + "_default")->json}) {
    const auto document = Read<LocalizationConfig>(json);
    EXPECT_EQ(document.language, language);
    for (const TermNode& term : document.languageSource.data) {
      EXPECT_TRUE(texts.emplace(term.key, term.value.value()).second) << term.key << " stands twice";
    }
  }
  return texts;
}

/// "{0} {1:L}", in the order of their numbers.
std::set<std::string> ItemsOf(const std::string& text) {
  // "{0} of {1:L}" gives "{0}" and "{1:L}", while "{name}" is skipped because no digit follows the
  // brace. Being a set, the result lets a translation move or repeat its items.
  static const std::regex kItem(R"(\{\d[^}]*\})");
  return {std::sregex_token_iterator(text.begin(), text.end(), kItem), {}};
}

TEST(ContentTexts, AreCompleteInEveryLanguage) {
  Resources resources;
  AddContent(resources);
  AddTextResources(resources);
  const Shared<Font> font = resources.Load<Font>("Sentences");
  // English is the reference in both directions: another language may neither lack one of its keys
  // nor have one of its own.
  const Texts english = TextsIn("en");
  const auto languages = Read<LanguageConfig>(Json::Parse(ReadFile("content/documents/Languages.json").value()));
  EXPECT_GE(languages.availableLanguages.size(), 5U);
  for (const LanguageData& language : languages.availableLanguages) {
    const Texts texts = TextsIn(language.code);
    for (const auto& [key, text] : english) EXPECT_TRUE(texts.contains(key)) << key << " has no " << language.name;
    for (const auto& [key, text] : texts) {
      // Stops the test here, since at() below would throw for an unknown key.
      ASSERT_TRUE(english.contains(key)) << key;
      EXPECT_EQ(ItemsOf(text), ItemsOf(english.at(key))) << key << " in " << language.name;
      // TakeCharacter shortens the rest by one character, which is what ends the loop. Glyph 0 is
      // the font's mark for a missing character, and line breaks need no glyph.
      for (std::string_view rest = text; !rest.empty();) {
        const char32_t letter = TakeCharacter(rest);
        EXPECT_TRUE(letter == '\n' || font->Find(letter).index > 0) << key << " in " << language.name;
      }
    }
  }
}

TEST(ContentTexts, SayWhatTheRulesLetBoostersAddAndForHowLong) {
  static const std::regex kNumber(R"(\d+)");
  const Json boosters = Json::Parse(ReadFile("content/documents/boosters/QuessaClient.json").value())["Consumables"];
  const Json rules = Json::Parse(ReadFile("content/rules/Boosters.json").value());
  for (const char* language : {"en", "de", "ja", "zh-Hant", "zh-Hans"}) {
    const Texts texts = TextsIn(language);
    for (const auto& [id, rule] : rules.Members()) {
      if (!rule["Consumable"]) continue;
      // The rule names a consumable, the consumable's description is a key, and the key leads to
      // the text.
      const std::string& text = texts.at(std::string(boosters[rule["Consumable"].AsText()]["Description"].AsText()));
      const std::set<std::string> numbers{std::sregex_token_iterator(text.begin(), text.end(), kNumber), {}};
      // A share of 0.25 and 1800 seconds call for the numbers 25 and 30 in the text. Sets are
      // compared, so their order is free, and equal numbers count once; a further number in the
      // text fails the test.
      EXPECT_EQ(numbers, (std::set{(rule["Share"].AsDecimal() * 100).Floor().ToText(),
                                   std::to_string(rule["Seconds"].AsInt() / 60)}))
          << text;
    }
  }
}

}  // namespace
}  // namespace velkor::config
