#pragma once

#include "base/reflect/json_forms.h"
#include "engine/animation/ease.h"
#include "engine/math.h"

#include <algorithm>
#include <cstddef>
#include <vector>

namespace velkor {

/// A value that changes over time. In JSON a list of times and values, each with the ease on the way to it if that
/// isn't linear: [[0, 1], [0.5, 2, "BackOut"]]. Two keys of one time make a jump.
template <class T>
struct Curve {
  struct Key {
    float time = 0;
    T value{};
    Ease ease = Ease::Linear;
  };
  std::vector<Key> keys;  // by time

  /// The last key that has been reached, or the first one. There must be one.
  const Key& Reached(float time) const {
    auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    return next == keys.begin() ? *next : next[-1];
  }
  T At(float time) const {
    if (keys.empty()) return {};
    const Key& from = Reached(time);
    if (time <= from.time || &from == &keys.back()) return from.value;
    const Key& to = *(&from + 1);
    return Lerp(from.value, to.value, Apply(to.ease, (time - from.time) / (to.time - from.time)));
  }
};

/// Reads the time and the ease of a key, and answers its value.
template <class Key>
const Json& ReadKey(const Json& json, const std::vector<Key>& before, Key& key) {
  if (!json.IsArray() || json.Size() < 2 || json.Size() > 3) throw JsonError("expected a time, a value and an ease");
  key.time = static_cast<float>(json[0].AsDouble());
  if (!before.empty() && key.time < before.back().time) throw JsonError("comes before the one above it");
  FieldContext context;
  kFieldType<Ease>.Read(context, json[2], &key.ease);
  return json[1];
}

template <class T>
struct JsonForm<Curve<T>> {
  static void Read(FieldContext& context, const Json& json, Curve<T>& curve) {
    curve.keys.clear();
    for (const Json& item : json.Items()) {
      typename Curve<T>::Key key;
      kFieldType<T>.Read(context, ReadKey(item, curve.keys, key), &key.value);
      curve.keys.push_back(key);
    }
  }
  static Json Write(FieldContext& context, const Curve<T>& curve) {
    Json json = Json::Array();
    for (const auto& key : curve.keys) {
      json.Append(Json::Array({key.time, kFieldType<T>.Write(context, &key.value), EnumName(key.ease)}));
    }
    return json;
  }
};

}  // namespace velkor
