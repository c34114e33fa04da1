/*
 * Reads action parameters from JSON and applies event overlays, checking accepted forms, defaults
 * and what absent values turn into.
 */
#include "sequencer/params/action_records.h"

#include "sequencer/params/event_params_overlays.h"
#include "sequencer/params/param_values.h"

#include <gmock/gmock.h>

namespace velkor::sequencer {
namespace {

// The same vector in four spellings. A coordinate left out of an object is 0, so the first form
// needs no x.
TEST(ActionRecordsTest, TweenValuesHaveSeveralForms) {
  const Vector3 wanted(0, 320, -1.5f);
  for (const Json& value : {Json::Parse(R"({"y": 320, "z": -1.5})"), Json::Object({{"Value", "(0, 320, -1.5)"}}),
                            Json::Object({{"Value", "0,320,-1.5"}}), Json::Parse(R"({"Value": [0, 320, -1.5]})")}) {
    const auto tween = Read<TweenProperties>(Json::Object({{"TargetValue", value}}));
    EXPECT_EQ(tween.targetValue, wanted) << value;
    EXPECT_FALSE(tween.startValue);
    EXPECT_TRUE(tween.useLocalPosition);
  }
  EXPECT_THROW(Read<TweenProperties>(Json::Object({{"TargetValue", "(1, 2)"}})), JsonError);
}

TEST(ActionRecordsTest, AnimatorValuesNameWhatTheyAreNot) {
  MecanimProperties parameter{.id = "Show", .value = "true", .completeState = {}};
  EXPECT_TRUE(parameter.GetBoolValue());
  EXPECT_THROW(parameter.GetIntValue(), InvalidMethodParamsException);
  // A missing value counts as 0, whereas one of the wrong kind throws.
  parameter.value.reset();
  EXPECT_EQ(parameter.GetFloatValue(), 0);
}

// The overlay writes the members it was not given as well: "Hard" is cleared because the overlay
// names no difficulty.
TEST(EventParamsOverlayTest, AnAbsentMemberClearsTheValue) {
  EventParams params;
  params.difficultyId = "Hard";
  const EventParamsOverlay overlay = ZoneCompleteEventParamsOverlay{.zoneId = "Moor"};
  overlay(params);
  EXPECT_EQ(params.zoneId, "Moor");
  EXPECT_FALSE(params.difficultyId);
}

}  // namespace
}  // namespace velkor::sequencer
