#pragma once

#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/type_key.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// The members of a JSON object for readers that go on whatever they find: a missing key or a value of the wrong kind
/// writes an error line and gives the default. Keys are texts or values of a named enumeration, and match exactly.
class SafeDictionary {
 public:
  class Key {
   public:
    Key(std::string_view name) : name_(name) {}    // NOLINT
    Key(const std::string& name) : name_(name) {}  // NOLINT
    Key(const char* name) : name_(name) {}         // NOLINT
    template <NamedEnum T>
    Key(T value) : name_(EnumName(value)) {}  // NOLINT
    std::string_view Name() const { return name_; }

   private:
    std::string_view name_;
  };

  SafeDictionary() = default;
  /// Anything but an object counts as an empty one.
  explicit SafeDictionary(Json members) : members_(members.IsObject() ? std::move(members) : Json::Object()) {}

  int32_t GetInt(Key key) const;  // fractions are rounded, halves to even
  bool GetBool(Key key) const;
  float GetFloat(Key key) const;
  std::string GetString(Key key) const;
  template <NamedEnum T>
  T GetEnum(Key key) const {
    return Get<T>(key, TypeName<T>(), EnumName(T{}), [](const Json& value) {
      if (const auto found = ParseEnum<T>(ToString(value))) return *found;
      throw JsonError("Requested value '" + ToString(value) + "' was not found.");
    });
  }
  /// Empty, and silent, for a missing key.
  std::optional<std::string> TryGetStringOrDefault(Key key) const;

  /// All values as `GetString` gives them, in document order.
  std::vector<std::pair<std::string, std::string>> GetKeyValuesAsStrings() const;
  const Json& GetKeyValues() const { return members_; }

 private:
  /// `convert` throws a `JsonError` when it can't.
  template <class T, class Convert>
  T Get(Key key, std::string_view typeName, std::string_view defaultText, Convert convert) const {
    const Json& value = Find(key);
    if (value.IsMissing()) {
      LogUnknown(key, typeName, defaultText);
      return T{};
    }
    try {
      return convert(value);
    } catch (const JsonError& error) {
      LogFailure(key, typeName, defaultText, error);
      return T{};
    }
  }
  const Json& Find(Key key) const;
  static std::string ToString(const Json& value);
  static void LogUnknown(Key key, std::string_view typeName, std::string_view defaultText);
  static void LogFailure(Key key, std::string_view typeName, std::string_view defaultText, const JsonError& error);

  Json members_;
};

}  // namespace velkor
