/*
 * Reads JSON numbers into integer members through `AsRounded`, both plain and optional, and checks
 * rounding, range and null.
 */
#include "base/reflect/fields.h"
#include "base/reflect/member_forms.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct Counts {
  int32_t small = 0;
  std::optional<int64_t> large;
};
void Describe(Fields& f, Counts& c) { f("Small", c.small, AsRounded)("Large", c.large, AsRounded); }

TEST(RoundedFormTest, RoundsHalvesToEvenAndKeepsTheRange) {
  const auto read = [](const char* key, const char* value) {
    return Read<Counts>(Json::Object({{key, Json::Parse(value)}}));
  };
  // Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4.
  const std::pair<const char*, int> cases[] = {{"2.5", 2}, {"3.5", 4}, {"-2.6", -3}, {"\"12\"", 12}, {"null", 0}};
  for (const auto& [json, expected] : cases) EXPECT_EQ(read("Small", json).small, expected) << json;
  EXPECT_EQ(read("Large", "3000000000.7").large, 3'000'000'001);
  EXPECT_EQ(read("Large", "null").large, std::nullopt);
  // The first is too large for 32 bits, though `large` takes it; text must hold a whole number, so
  // `"12"` passes and `"2.5"` doesn't.
  for (const char* json : {"3000000000.7", "\"2.5\"", "[]"}) EXPECT_THROW(read("Small", json), JsonError) << json;
}

}  // namespace
}  // namespace velkor
