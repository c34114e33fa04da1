/*
 * Binds the shared parameter groups of actions to their json keys and converts the values that
 * come in more than one form. Vectors of tweens are settled while reading, by AsTweenValue.
 * Animator values stay text until a getter of MecanimProperties asks for a type, and a RandomFloat
 * keeps its numbers until GetValue picks one. Bad input for these two therefore shows up when the
 * action uses the value, as an InvalidMethodParamsException.
 */
#include "sequencer/params/action_records.h"

#include "base/random.h"
#include "base/text/number_format.h"
#include "engine/templates/fields.h"
#include "sequencer/params/param_values.h"

#include <fmt/format.h>

#include <array>

namespace velkor::sequencer {

namespace {

/// { "x": 0, "y": 320 }, or { "Value": … } with "(0, 320, 0)" or what the event brought.
struct AsTweenValue {
  static void Read(FieldContext& context, const Json& json, Vector3& vector) {
    // An object without "Value" yields an empty value here, and the object itself is then read as
    // the vector below. So {"x": 0, "y": 320} and {"Value": {"x": 0, "y": 320}} give the same
    // result.
    const Json& value = json.IsObject() ? json["Value"] : json;
    if (value.IsText()) {
      vector = Parse(value.AsText());
    } else {
      JsonForm<Vector3>::Read(context, value ? value : json, vector);
    }
  }
  static Json Write(FieldContext&, const Vector3& v) { return Json::Object({{"x", v.x}, {"y", v.y}, {"z", v.z}}); }

 private:
  static Vector3 Parse(std::string_view text) {
    std::array<float, 3> numbers{};
    std::string_view rest = text;
    for (float& number : numbers) {
      const size_t end = rest.find(',');
      std::string part(rest.substr(0, end));
      // Brackets are dropped wherever they stand: "(0, 320, 0)" is cut into "(0", " 320" and "
      // 0)", which leaves the numbers 0, 320 and 0.
      std::erase_if(part, [](char c) { return c == '(' || c == ')'; });
      const auto value = ParseNumber(part);
      if (!value) throw JsonError(fmt::format("expected \"(x, y, z)\", found \"{}\"", text));
      number = static_cast<float>(value->ToDouble());
      // After the last comma the rest must become empty. Adding 1 to npos would wrap to 0 and
      // leave the text in place, so that "5" would be read as three fives.
      rest.remove_prefix(end == rest.npos ? rest.size() : end + 1);
    }
    return {numbers[0], numbers[1], numbers[2]};
  }
};

// The result type is whatever `read` returns, so a missing value becomes that type's zero: 0,
// false or 0.0. Only a JsonError is translated; other exceptions pass through.
template <class Read>
auto Convert(const std::optional<std::string>& value, std::string_view type, Read read) -> decltype(read(Json())) {
  if (!value) return {};
  try {
    return read(Json(*value));
  } catch (const JsonError&) {
    throw InvalidMethodParamsException(fmt::format("Could not convert Mecanim Value {} to {}.", *value, type));
  }
}

}  // namespace

void Describe(Fields& f, ArgsParams& p) { f("Args", p.args); }
void Describe(Fields& f, RecentWinnersParams& p) { f("Args", p.args)("Id", p.id); }

void Describe(Fields& f, ParentParams& p) { f("Parent", p.parent); }

void Describe(Fields& f, TweenProperties& p) {
  f("StartValue", p.startValue, AsTweenValue())("TargetValue", p.targetValue, AsTweenValue());
  f("EaseType", p.easeType)("IsRelative", p.isRelative);
  f("UseLocalPosition", p.useLocalPosition)("UseLocalRotation", p.useLocalRotation);
}

void Describe(Fields& f, ParametricOffset& p) { f("Parameter", p.parameter)("Offset", p.offset, AsTweenValue()); }

void Describe(Fields& f, SplineProperties& p) {
  f("StartControlPoint", p.startControlPoint)("EndControlPoint", p.endControlPoint)("ControlPoints", p.controlPoints);
  f("IsRelativeToMagnitude", p.isRelativeToMagnitude);
}

void Describe(Fields& f, PositionTweenProperties& p) {
  // The cast selects the overload of the base, whose keys stand beside the ones below; without it
  // the call would recurse.
  Describe(f, static_cast<TweenProperties&>(p));
  f("Speed", p.speed)("Spline", p.spline);
  f("StartTransform", p.startTransform)("TargetTransform", p.targetTransform);
}

void Describe(Fields& f, ShakeProperties& p) {
  f("Amplitude", p.amplitude)("Rotation", p.rotation)("Frequency", p.frequency);
  f("Randomness", p.randomness)("Damping", p.damping);
}

void Describe(Fields& f, TextProperties& p) { f("Key", p.key)("Text", p.text)("Args", p.args); }

void Describe(Fields& f, MecanimProperties& p) { f("Id", p.id)("Value", p.value)("CompleteState", p.completeState); }

void Describe(Fields& f, ParticleSystemProperties& p) { f("EmissionRate", p.emissionRate)("StartDelay", p.startDelay); }

int MecanimProperties::GetIntValue() const {
  return Convert(value, "an Integer", [](const Json& json) { return json.AsInt(); });
}
bool MecanimProperties::GetBoolValue() const {
  return Convert(value, "a Boolean", [](const Json& json) { return json.AsBool(); });
}
float MecanimProperties::GetFloatValue() const {
  return Convert(value, "a Float", [](const Json& json) { return static_cast<float>(json.AsDouble()); });
}

float RandomFloat::GetValue(Random& random) const {
  // A single number is returned without drawing from `random`. An empty range, which is also the
  // default, ends in the exception.
  if (range.size() == 1) return range[0];
  if (range.size() == 2) return random.Between(range[0], range[1]);
  throw InvalidMethodParamsException("RandomFloat expects 1 or 2 args only.");
}

}  // namespace velkor::sequencer

namespace velkor {

void JsonForm<sequencer::RandomFloat>::Read(FieldContext&, const Json& json, sequencer::RandomFloat& value) {
  // A bare number is wrapped first, so 2 and [2] both give a range of one. The count isn't checked
  // here but in GetValue.
  value.range = velkor::Read<std::vector<float>>(json.IsNumber() ? Json::Array({json}) : json);
}
Json JsonForm<sequencer::RandomFloat>::Write(FieldContext&, const sequencer::RandomFloat& value) {
  // Always an array, even if a bare number was read.
  return velkor::Write(value.range);
}

}  // namespace velkor
