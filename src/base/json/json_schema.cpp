/*
 * Checks a value against a schema and collects a message for each broken rule instead of stopping
 * at the first. Visit tests one value and, through VisitMembers, goes down into the members of
 * objects with the schema that applies to each; the path grows on the way, so messages can name
 * the place. Mistakes in the schema itself are thrown, unlike those in the value.
 */
#include "base/json/json_schema.h"

#include "base/json/json.h"

namespace velkor {

namespace {

bool HasType(const Json& value, std::string_view type) {
  if (type == "string") return value.IsText();
  if (type == "number") return value.IsNumber();
  if (type == "boolean") return value.IsBool();
  if (type == "object") return value.IsObject();
  if (type == "array") return value.IsArray();
  // Reached for types that JSON Schema knows but this check doesn't, such as "integer".
  throw JsonError(fmt::format("A schema names the unknown type \"{}\"", type));
}

class SchemaCheck {
 public:
  void Visit(const Json& schema, const Json& value, const std::string& path) {
    const Json& type = schema["type"];
    if (type && !HasType(value, type.AsText())) {
      // Ends here, since the other rules would read the value as a type that it isn't.
      return Report(path, fmt::format("expected {}, found {}", type.AsText(), value.Describe()));
    }
    // Goes through the schema's keywords and not a fixed list of rules, so that an unknown one is
    // noticed.
    for (const auto& [keyword, rule] : schema.Members()) {
      if (keyword == "enum") {
        CheckChoice(rule, value, path);
      } else if (keyword == "minLength") {
        if (value.AsText().size() < static_cast<size_t>(rule.AsInt()))
          Report(path, fmt::format("is shorter than {}", rule.ToText()));
      } else if (keyword == "minimum") {
        if (value.AsDouble() < rule.AsDouble()) Report(path, fmt::format("must be at least {}", rule.ToText()));
      } else if (keyword == "required") {
        for (const Json& key : rule.Items()) {
          // A member that is null counts as present; the path is that of the absent member, such
          // as "window.width".
          if (!Has(value, key.AsText())) Report(Join(path, key.AsText()), "is missing");
        }
      } else if (keyword == "properties" || keyword == "additionalProperties") {
        // see below
      } else if (keyword != "type" && keyword != "title" && keyword != "description" && keyword != "$schema") {
        throw JsonError(fmt::format("A schema uses the unknown keyword \"{}\"", keyword));
      }
    }
    // After the loop, because the two keywords passed over above must be looked at together: which
    // members are additional depends on the properties.
    if (value.IsObject()) VisitMembers(schema, value, path);
  }

  std::vector<std::string> TakeMessages() { return std::move(messages_); }

 private:
  void VisitMembers(const Json& schema, const Json& value, const std::string& path) {
    const Json& others = schema["additionalProperties"];
    for (const auto& [key, member] : value.Members()) {
      // A schema of the member's own goes before the one for additional members.
      if (const Json& own = schema["properties"][key]) {
        Visit(own, member, Join(path, key));
      } else if (others.IsObject()) {
        // Here additionalProperties is itself a schema, for all members not listed.
        Visit(others, member, Join(path, key));
      } else if (!others.AsBool(true)) {
        // Without the keyword, unlisted members are allowed.
        Report(Join(path, key), "isn't known");
      }
    }
  }
  void CheckChoice(const Json& choices, const Json& value, const std::string& path) {
    for (const Json& choice : choices.Items()) {
      if (choice == value) return;
    }
    Report(path, fmt::format("expected one of {}, found {}", choices.ToText(), value.Describe()));
  }

  static bool Has(const Json& object, std::string_view key) { return !object[key].IsMissing(); }
  static std::string Join(const std::string& path, std::string_view key) {
    return path.empty() ? std::string(key) : fmt::format("{}.{}", path, key);
  }
  void Report(const std::string& path, std::string_view what) {
    // The root has an empty path, and its message then stands without a prefix.
    messages_.push_back(path.empty() ? std::string(what) : fmt::format("{}: {}", path, what));
  }

  std::vector<std::string> messages_;
};

}  // namespace

std::vector<std::string> CheckSchema(const Json& schema, const Json& value) {
  SchemaCheck check;
  check.Visit(schema, value, {});
  return check.TakeMessages();
}

}  // namespace velkor
