#include "base/json.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

TEST(Json, ComesOutAsItWentIn) {
  const std::string text =
      R"({"Name":"Dunmarrow \"\\ \n \u0001 é","Cost":2.50,"Long":1234567890123456789012345678,"None":null,)"
      R"("Yes":true,"Items":[1,[],{},{"A":-0.1e+5}],"A rather long key":"a rather long text"})";
  EXPECT_EQ(Json::Parse(text).ToText(), text);
}

TEST(Json, ChangesDoNotReachCopies) {
  Json first = Json::Object({{"A", 1}, {"B", Json::Object({{"C", "a text that is too long to stay in place"}})}});
  Json second = first;
  Json inner = second["B"];
  inner.Set("C", 5).Set("D", Json::Array({1, 2}));
  second.Set("B", inner).Set("Self", second);
  EXPECT_EQ(first.ToText(), R"({"A":1,"B":{"C":"a text that is too long to stay in place"}})");
  first = Json();
  EXPECT_EQ(second.ToText(), R"({"A":1,"B":{"C":5,"D":[1,2]},"Self":{"A":1,"B":{"C":5,"D":[1,2]}}})");
}

struct Malformed {
  std::string text, error;
};

TEST(Json, WritesWhatItCanReadWhateverTheBytes) {
  // Four bytes from the edges of UTF-8; the parser knows which of them are valid.
  const std::string firsts = "a\x80\xC1\xC2\xDF\xE0\xE1\xED\xEF\xF0\xF1\xF4\xF5";
  const std::string seconds = "a\x80\x8F\x90\x9F\xA0\xBF\xC2";
  for (const std::string rest : {"aa", "\x80z", "\xBF\xBF"}) {
    for (char first : firsts) {
      for (char second : seconds) {
        const std::string text = {first, second, rest[0], rest[1]};
        const std::string written = Json(text).ToText();
        ASSERT_NO_THROW(Json::Parse(written)) << testing::PrintToString(text);
        try {
          Json::Parse('"' + text + '"');
          ASSERT_EQ(written, '"' + text + '"');
        } catch (const JsonError&) {
          ASSERT_NE(written.find("\xEF\xBF\xBD"), std::string::npos) << testing::PrintToString(text);
        }
      }
    }
  }
}

TEST(Json, TellsWhereTextIsMalformed) {
  const Malformed cases[] = {
      {"", "line 1, column 1: "},
      {"{\"A\": 1,\n \"B\" 2}", "line 2, column 6: "},
      {"[1, 2", "line 1, column 6: "},
      {"[1] 2", "line 1, column 5: "},
      {"[\"\xC3\x28\"]", "line 1, column "},
      {std::string(100'000, '['), "line 1, column 501: "},
  };
  for (const Malformed& malformed : cases) {
    try {
      Json::Parse(malformed.text);
      ADD_FAILURE() << malformed.text;
    } catch (const JsonError& error) {
      EXPECT_TRUE(std::string(error.what()).starts_with(malformed.error)) << error.what();
    }
  }
}

}  // namespace
}  // namespace velkor
