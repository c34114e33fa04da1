/*
 * Finds members of a JSON object by name and converts them leniently. Each typed getter passes
 * `Get` a conversion that throws a `JsonError` on failure; `Get` catches it, logs it and returns
 * T{}. The default text that goes along is only for the log line, so it has to agree with T{}.
 */
#include "base/reflect/safe_dictionary.h"

#include "base/log/static_logger.h"

#include <cmath>
#include <limits>

namespace velkor {

namespace {

// `Find` returns a reference, so its answer for an absent key must outlive the call. Missing
// differs from null, which is a value that is present.
constexpr Json kMissing;

/// Null is 0, true is 1.
double ToNumber(const Json& value) {
  if (value.IsNull()) return 0;
  return value.IsBool() ? value.AsBool() : value.AsDouble();
}

int32_t ToInt(const Json& value) {
  if (value.IsText()) return value.AsInt();  // must be whole
  // Halves go to even in the default rounding mode: 2.5 gives 2 and 3.5 gives 4.
  const double rounded = std::nearbyint(ToNumber(value));
  // Converting a double beyond the range of int32_t is undefined, so such values don't reach the
  // cast below.
  if (std::abs(rounded) > std::numeric_limits<int32_t>::max()) return value.AsInt();  // the smallest, or an error
  return static_cast<int32_t>(rounded);
}

}  // namespace

// Walks the members in order. The result refers into this dictionary and is valid no longer than
// it.
const Json& SafeDictionary::Find(Key key) const {
  for (const auto& [name, value] : members_.Members()) {
    if (name == key.Name()) return value;
  }
  return kMissing;
}

int32_t SafeDictionary::GetInt(Key key) const { return Get<int32_t>(key, "Int32", "0", ToInt); }

bool SafeDictionary::GetBool(Key key) const {
  // Null is tested first, so it gives false without an error line.
  return Get<bool>(key, "Boolean", "False", [](const Json& value) { return !value.IsNull() && value.AsBool(); });
}

float SafeDictionary::GetFloat(Key key) const {
  return Get<float>(key, "Single", "0", [](const Json& value) { return static_cast<float>(ToNumber(value)); });
}

std::string SafeDictionary::GetString(Key key) const { return Get<std::string>(key, "String", "", ToString); }

std::optional<std::string> SafeDictionary::TryGetStringOrDefault(Key key) const {
  // Asking before `GetString` keeps the log silent. A key whose value is null is present and gives
  // an empty text, not nullopt.
  if (Find(key).IsMissing()) return std::nullopt;
  return GetString(key);
}

std::vector<std::pair<std::string, std::string>> SafeDictionary::GetKeyValuesAsStrings() const {
  std::vector<std::pair<std::string, std::string>> all;
  // Each key is looked up again from the start. A value that can't be converted gets an error line
  // and an empty text, and the list goes on.
  for (const auto& [key, value] : members_.Members()) all.emplace_back(key, GetString(key));
  return all;
}

std::string SafeDictionary::ToString(const Json& value) {
  if (value.IsNull()) return {};
  if (value.IsBool()) return value.AsBool() ? "True" : "False";
  // Whole numbers keep their digits as they are, since a double can't hold every integer above
  // 2^53.
  const std::string_view text = value.AsText();
  // 2.50 and 2.5 are the same number, and so the same text.
  if (value.IsNumber() && text.find_first_of(".eE") != text.npos) return fmt::format("{}", value.AsDouble());
  return std::string(text);
}

void SafeDictionary::LogUnknown(Key key, std::string_view typeName, std::string_view defaultText) {
  QvLog::LogError("Cannot get {0} because key {1} is unknown. Returning {2}.", typeName, key.Name(), defaultText);
}

void SafeDictionary::LogFailure(Key key, std::string_view typeName, std::string_view defaultText,
                                const JsonError& error) {
  QvLog::LogError("Error converting key {0} to {1}. Returning {2}. Message: {3}", key.Name(), typeName, defaultText,
                  error.what());
}

}  // namespace velkor
