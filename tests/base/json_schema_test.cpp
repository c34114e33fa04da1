/*
 * Checks documents against a schema and compares the complaints, each led by the path of the place
 * at fault. A schema with an unknown rule or type must throw, so that no rule is silently ignored.
 */
#include "base/json/json_schema.h"

#include "base/json/json.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(JsonSchema, NamesEachPlaceThatBreaksIt) {
  const Json schema = Json::Parse(R"({
    "type": "object", "required": ["Name"], "additionalProperties": false,
    "properties": {
      "Name": {"type": "string", "minLength": 1},
      "Kind": {"enum": ["Wheel", 2]},
      "Sizes": {"type": "object", "additionalProperties": {"type": "number", "minimum": 0.5}}
    }})");
  // Limits are inclusive, and `2.0` equals the listed `2`.
  EXPECT_THAT(CheckSchema(schema, Json::Parse(R"({"Name": "a", "Kind": 2.0, "Sizes": {"x": 0.5}})")), IsEmpty());
  // The missing member comes first, then the others in the document's order.
  EXPECT_THAT(CheckSchema(schema, Json::Parse(R"({"Kind": "wheel", "Sizes": {"x": 0.4, "y": "1"}, "Other": null})")),
              ElementsAre("Name: is missing", R"(Kind: expected one of ["Wheel",2], found text "wheel")",
                          "Sizes.x: must be at least 0.5", R"(Sizes.y: expected number, found text "1")",
                          "Other: isn't known"));
  // The root has no path to put in front, and a wrong type hides the missing `Name`.
  EXPECT_THAT(CheckSchema(schema, Json::Parse("[]")), ElementsAre("expected object, found an array"));
}

TEST(JsonSchema, RefusesRulesThatItWouldNotCheck) {
  EXPECT_THROW(CheckSchema(Json::Parse(R"({"pattern": "a+"})"), "a"), JsonError);
  EXPECT_THROW(CheckSchema(Json::Parse(R"({"type": "float"})"), "a"), JsonError);
}

}  // namespace
}  // namespace velkor
