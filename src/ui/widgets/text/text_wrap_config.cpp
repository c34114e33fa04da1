/*
 * Builds the rule that tells between which letters a line may break. The language code selects
 * sets of marks and, if there is one, a phrase model. Both can only forbid breaks that the
 * engine's rule would allow.
 */
#include "ui/widgets/text/text_wrap_config.h"

#include "engine/resources.h"
#include "ui/widgets/text/phrase_model.h"

namespace velkor::ui {

TextWrapConfig TextWrapConfig::GetTextWrapConfig(std::string_view languageCode) {
  if (languageCode != "zh-Hant" && languageCode != "zh-Hant_HK" && languageCode != "zh-Hans") return {};
  return {WordDivideOption::NonDivided, U"「﹁“《〈【［[(\"'", U"』”'。.:,、」﹂》〉?!;)]】］\" ，；",
          U"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789"};
}

bool TextWrapConfig::MayBreakLine(char32_t before, char32_t after) const {
  const auto has = [](std::u32string_view set, char32_t letter) { return set.find(letter) != set.npos; };
  if (has(leadingCharacters, before) || has(followingCharacters, after)) return false;
  // Keeps "A1" whole, while a place between "A" and a Chinese character is left to the engine's
  // rule.
  if (has(unbreakableCharacters, before) && has(unbreakableCharacters, after)) return false;
  return velkor::MayBreakLine(before, after);
}

LineBreakRule MakeLineBreakRule(Resources& resources, std::string_view languageCode) {
  const TextWrapConfig marks = TextWrapConfig::GetTextWrapConfig(languageCode);
  const auto model = resources.Load<TextAsset>(fmt::format("Localization/Phrases/{}", languageCode));
  // Without a model the marks decide alone; they are bound by value, as the rule outlives this
  // function.
  if (!model) return std::bind_front(&TextWrapConfig::MayBreakLine, marks);
  // Shared, so that copies of the rule use one table.
  const auto phrases = std::make_shared<const PhraseModel>(Json::Parse(model->text));
  return [marks, phrases](char32_t before, char32_t after) {
    return marks.MayBreakLine(before, after) && phrases->MayEndBetween(before, after);
  };
}

}  // namespace velkor::ui
