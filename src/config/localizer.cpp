/*
 * Keeps texts, fallback fonts and a formatter for each language code, and turns text keys into
 * what players read. Text lookups end in Find, which tries the current language and then English;
 * what it finds is filled by the current language's formatter. The constructor imports an empty
 * English document first, because Current and Find dereference that entry without a check. Import
 * and a change of language both end in ShowLanguage, which attaches fonts and then tells the
 * listeners. A missing key or an unfillable text gives a substitute, and problems_ remembers what
 * was reported.
 */
#include "config/localizer.h"

#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "base/text/text.h"
#include "config/texts/localization_config.h"
#include "config/texts/localized_text.h"
#include "engine/resources.h"
#include "engine/text/font.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::config {
namespace {

constexpr const char* kLanguagePreference = "I2 Language";
constexpr const char* kRegionPreference = "I2 Region";

/// Replaces each parameter, "{[META/COINS]}", with the translation of the key that it names. Parameters in that
/// translation stay, so that a text which names itself can't loop.
std::string ApplyParameters(std::string_view text, const Localizer& localizer) {
  // For "Win {[META/COINS]} now", begin is 4 and end is 16: "Win " is copied, the 10 characters
  // from 6 on are looked up, and 18 are removed, so the next round starts at " now".
  std::string result;
  for (;;) {
    // Without an opening, begin is npos and the second search fails as well, so one check covers a
    // missing opening and a missing end.
    const size_t begin = text.find("{["), end = text.find("]}", begin);
    if (end == text.npos) return result.append(text);
    result.append(text.substr(0, begin)).append(localizer.GetRawTranslation(text.substr(begin + 2, end - begin - 2)));
    text.remove_prefix(end + 2);
  }
}

}  // namespace

struct Localizer::Language {
  std::map<std::string, std::string, std::less<>> texts;
  std::map<std::string, std::string> fonts;
  LocalizedFormatter formatter;
};

Localizer::Localizer(ConfigManager& config, PlayerPrefs& prefs, Resources& resources, Named<Logger, "LOC"> log)
    : Localizer(prefs, resources, static_cast<Logger&>(log)) {
  for (std::string_view language : Split(config.Config().languagesEmbed, ',')) {
    if (!Trim(language).empty()) ImportBuiltIn(Trim(language));
  }
}

Localizer::Localizer(PlayerPrefs& prefs, Resources& resources, Logger& log)
    : prefs_(prefs), resources_(resources), log_(log) {
  locale_.languageCode = prefs.GetString(kLanguagePreference);
  // The device's language is not written to the preferences, so HasKey in GetStartupLocale doesn't
  // take it for a choice.
  if (locale_.languageCode.empty()) locale_.languageCode = GetDeviceLanguage();
  locale_.regionCode = prefs.GetString(kRegionPreference);
  Import({.language = std::string(kDefaultLanguage)});  // so that there always is one
}

// Defined here, where Language is complete, since the unique_ptrs in languages_ have to delete it.
Localizer::~Localizer() = default;

void Localizer::ImportBuiltIn(std::string_view language) {
  const std::string path = fmt::format("Localization/Texts/Localization_{}", language);
  const Shared<TextAsset> text = resources_.Load<TextAsset>(path);
  if (!text) return log_.Error("The built-in texts {} are missing.", path);
  try {
    auto texts = Read<LocalizationConfig>(Json::Parse(text->text));
    // An empty language takes the code from the path; Import would otherwise file the texts under
    // an empty code.
    if (texts.language.empty()) texts.language = language;
    Import(texts);
  } catch (const std::exception& error) {
    log_.Error(error, "The built-in texts {} are broken.", path);
  }
}

void Localizer::Import(const LocalizationConfig& document) {
  std::unique_ptr<Language>& language = languages_[document.language];
  if (!language) language = std::make_unique<Language>();
  // A document's own number format always wins. The built-in one is set only while the language
  // has no texts, so a later document without a format leaves the earlier one in place.
  if (document.numberFormat || language->texts.empty()) {
    NumberFormatConfig numbers = document.numberFormat.value_or(BuiltInNumberFormat(document.language));
    // The formatter looks up text keys among its arguments through this pointer, so the localizer
    // must stay at its address.
    language->formatter = LocalizedFormatter(NumberFormatter(std::move(numbers)), this);
  }
  for (const TermNode& term : document.languageSource.data) {
    if (term.value) {
      language->texts.insert_or_assign(term.key, *term.value);
    } else {
      // A text that an earlier document gave for this key stays.
      log_.Error("MISSING VALUE FOR KEY: {}", term.key);
    }
  }
  for (const TermNode& font : document.languageSource.font) {
    if (font.value) language->fonts.insert_or_assign(font.key, *font.value);
  }
  // Runs for a document of any language, as English texts may stand in for those that the current
  // one lacks.
  ShowLanguage();
}

const Localizer::Language& Localizer::Current() const {
  // The code may name a language that has not been imported yet; until then its texts and number
  // format are the English ones.
  const auto current = languages_.find(locale_.languageCode);
  return *(current != languages_.end() ? current : languages_.find(kDefaultLanguage))->second;
}

void Localizer::ShowLanguage() {
  // Fonts come before the signal, so that listeners which draw their texts again find the letters.
  for (const auto& [name, letters] : Current().fonts) {
    const Shared<Font> font = resources_.Load<Font>(name), other = resources_.Load<Font>(letters);
    if (font && other) font->AddFallback(other);
  }
  languageChanged_.Dispatch();
}

void Localizer::SetCurrentLanguageCode(std::string languageCode) {
  if (languageCode == locale_.languageCode) return;
  locale_.languageCode = std::move(languageCode);
  prefs_.SetString(kLanguagePreference, locale_.languageCode);
  ShowLanguage();
}

void Localizer::PreviewLanguage(const GameObject& root, std::string languageCode) {
  // While the loop runs, the parameter holds the real code, and the second swap puts it back.
  // Preferences and listeners don't notice.
  std::swap(locale_.languageCode, languageCode);
  for (const LocalizedText* text : root.GetComponentsInChildren<LocalizedText>(true)) text->Show();
  std::swap(locale_.languageCode, languageCode);
}

void Localizer::SetCurrentRegionCode(std::string regionCode) {
  // No signal here: the region changes no text by itself, it only takes part in choosing the
  // document that LanguageLoader fetches.
  locale_.regionCode = std::move(regionCode);
  prefs_.SetString(kRegionPreference, locale_.regionCode);
}

Locale Localizer::GetStartupLocale() const {
  // Without a choice of the player's, the server names the region anew.
  return {locale_.languageCode, prefs_.HasKey(kLanguagePreference) ? locale_.regionCode : ""};
}

// An empty text counts as missing. The pointer leads into the language's own table, so a later
// Import can change what it points to. When English is current, or stands in for a language not
// imported, both rounds search the same table and nothing is logged.
const std::string* Localizer::Find(std::string_view textKey) const {
  const Language& current = Current();
  const Language& english = *languages_.find(kDefaultLanguage)->second;
  for (const Language* language : {&current, &english}) {
    const auto text = language->texts.find(textKey);
    if (text == language->texts.end() || text->second.empty()) continue;
    // IsNew records the key as it asks, so it has to come last in the condition.
    if (language != &current && IsNew(textKey)) log_.Info("{} has no {} text.", textKey, locale_.languageCode);
    return &text->second;
  }
  return nullptr;
}

bool Localizer::HasTranslation(std::string_view textKey) const { return Find(textKey) != nullptr; }

std::string Localizer::GetTranslation(std::string_view textKey, FormatArguments arguments) const {
  return FormatRawTranslation(GetRawTranslation(textKey), arguments);
}

std::string Localizer::GetRawTranslation(std::string_view textKey) const {
  if (const std::string* text = Find(textKey)) return *text;
  if (IsNew(textKey)) log_.Error("No key for : {}", textKey);
  // The marker is shown in place of the text, also inside a text whose parameter names a missing
  // key. GetShownText gives the bare key instead.
  return fmt::format("NO KEY FOUND: {}", textKey);
}

std::string Localizer::FormatRawTranslation(std::string_view rawTranslation, FormatArguments arguments) const {
  try {
    return Current().formatter.Format(rawTranslation, arguments);
  } catch (const FormatError& error) {
    // The raw text itself is what is remembered, so one broken text is logged once, whatever its
    // arguments. It is then returned with its items unfilled.
    if (IsNew(rawTranslation)) log_.Error(error, "A text can't take its arguments.");
    return std::string(rawTranslation);
  }
}

std::string Localizer::ReplaceTokens(std::string_view text, FormatArguments arguments) const {
  if (arguments.empty()) return std::string(text);
  try {
    std::string shown = Current().formatter.ReplaceTokens(text, arguments);
    if (shown.empty() && IsNew(text)) log_.Error("Error replacing tokens for key: {}", text);
    return shown;
  } catch (const FormatError&) {
    // Items that the plain way refuses get a second try in the language's way, which also
    // translates text keys. If that fails too, the text comes back unfilled.
    return FormatRawTranslation(text, arguments);
  }
}

std::string Localizer::GetShortDate(const DateTime& date) const {
  // March 5 passes "META/MONTH_03_SHORT" and 5. The formatter translates the first, and the text
  // of META/DATE_SHORT decides the order of month and day.
  return GetTranslation("META/DATE_SHORT", {fmt::format("META/MONTH_{:02}_SHORT", date.Month()), date.Day()});
}

std::string Localizer::GetShownText(std::string_view textKey, FormatArguments arguments) const {
  // Parameters go first, so that items inside the inserted translations are filled from the same
  // arguments, while a "{[" within an argument is left alone.
  if (const std::string* text = Find(textKey)) return ReplaceTokens(ApplyParameters(*text, *this), arguments);
  if (IsNew(textKey)) {
    log_.Warn("Trying to set the key to the localize component but couldn't find key: {} for language: {}", textKey,
              locale_.languageCode);
  }
  return std::string(textKey);
}

std::string Localizer::GetFormattedNumber(const Decimal& number) const {
  return Current().formatter.GetFormattedNumber(number);
}

// One set serves several messages: a key reported by one of them is not reported by another, nor
// again after a change of language.
bool Localizer::IsNew(std::string_view problem) const { return problems_.emplace(problem).second; }

void Localizer::SetLocalizeComponentAndKey(GameObject& object, std::string_view textKey,
                                           FormatArguments arguments) const {
  object.GetOrAddComponent<LocalizedText>().SetKey(std::string(textKey), {arguments.begin(), arguments.end()});
}

void Localizer::SetLocalizeComponentValue(GameObject& object, std::string_view prefix, std::string_view suffix,
                                          std::string_view modifier) const {
  auto& text = object.GetOrAddComponent<LocalizedText>();
  // The ends are set before the modifier is checked, so they apply even when its name is unknown.
  text.SetEnds(std::string(prefix), std::string(suffix));
  if (modifier.empty()) return;
  if (const auto known = ParseEnum<TextModifier>(modifier)) return text.SetModifier(*known);
  log_.Warn("Invalid localize modifier {}, use ToUpper, ToLower, ToUpperFirst, ToTitle instead.", modifier);
}

std::string Localizer::GetLocalizeComponentKey(const GameObject& object) const {
  const auto* text = object.GetComponent<LocalizedText>();
  return text ? text->Key() : std::string();
}

}  // namespace velkor::config
