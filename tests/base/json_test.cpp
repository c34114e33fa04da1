/*
 * Parses JSON text, reads it, changes it and writes it back, comparing the results with literal
 * text. Together the tests fix three promises: numbers and member order come out as written, a
 * copy never sees later changes to its source, and what is written can be parsed again. Failures
 * arrive as `JsonError`, whose exact message is part of what is tested.
 */
#include "base/json/json.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

TEST(Json, ComesOutAsItWentIn) {
  // Numbers must keep their spelling: `2.50` keeps its zero, and the 28 digits would not fit a
  // 64-bit integer or a double.
  const std::string text =
      R"({"Name":"Dunmarrow \"\\ \n \u0001 é","Cost":2.50,"Long":1234567890123456789012345678,"None":null,)"
      R"("Yes":true,"Items":[1,[],{},{"A":-0.1e+5}],"A rather long key":"a rather long text"})";
  EXPECT_EQ(Json::Parse(text).ToText(), text);
}

TEST(Json, FindsMembersInAnyLetterCase) {
  // The second document is long enough for a look-up by hash.
  for (const int size : {3, 5000}) {
    // Starts with a byte order mark, which the parser must skip.
    std::string text = "\xEF\xBB\xBF{\"last\": 0, \"same\": 1";
    for (int i = 0; i < size; ++i) text += fmt::format(", \"A key of some length {}\": {}", i, i);
    const Json json = Json::Parse(text + ", \"Last\": 2, \"same\": 3}");
    // The three extra members are `last`, `same` and `Last`; the second `same` replaces the first
    // instead of adding one.
    EXPECT_EQ(json.Size(), size + 3);
    EXPECT_EQ(json["A key of some length 2"].AsInt(), 2);
    EXPECT_EQ(json["a KEY of some length 2"].AsInt(), 2);
    // An exact match wins over one in another letter case, so `last` and `Last` stay apart.
    EXPECT_EQ(json["last"].AsInt(), 0);
    EXPECT_EQ(json["Last"].AsInt(), 2);
    EXPECT_EQ(json["same"].AsInt(), 3);
    EXPECT_TRUE(json["A key of some length"].IsMissing());
    size_t index = 0;
    for (const auto& [key, value] : json.Members()) {
      // A repeated key keeps its first place, index 1, though its value is the last one given.
      if (index++ == 1) EXPECT_EQ(key, "same");
    }
  }
}

TEST(Json, ReadsScalarsWhereNothingIsLost) {
  // Gives the value or the error's message as text, so that one table can expect either.
  const auto read = [](const char* text, auto get) -> std::string {
    try {
      return fmt::format("{}", get(Json::Parse(text)));
    } catch (const JsonError& error) {
      return error.what();
    }
  };
  struct Case {
    const char* json;
    std::string asInt, asDouble, asBool, asText;
  };
  // Whether a number is whole goes by value: `5.0e1` is 50, while `2.50` is refused. 3000000000 is
  // above 2147483647 and so fails only as an int, and `1e999` is an error, not infinity. Text is
  // read as a number or a bool if it spells one.
  const Case cases[] = {
      {"12", "12", "12", "true", "12"},
      {"\"-12\"", "-12", "-12", "expected true or false, found text \"-12\"", "-12"},
      {"2.50", "expected a whole number, found 2.50", "2.5", "true", "2.50"},
      {"5.0e1", "50", "50", "true", "5.0e1"},
      {"0", "0", "0", "false", "0"},
      {"3000000000", "expected a whole number of 32 bits, found 3000000000", "3000000000", "true", "3000000000"},
      {"1e999", "expected a whole number, found 1e999", "expected a number, found 1e999",
       "expected a number, found 1e999", "1e999"},
      {"\"nan\"", "expected a whole number, found text \"nan\"", "expected a number, found text \"nan\"",
       "expected true or false, found text \"nan\"", "nan"},
      {"\"FALSE\"", "expected a whole number, found text \"FALSE\"", "expected a number, found text \"FALSE\"", "false",
       "FALSE"},
      {"true", "expected a whole number, found true", "expected a number, found true", "true", "true"},
      {"null", "expected a whole number, found null", "expected a number, found null",
       "expected true or false, found null", "expected text, found null"},
      {"[]", "expected a whole number, found an array", "expected a number, found an array",
       "expected true or false, found an array", "expected text, found an array"},
  };
  for (const Case& expected : cases) {
    EXPECT_EQ(read(expected.json, [](const Json& json) { return json.AsInt(); }), expected.asInt);
    EXPECT_EQ(read(expected.json, [](const Json& json) { return json.AsDouble(); }), expected.asDouble);
    EXPECT_EQ(read(expected.json, [](const Json& json) { return json.AsBool(); }), expected.asBool);
    EXPECT_EQ(read(expected.json, [](const Json& json) { return std::string(json.AsText()); }), expected.asText);
  }
  EXPECT_EQ(Json()["A"].AsInt(7), 7);
  // The default also stands in for a value that can't be converted, not just for a missing one.
  EXPECT_EQ(Json("x").AsInt(7), 7);
  EXPECT_EQ(Json("8").AsInt(7), 8);
}

TEST(Json, WalksKeepTheirTree) {
  std::string seen;
  // Before C++23 a range-based `for` doesn't keep the parsed temporary alive, so what `Items()`
  // returns must hold the tree itself.
  for (const Json& item : Json::Parse(R"(["the first of two texts", "the second of two texts"])").Items()) {
    seen += item.AsText();
  }
  EXPECT_EQ(seen, "the first of two textsthe second of two texts");

  Json json = Json::Parse("[1, 2, 3]");
  // The walk covers the three items present at its start. If it met the appended ones too, it
  // would not end.
  for (const Json& item : json.Items()) json.Append(item);
  EXPECT_EQ(json.ToText(), "[1,2,3,1,2,3]");
}

TEST(Json, ChangesDoNotReachCopies) {
  Json first = Json::Object({{"A", 1}, {"B", Json::Object({{"C", "a text that is too long to stay in place"}})}});
  Json second = first;
  // `inner` is a value of its own: changing it leaves `second` as it is until `Set` puts it back.
  Json inner = second["B"];
  inner.Set("C", 5).Set("D", Json::Array({1, 2}));
  // `Self` gets `second` as it is before that call, with the new `B` but without `Self`, so no
  // cycle arises.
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
  // With these endings, sequences of two, three and four bytes occur both complete and cut short:
  // `C2 80` is whole before `aa`, `E0 A0` needs the `80` of the second ending, and `F0 90` needs
  // both bytes of the third.
  for (const std::string rest : {"aa", "\x80z", "\xBF\xBF"}) {
    for (char first : firsts) {
      for (char second : seconds) {
        const std::string text = {first, second, rest[0], rest[1]};
        const std::string written = Json(text).ToText();
        ASSERT_NO_THROW(Json::Parse(written)) << testing::PrintToString(text);
        try {
          // The parser is the judge. Text that it accepts must be written unchanged; text that it
          // refuses must have been written with U+FFFD, the bytes `EF BF BD`, in it. None of the
          // bytes used needs an escape, so quotes are enough.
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
  // Columns count characters from 1, not bytes, and leave out the byte order mark: in `["é",]` the
  // last bracket is the sixth, though `é` takes two bytes. Text that ends too early is reported
  // one column past its end, and of the 100,000 brackets the 501st is refused.
  const Malformed cases[] = {
      {"", "line 1, column 1: the text ends too early"},
      {"[1, 2", "line 1, column 6: the text ends too early"},
      {"{\"A\": 1,\n \"B\" 2}", "line 2, column 6: unexpected '2'"},
      {"\xEF\xBB\xBF[\"é\",]", "line 1, column 6: unexpected ']'"},
      {"[1] 2", "line 1, column 5: unexpected '2'"},
      {"[\"\xC3\x28\"]", "line 1, column 3: unexpected byte 0xC3"},
      {"[\"\xFF\"]", "line 1, column 3: unexpected byte 0xFF"},
      {std::string(100'000, '['), "line 1, column 501: more than 500 levels"},
  };
  for (const Malformed& malformed : cases) {
    try {
      Json::Parse(malformed.text);
      ADD_FAILURE() << malformed.text;
    } catch (const JsonError& error) {
      EXPECT_EQ(error.what(), malformed.error);
    }
  }
}

}  // namespace
}  // namespace velkor
