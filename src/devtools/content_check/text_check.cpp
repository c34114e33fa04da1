/*
 * Collects the texts of all languages and checks them against each other, against the fonts and
 * against the templates that use them. The constructor does all the reporting: FindFiles notes
 * which file holds a key, AddTexts merges built-in and published texts into terms_, and only then
 * are the terms and the templates compared. After that the object is only read: FindProblem,
 * CountItems and Names answer from terms_.
 */
#include "devtools/content_check/text_check.h"

#include "base/files.h"
#include "base/text/nearest_name.h"
#include "base/text/text.h"
#include "base/text/utf8.h"
#include "config/texts/localized_text.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"

namespace velkor::devtools {

/// The first character that the font can't draw; empty if there is none.
static std::string FindMissingCharacter(std::string_view text, Font& font) {
  // TakeCharacter shortens `text` from the front, so the difference in size to `rest` is the
  // length of the character in bytes. For a two-byte letter followed by "1", that is 3 - 1 = 2,
  // and those two bytes are returned.
  while (!text.empty()) {
    const std::string_view rest = text;
    const char32_t letter = TakeCharacter(text);
    const Glyph& glyph = font.Find(letter);
    // Index 0 is the glyph that a font file reserves for characters it lacks. A glyph without a
    // file isn't counted as missing.
    const bool isMissing = glyph.file && glyph.index == 0;
    if (isMissing) return std::string(rest.substr(0, rest.size() - text.size()));
  }
  return "";
}

// "{0:L} of {1}" gives "{0:L}" and "{1}". As a set, it ignores order and repetition, so a
// translation may move an item or use it twice, but a different format such as "{0}" makes it
// differ.
static std::set<std::string> FindItems(std::string_view text) {
  std::set<std::string> items;
  for (size_t begin = text.find('{'); begin != text.npos; begin = text.find('{', begin + 1))
    items.emplace(text.substr(begin, text.find('}', begin) - begin + 1));
  return items;
}

bool LooksLikeTextKey(std::string_view text) {
  const auto isCapital = [](char c) {
    return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '/';
  };
  // The pattern's wildcards let any characters through, so the second test is needed: "META/Play"
  // fits the pattern but fails on its small letters.
  return MatchesPattern("[A-Z][A-Z]*/[A-Z]*", std::string(text)) && std::ranges::all_of(text, isCapital);
}

TextCheck::TextCheck(const Content& content, MistakeList& mistakes) {
  std::vector<std::string> languages;
  if (const Content::Document* list = content.documents.Find("Languages");
      list && list->json["AvailableLanguages"].IsArray()) {
    for (const Json& language : list->json["AvailableLanguages"].Items()) {
      languages.emplace_back(language["Code"].AsText(""));
      fonts_[languages.back()] = content.resources.Load<Font>(language["Font"].AsText(""));
    }
  }
  // Has to come before AddTexts, which takes the file of a term from files_.
  FindFiles(content, mistakes);
  for (const std::string& language : languages) {
    const std::string builtIn = "Localization/Texts/Localization_" + language;
    const std::string file = "resources/" + builtIn + ".json";
    try {
      const Json texts = Json::Parse(content.resources.Read(builtIn, {".json"}).value_or("{}"));
      // A file without "Language" falls back to the expected code and so gives no mistake here.
      if (const std::string_view shown = texts["Language"].AsText(language); shown != language)
        mistakes.Add(file, "Language", fmt::format("players of \"{}\" would read these texts", shown));
      AddTexts(language, texts, file);
      // Added after the built-in texts, so that the items of a published text replace those of a
      // built-in one with the same key.
      if (const auto* published = content.documents.Find("Localization_" + language + "_default"))
        AddTexts(language, published->json, published->files[0].name);
    } catch (const JsonError& error) {
      mistakes.AddUnreadable(file, error.what());
    }
  }

  for (const auto& [key, term] : terms_) {
    const auto report = [&](std::string problem) { mistakes.AddProblem(term.file, key, std::move(problem)); };
    if (!term.emptyIn.empty()) report(fmt::format("the text in \"{}\" is empty", term.emptyIn));
    // The map is sorted by language, so the first code in the alphabet is the measure for the
    // others. If "de" has "{0}" and "en" has "{1}", the report names "en" as the one that differs,
    // whichever is wrong.
    const auto& [first, itemsOfFirst] = *term.items.begin();
    for (const std::string& language : languages) {
      // A language gets one report at most for a key: a lack of text hides a lack of characters,
      // which hides differing items.
      const auto items = term.items.find(language);
      if (items == term.items.end()) {
        report(fmt::format("there is no text in \"{}\"", language));
      } else if (const auto missing = term.missingCharacters.find(language); missing != term.missingCharacters.end()) {
        report(fmt::format("no font has the \"{}\" in \"{}\"", missing->second, language));
      } else if (items->second != itemsOfFirst) {
        report(fmt::format("the items in \"{}\" differ from those in \"{}\"", language, first));
      }
    }
  }
  // This needs terms_ to be complete, since FindProblem looks the keys of the templates up there.
  for (const std::string& path : content.resources.List(Template::kEnding)) {
    const Shared<Template> original = content.resources.Load<Template>(path);
    if (!original) continue;
    for (const auto* text : original->Root().GetComponentsInChildren<Text>(true)) {
      if (!text->GetFont())
        mistakes.AddProblem(fmt::format("resources/{}{}", path, Template::kEnding), text->Object().Name(),
                            "Text needs a Font to be shown");
    }
    for (const auto* text : original->Root().GetComponentsInChildren<config::LocalizedText>(true)) {
      if (!text->Object().GetComponent<Text>())
        mistakes.AddProblem(fmt::format("resources/{}{}", path, Template::kEnding), text->Object().Name(),
                            "LocalizedText needs a Text beside it");
      if (!text->Key().empty())
        mistakes.AddProblem(fmt::format("resources/{}{}", path, Template::kEnding), text->Object().Name(),
                            FindProblem(text->Key()));
    }
  }
}

/// A text that two files define for the same edition has the wording of the last one.
void TextCheck::FindFiles(const Content& content, MistakeList& mistakes) {
  std::map<std::pair<std::string, std::string>, std::string> owners;  // by edition and key
  std::error_code absent;
  // With the error code, a folder that can't be opened gives an empty range instead of an
  // exception.
  for (const auto& entry : std::filesystem::directory_iterator(content.folder / "texts", absent)) {
    if (entry.path().extension() != ".json") continue;  // an editor's backup or swap file
    // The edition is all that follows the first dot: "menu.default.json" and "shop.default.json"
    // both belong to ".default.json", and a key that they share is reported.
    const std::string name = entry.path().filename().string(), edition = name.substr(name.find('.'));
    try {
      for (const auto& [key, text] : Json::Parse(ReadFile(entry.path()).value_or("{}")).Members()) {
        const auto [owner, isNew] = owners.try_emplace({edition, std::string(key)}, name);
        // `owners` keeps the first file that had the key, while files_ below takes the last. The
        // order of files is up to the file system.
        if (!isNew) mistakes.Add("texts/" + name, std::string(key), "texts/" + owner->second + " has it, too");
        files_[std::string(key)] = "texts/" + name;
      }
    } catch (const JsonError&) {
      continue;  // reported with the documents
    }
  }
}

std::string TextCheck::FindProblem(const std::string& key) const {
  return terms_.contains(key) ? "" : fmt::format("there is no text \"{}\"{}", key, SuggestKey(key, terms_));
}

// Returns the highest item number plus one, not the number of items: "{0:L} of {2}" needs 3
// values. A key takes the maximum over its languages; any other text is read as it stands.
int TextCheck::CountItems(const std::string& text) const {
  int count = 0;
  const auto term = terms_.find(text);
  const std::map<std::string, std::set<std::string>> own{{"", FindItems(text)}};
  for (const auto& [language, items] : term == terms_.end() ? own : term->second.items) {
    for (const std::string& item : items) {
      // Takes what stands between the brace and the first of ":", "," or "}", so "{0:L}" gives
      // "0". An item that isn't a number counts as -1 + 1 = 0 and changes nothing.
      const std::string_view number = std::string_view(item).substr(1, item.find_first_of(":,}") - 1);
      count = std::max(count, ParseInteger<int>(number).value_or(-1) + 1);
    }
  }
  return count;
}

std::vector<RecordCheck::Name> TextCheck::Names() const {
  std::vector<RecordCheck::Name> names;
  for (const auto& [key, term] : terms_) names.push_back({{}, "text", key, RecordCheck::Name::GlobalDefinition});
  return names;
}

/// `file` is where texts come from that texts/ doesn't have.
void TextCheck::AddTexts(const std::string& language, const Json& texts, const std::string& file) {
  for (const Json& text : texts["LanguageSource"]["Data"].Items()) {
    const std::string key(text["Key"].AsText());
    Term& term = terms_[key];
    // Set once, by the first language that has the key; a file of texts/ goes before the one
    // given.
    if (term.file.empty()) term.file = files_.contains(key) ? files_.at(key) : file;
    const std::string_view value = text["Value"].AsText("");
    term.items[language] = FindItems(value);
    if (value.empty()) term.emptyIn = language;
    const Shared<Font>& font = fonts_[language];
    // Without a loaded font for the language, characters can't be checked, and none is reported.
    if (std::string missing = font ? FindMissingCharacter(value, *font) : ""; !missing.empty())
      term.missingCharacters[language] = std::move(missing);
  }
}

}  // namespace velkor::devtools
