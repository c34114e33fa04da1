/*
 * Ties the structs of the text and language documents to their field names, so that Read can fill
 * them, with rules on how some fields refer to others.
 */
#include "config/texts/localization_config.h"

#include "base/reflect/field_rules.h"

namespace velkor::config {

void Describe(Fields& f, TermNode& n) { f("Key", n.key)("Value", n.value); }
void Describe(Fields& f, LanguageSourceConfig& c) { f("Font", c.font)("Data", c.data); }
void Describe(Fields& f, TypeValuePair& p) { f("Type", p.type)("Value", p.value); }
void Describe(Fields& f, FontStylesConfig& c) { f("Bundle", c.bundle)("Data", c.data); }
void Describe(Fields& f, LocalizationConfig& c) {
  f.Required("Language", c.language)("LanguageSource", c.languageSource)("FontStyles", c.fontStyles);
  f("NumberFormat", c.numberFormat);
}

void Describe(Fields& f, LanguageData& d) { f("Code", d.code)("Name", d.name)("Font", d.font, Names<"font">); }
void Describe(Fields& f, LanguageConfig& c) {
  // Both rules share the tag "language": the default has to name the Code of a language defined in
  // the list below.
  f("DefaultLanguageCode", c.defaultLanguageCode, Names<"language">);
  f("AvailableLanguages", c.availableLanguages, Defines<"language", "Code">);
}

}  // namespace velkor::config
