#pragma once

#include "base/json/json.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::analytics {

/// A JSON object as text, member by member. Events are many, and building a tree first takes twice as long.
class ObjectText {
 public:
  /// Keys must need no escapes.
  ObjectText& Add(std::string_view key, const Json& value) { return AddText(key, value.ToText()); }
  ObjectText& AddText(std::string_view key, std::string_view json) {
    text_ += text_.empty() ? "{\"" : ",\"";
    text_.append(key).append("\":").append(json);
    return *this;
  }
  std::string Take() { return text_.empty() ? "{}" : std::exchange(text_, {}) + "}"; }

 private:
  std::string text_;
};

}  // namespace velkor::analytics
