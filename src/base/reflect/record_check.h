#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// While it exists, collects what records read on this thread find in their JSON, at any depth: keys that they don't
/// list, values that break the rules of their fields, and names. For checkers: the program itself ignores all that.
///
///   RecordCheck check;
///   Read<TransformParams>(json);
///   for (const RecordCheck::Mistake& mistake : check.mistakes) …  // at "PositionProperty.TargetValu"
struct RecordCheck {
  struct Mistake {
    std::string path;
    std::string message;    // names a similar key, if there is one
    bool isRepeat = false;  // of an entry that its list has already
  };
  /// A field that defines or uses one, by the rules in field_rules.h.
  struct Name {
    enum Role : uint8_t { Use, Definition, GlobalDefinition };

    std::string path;
    std::string_view kind;
    std::string text;
    Role role;
  };

  RecordCheck();
  ~RecordCheck();
  RecordCheck(const RecordCheck&) = delete;
  RecordCheck& operator=(const RecordCheck&) = delete;

  /// The innermost one on this thread; null when nobody collects.
  static RecordCheck* Current();

  /// `known` are the keys that the record lists.
  void AddUnknownKey(std::string_view key, const std::vector<std::string_view>& known);
  /// Takes over what another one has found at that place.
  void Add(std::string_view place, const RecordCheck& inner);

  std::vector<Mistake> mistakes;
  std::vector<Name> names;

 private:
  RecordCheck* outer_;
};

}  // namespace velkor
