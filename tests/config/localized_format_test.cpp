/*
 * Tests how a text's items are filled in the manner of a language, and what is reported when that
 * fails. The formatter combines a NumberFormatter with optional translations, through which an
 * argument that is a known key is replaced by its text. Format falls back to plain filling when
 * the language's way doesn't work, whereas ReplaceTokens throws.
 */
#include "config/localized_format.h"

#include <gtest/gtest.h>

#include <map>

namespace velkor::config {
namespace {

class SampleTranslations : public Translations {
 public:
  bool HasTranslation(std::string_view key) const override { return texts_.contains(std::string(key)); }
  std::string GetTranslation(std::string_view key, FormatArguments arguments) const override {
    // Uses a formatter without translations, so arguments aren't looked up again. An unknown key
    // throws here, so HasTranslation has to be asked first.
    return LocalizedFormatter().Format(texts_.at(std::string(key)), arguments);
  }

 private:
  std::map<std::string, std::string> texts_{{"META/COINS", "coins"}, {"META/LEVEL", "Level {0}"}};
};

TEST(LocalizedFormatter, FillsItemsInTheLanguagesWay) {
  SampleTranslations translations;
  LocalizedFormatter formatter(NumberFormatter(BuiltInNumberFormat("en")), &translations);
  struct Case {
    const char* text;
    FormatArgument argument;
    const char* expected;
  };
  // K0 writes the shortened number and K its symbol, which is empty for 950. In "S4,1" the figures
  // are limited to four and the decimals to one, so 1,234,567 becomes 1.2M. L rounds halves away
  // from zero, -2.5 to -3, and leaves text that is already grouped as it is. META/LEVEL stays a
  // key because its own text still wants an argument.
  for (const Case& c : std::initializer_list<Case>{
           {"{0:K0}{0:K}", 12345, "12.3k"},
           {"{0:K0}{0:K}", 950, "950"},
           {"{0:s}", 12345, "12.3k"},
           {"{0:S4,1}", 1234567, "1.2M"},
           {"{0:L}", 1234567.89, "1,234,567"},
           {"{0:L}", -2.5, "-3"},
           {"{0:L}", "1,234,567", "1,234,567"},
           {"{0}", Decimal::FromUnits(250, 2), "2.50"},
           {"{0:MMMM d}", DateTime(2024, 3, 5), "March 5"},
           {"Buy {0}", "META/COINS", "Buy coins"},
           {"Buy {0}", "seven", "Buy seven"},
           // What follows is filled plainly.
           {"You won {0}", true, "You won True"},
           {"{0:N1}", 1234.56, "1,234.6"},
           {"{0}", "META/LEVEL", "META/LEVEL"},
       }) {
    EXPECT_EQ(formatter.Format(c.text, {c.argument}), c.expected) << c.text;
  }
  EXPECT_EQ(LocalizedFormatter(NumberFormatter(BuiltInNumberFormat("ja"))).Format("{0:K0} {0:K}", {12345}), "1.23 万");
}

TEST(LocalizedFormatter, SaysWhatIsWrong) {
  LocalizedFormatter formatter;
  auto messageOf = [](auto&& call) -> std::string {
    try {
      return call();
    } catch (const FormatError& error) {
      return error.what();
    }
  };
  EXPECT_EQ(messageOf([&] { return formatter.ReplaceTokens("{0:L}", {"many"}); }),
            "Could not convert 'many' to a number.");
  EXPECT_EQ(messageOf([&] { return formatter.ReplaceTokens("{0}", {true}); }), "The type 'Boolean' is invalid.");
  // Item 1 doesn't exist with a single argument, so both ways of filling fail and the message
  // carries both reasons.
  std::string both = messageOf([&] { return formatter.Format("{1}", {5}); });
  EXPECT_TRUE(both.starts_with("Could not format '{1}':\nException1: Problem replacing tokens in '{1}': ")) << both;
  EXPECT_NE(both.find("\nException2:"), std::string::npos);
}

}  // namespace
}  // namespace velkor::config
