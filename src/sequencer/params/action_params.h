#pragma once

#include "base/json/json.h"
#include "base/reflect/fields.h"
#include "sequencer/forward.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// A scene object that configuration names. It is looked up anew each time, so it may appear later.
class TargetGameObject {
 public:
  TargetGameObject() = default;
  TargetGameObject(const ViewLookup& views, std::string path) : views_(&views), path_(std::move(path)) {}

  /// Throws `ViewNotFoundException` when there is no such object.
  GameObject& Get() const;
  /// Null when there is no such object.
  GameObject* TryGet() const;
  const std::string& Path() const { return path_; }
  /// Whether the configuration names one.
  explicit operator bool() const { return views_; }
  bool operator==(const TargetGameObject&) const = default;

 private:
  const ViewLookup* views_ = nullptr;
  std::string path_;
};

/// The "MethodParams" of one execution, with the values that the event brought in place of expressions. Copies are
/// cheap.
class ActionParams {
 public:
  ActionParams(Json values, const ViewLookup& views) : values_(std::move(values)), views_(&views) {}

  /// As a record that lists its fields in a `Describe` function.
  template <class T>
  T Read() const {
    T record{};
    ReadTo(&record, kFieldType<T>);
    return record;
  }
  const Json& Values() const { return values_; }
  const ViewLookup& Views() const { return *views_; }

 private:
  void ReadTo(void* record, const FieldType& type) const;

  Json values_;
  const ViewLookup* views_;
};

/// Base of the records of actions that work on scene objects: one under "Target", others under "Targets".
struct TargetsParams {
  std::vector<TargetGameObject> targets;
};
void Describe(Fields& f, TargetsParams& p);

}  // namespace velkor::sequencer

namespace velkor {

template <>
struct JsonForm<sequencer::TargetGameObject> {
  static void Read(FieldContext& context, const Json& json, sequencer::TargetGameObject& target);
  static Json Write(FieldContext& context, const sequencer::TargetGameObject& target);
};

}  // namespace velkor
