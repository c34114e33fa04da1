/*
 * Turns a key, its arguments and a choice of letter case into the words that the `Text` on the
 * same object shows. Each setter stores its part and calls Show, which builds the whole string
 * anew, as a change of language does. Inject must come before a setter that leaves a key to show,
 * since Show uses texts_ without checking it.
 */
#include "config/texts/localized_text.h"

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor::config {
namespace {

/// The letters of German and other Latin-1 languages have two cases, too: in UTF-8, a byte after 0xC3.
bool IsLetter(std::string_view text, size_t i) {
  // After 0xC3 the low five bits are the same for both cases of a letter. 0x17 stands for the
  // signs × (0x97) and ÷ (0xB7), and 0x1F for ß (0x9F) and ÿ (0xBF), which are no pair.
  const auto byte = static_cast<unsigned char>(text[i]);
  return i > 0 && text[i - 1] == '\xC3' ? (byte & 0x1F) != 0x17 && (byte & 0x1F) != 0x1F
                                        : byte < 0x80 && std::isalpha(byte);
}

std::string Modify(std::string text, TextModifier modifier) {
  bool isFirst = true;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isUpper = modifier == TextModifier::ToUpper || (isFirst && modifier != TextModifier::ToLower);
    const bool isChanged = modifier != TextModifier::ToUpperFirst || isFirst;
    // 0xC3 is only half a letter, so the byte after it still counts as the first. With ToTitle,
    // "élan VITAL" becomes "Élan Vital".
    if (text[i] != '\xC3') isFirst = modifier == TextModifier::ToTitle && text[i] == ' ';
    if (!isChanged || !IsLetter(text, i)) continue;
    text[i] = static_cast<char>(isUpper ? text[i] & ~0x20 : text[i] | 0x20);
  }
  return text;
}

}  // namespace

void LocalizedText::Inject(Localizer& texts) {
  texts_ = &texts;
  for (const std::string& argument : templateArguments_) {
    const auto number = ParseInteger<int64_t>(argument);
    arguments_.push_back(number ? FormatArgument(*number) : argument);
  }
  Keep(texts.LanguageChanged().AddListener([this] { Show(); }));
  Show();
}

void LocalizedText::SetKey(std::string key, std::vector<FormatArgument> arguments) {
  key_ = std::move(key);
  arguments_ = std::move(arguments);
  Show();
}

void LocalizedText::SetEnds(std::string prefix, std::string suffix) {
  prefix_ = std::move(prefix);
  suffix_ = std::move(suffix);
  Show();
}

void LocalizedText::SetModifier(TextModifier modifier) {
  modifier_ = modifier;
  Show();
}

void LocalizedText::Show() const {
  Text* text = GetComponent<Text>();
  if (!text || key_.empty()) return;
  std::string words = texts_->GetShownText(key_, arguments_);
  if (modifier_ != TextModifier::DontModify) words = Modify(std::move(words), modifier_);
  // Modify has already run, so the prefix and suffix keep their own case.
  text->SetText(prefix_ + words + suffix_);
}

void Describe(Fields& f, LocalizedText& text) {
  f("Key", text.key_)("Arguments", text.templateArguments_)("Prefix", text.prefix_)("Suffix", text.suffix_)(
      "Modifier", text.modifier_);
}

}  // namespace velkor::config
