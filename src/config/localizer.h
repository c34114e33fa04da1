#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "config/forward.h"
#include "config/locale.h"
#include "config/localized_format.h"

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

namespace velkor::config {

struct LocalizationConfig;

/// What players read, in their language. A text key is made of an area and a name:
///
///   texts.SetLocalizeComponentAndKey(title, "META/LEVEL", {18});  // shows it, also after a change of language
///   texts.GetTranslation("META/LEVEL", {18});                     // as it reads now
///
/// Templates name the key themselves: "Components": { "Text": {…}, "LocalizedText": { "Key": "META/GAMES" } }. How
/// translations use their arguments, `LocalizedFormatter` says. What a language lacks is shown in English, and what is
/// wrong is logged once; nothing here throws.
class Localizer final : public Translations, public network::IStartupLocale {
 public:
  /// Knows the texts that are built into the program.
  INJECT(Localizer(ConfigManager& config, PlayerPrefs& prefs, Resources& resources, Named<Logger, "LOC"> log));
  /// Knows none yet.
  Localizer(PlayerPrefs& prefs, Resources& resources, Logger& log);
  ~Localizer() override;

  bool HasTranslation(std::string_view textKey) const override;
  std::string GetTranslation(std::string_view textKey, FormatArguments arguments = {}) const override;
  /// With its items left in place.
  std::string GetRawTranslation(std::string_view textKey) const;
  /// Arguments that are text keys are translated, too.
  std::string FormatRawTranslation(std::string_view rawTranslation, FormatArguments arguments) const;
  /// The same, but arguments stay as they are, and without any the text does.
  std::string ReplaceTokens(std::string_view text, FormatArguments arguments) const;
  /// 1,234,567
  std::string GetFormattedNumber(const Decimal& number) const;
  /// Mar 5
  std::string GetShortDate(const DateTime& date) const;

  /// The object's `Text` shows this from now on.
  void SetLocalizeComponentAndKey(GameObject& object, std::string_view textKey, FormatArguments arguments = {}) const;
  /// Puts something before and after it. The modifier is the name of a `TextModifier`, or empty to leave that as it is.
  void SetLocalizeComponentValue(GameObject& object, std::string_view prefix, std::string_view suffix,
                                 std::string_view modifier = {}) const;
  /// Empty for an object without one.
  std::string GetLocalizeComponentKey(const GameObject& object) const;

  const std::string& CurrentLanguageCode() const { return locale_.languageCode; }
  const std::string& CurrentRegionCode() const { return locale_.regionCode; }
  /// The player's choice, which is remembered. Only built-in texts follow at once: see `LanguageLoader`.
  void SetCurrentLanguageCode(std::string languageCode);
  void SetCurrentRegionCode(std::string regionCode);
  /// Before the server has been asked.
  Locale GetStartupLocale() const override;
  /// The texts at and below this object show that language, as far as it is loaded, until they next change.
  void PreviewLanguage(const GameObject& root, std::string languageCode);
  /// Texts read differently now. What objects show follows by itself.
  ReadOnlySignal<>& LanguageChanged() { return languageChanged_; }

  /// Adds texts to those of their language, and replaces those of the same keys.
  void Import(const LocalizationConfig& document);

 private:
  friend class LocalizedText;
  struct Language;

  void ImportBuiltIn(std::string_view language);
  const Language& Current() const;
  void ShowLanguage();
  /// Null when neither the language nor English has it.
  const std::string* Find(std::string_view textKey) const;
  /// What an object shows: the key itself where there is no text.
  std::string GetShownText(std::string_view textKey, FormatArguments arguments) const;
  /// False when it has been said before.
  bool IsNew(std::string_view problem) const;

  PlayerPrefs& prefs_;
  Resources& resources_;
  Logger& log_;
  Locale locale_;
  std::map<std::string, std::unique_ptr<Language>, std::less<>> languages_;  // by their codes
  mutable std::set<std::string, std::less<>> problems_;
  Signal<> languageChanged_;
};

}  // namespace velkor::config
