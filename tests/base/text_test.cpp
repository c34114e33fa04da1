/*
 * Fixes the edge cases of the text helpers: name suggestions, number parsing, query strings and
 * email addresses.
 */
#include "base/text/text.h"

#include "base/text/nearest_name.h"
#include "base/text/number_format.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

TEST(SuggestName, FindsTheNearestNameUnlessItIsAnother) {
  const std::vector<std::string_view> names{"Bell", "Toadstool", "SymbolOffset"};
  EXPECT_EQ(SuggestName("SymbolOfset", names), "; did you mean \"SymbolOffset\"?");
  EXPECT_EQ(SuggestName("toadstolo", names), "; did you mean \"Toadstool\"?");
  EXPECT_EQ(SuggestName("Belt", names), "; did you mean \"Bell\"?");
  // No name is close enough to "Owl", so the suggestion is empty and can be appended to a message
  // unconditionally.
  EXPECT_EQ(SuggestName("Owl", names), "");
}

TEST(Text, ReadsNumbers) {
  EXPECT_EQ(ParseInteger<int>("+12"), 12);
  EXPECT_EQ(ParseInteger<int8_t>("-128"), -128);
  // "128" is one past the range of int8_t, which must fail rather than wrap to -128.
  for (const char* wrong : {"", "12x", " 1", "+-1", "128"}) EXPECT_FALSE(ParseInteger<int8_t>(wrong)) << wrong;
  // Outer spaces and grouping commas are dropped, but the final zero of the fraction stays. A
  // comma after the decimal point makes the text invalid.
  EXPECT_EQ(ParseNumber(" 1,234.50 ")->ToText(), "1234.50");
  EXPECT_FALSE(ParseNumber("1.2,3"));
}

TEST(Text, ReadsQueryStrings) {
  // Text up to the question mark is ignored. The second "a" replaces the value of the first but
  // keeps its place, and a part without exactly one equals sign gets an empty value.
  auto values = ParseQueryString("x?a=1&b&a=2&c=d=e");
  EXPECT_EQ(values, (OrderedMap<std::string, std::string>{{"a", "2"}, {"b", ""}, {"c", ""}}));
  EXPECT_EQ(ParseQueryString("a=1").At("a"), "1");
}

TEST(Text, KnowsEmailAddresses) {
  for (const char* valid : {"jo.smith@example.com", "jo@[10.0.0.1]", "\"jo smith\"@example.com", "a+b_c@my-site.co.uk",
                            "jo@example.technology", "jörg@example.de"}) {
    EXPECT_TRUE(IsValidEmail(valid)) << valid;
  }
  for (const char* wrong : {"", "@example.com", "jo", "jo@example", "jo..s@example.com", ".jo@example.com",
                            "jo.@example.com", "jo@example.c", "jo@.com", "jo@-a.com", "jo@exa mple.com", "jo@[1.2.3]",
                            "jo@[1.2.3.x]", "jo@example.com ", "a b@example.com"}) {
    EXPECT_FALSE(IsValidEmail(wrong)) << wrong;
  }
}

}  // namespace
}  // namespace velkor
