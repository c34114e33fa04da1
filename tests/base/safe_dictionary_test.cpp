/*
 * Reads typed values by key from a JSON object through getters that don't throw: what can't be
 * converted is logged and replaced by a default. The first half expects no log line at all, the
 * second exactly one for each failing call. `Take` empties the capture, so each call has to be
 * followed by its own check.
 */
#include "base/reflect/safe_dictionary.h"

#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor::tests {

// `None` is what `GetEnum` falls back to.
enum class Reel { None, First, Second };
ENUM_NAMES(Reel, None, First, Second)

TEST(SafeDictionary, ConvertsOrLogsAndGivesTheDefault) {
  const SafeDictionary values(Json::Parse(
      R"({"Half":2.5,"More":3.5,"Text":"12","Huge":3000000000,"Yes":true,"Null":null,"Word":"yes","Loud":"TRUE",)"
      R"("Object":{},"First":"Second","Lower":"second","Price":2.50})"));
  LogCapture capture;
  EXPECT_EQ(values.GetInt("Half"), 2);
  EXPECT_EQ(values.GetInt("More"), 4);
  EXPECT_EQ(values.GetInt("Text"), 12);
  EXPECT_EQ(values.GetInt("Yes"), 1);
  EXPECT_EQ(values.GetInt("Null"), 0);
  EXPECT_TRUE(values.GetBool("Loud"));
  EXPECT_FALSE(values.GetBool("Null"));
  EXPECT_EQ(values.GetFloat("Half"), 2.5f);
  EXPECT_EQ(values.GetString("Yes"), "True");
  // Written from the number's value, so the zero of `2.50` is lost.
  EXPECT_EQ(values.GetString("Price"), "2.5");
  EXPECT_EQ(values.GetString("Null"), "");
  // An enumerator can serve as the key: `Reel::First` finds the member `First`, whose text names
  // the result.
  EXPECT_EQ(values.GetEnum<Reel>(Reel::First), Reel::Second);
  // Keys are matched by exact case here, unlike in `Json`, and this getter reports nothing when
  // one is unknown.
  EXPECT_EQ(values.TryGetStringOrDefault("half"), std::nullopt);
  EXPECT_TRUE(capture.Take().empty());

  const auto expectLine = [&](const std::string& start) {
    const auto lines = capture.Take();
    // Leaves the lambda before `lines[0]` is read if nothing was logged.
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_THAT(lines[0].text, testing::StartsWith("\n" + start));
  };
  EXPECT_EQ(values.GetInt("half"), 0);
  expectLine("Cannot get Int32 because key half is unknown. Returning 0.");
  // An array has no keys, so it is reported like an object without this one.
  EXPECT_EQ(SafeDictionary(Json::Parse("[1]")).GetInt("half"), 0);
  expectLine("Cannot get Int32 because key half is unknown. Returning 0.");
  EXPECT_EQ(values.GetInt("Huge"), 0);
  expectLine("Error converting key Huge to Int32. Returning 0. Message: ");
  EXPECT_FALSE(values.GetBool("Word"));
  expectLine("Error converting key Word to Boolean. Returning False. Message: ");
  EXPECT_EQ(values.GetString("Object"), "");
  expectLine("Error converting key Object to String. Returning . Message: ");
  // Enumerator names are matched by exact case too, although `GetBool` takes `TRUE`.
  EXPECT_EQ(values.GetEnum<Reel>("Lower"), Reel::None);
  expectLine("Error converting key Lower to velkor::tests::Reel. Returning None. Message: ");
}

}  // namespace velkor::tests
