/*
 * Reads and writes points in time and time spans as JSON text. Both readers pass the parsed
 * optional through Expect, which hands out its value or throws an error naming what was expected
 * and found.
 */
#include "base/date_time.h"
#include "base/json.h"

#include <fmt/format.h>

namespace velkor {
namespace {

template <class T>
T Expect(const std::optional<T>& value, const Json& json, std::string_view expected) {
  if (!value) throw JsonError(fmt::format("expected {}, found {}", expected, json.Describe()));
  return *value;
}

}  // namespace

void JsonForm<DateTime>::Read(FieldContext&, const Json& json, DateTime& value) {
  // Assigned only after Expect returns, so failed parsing leaves the target unchanged.
  value = Expect(DateTime::Parse(json.AsText()), json, "a date and time");
}

Json JsonForm<DateTime>::Write(FieldContext&, const DateTime& value) { return value.ToIso(); }

void JsonForm<TimeSpan>::Read(FieldContext&, const Json& json, TimeSpan& value) {
  value = Expect(ParseTimeSpan(json.AsText()), json, "a time span such as 1.00:00:00");
}

Json JsonForm<TimeSpan>::Write(FieldContext&, TimeSpan value) { return ToText(value); }

}  // namespace velkor
