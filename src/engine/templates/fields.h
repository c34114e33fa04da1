#pragma once

#include "base/color.h"
#include "base/reflect/fields.h"
#include "engine/scene/game_object.h"

#include <string>
#include <string_view>
#include <type_traits>

/// What components need to list their fields: see `Component`.

namespace velkor {

/// Goes with every field of a component while a template is read.
class TemplateContext : public FieldContext {
 public:
  /// By slash path from the top of the file, "." being the top itself. Throws a `JsonError` when there is none.
  virtual GameObject& FindObject(std::string_view path) = 0;
  /// Null when there is none.
  virtual Shared<RefCounted> LoadResource(TypeKey type, std::string_view path) = 0;

  static TemplateContext& From(FieldContext& context);
};

namespace detail {

/// Only while a tree is copied: the copy of one of its components.
Component* CopyOf(const Component& original);
[[noreturn]] void FailAsMissing(std::string_view type, std::string_view path);

}  // namespace detail

/// To a scene object, or to its component of the field's type. Copies refer to their own objects where the original
/// referred to its own.
template <class T>
struct JsonForm<Ref<T>> {
  static void Read(FieldContext& context, const Json& json, Ref<T>& value) {
    GameObject& object = TemplateContext::From(context).FindObject(json.AsText());
    if constexpr (std::is_same_v<T, GameObject>) {
      value = object;
    } else {
      value = object.GetComponent<T>();
      if (!value) detail::FailAsMissing(TypeName<T>(), json.AsText());
    }
  }
  static Json Write(FieldContext&, const Ref<T>& value) {
    const GameObject* object = ObjectOf(value.Get());
    return object ? Json(object->Path()) : Json(nullptr);
  }
  static void Copy(FieldContext&, const Ref<T>& from, Ref<T>& to) {
    T* target = from.Get();
    to = target;
    if (!target) return;
    if constexpr (std::is_same_v<T, GameObject>) {
      if (GameObject* copy = detail::CopyOf(*target)) to = copy;
    } else {
      if (Component* copy = detail::CopyOf(*AsComponent(target))) to = ComponentAs<T>(*copy);
    }
  }

 private:
  static const Component* AsComponent(const T* target) {
    if constexpr (std::is_base_of_v<Component, T>) {
      return target;
    } else {
      return dynamic_cast<const Component*>(target);
    }
  }
  static const GameObject* ObjectOf(const T* target) {
    if constexpr (std::is_same_v<T, GameObject>) {
      return target;
    } else {
      return target ? &AsComponent(target)->Object() : nullptr;
    }
  }
};

/// A resource, by its path without extension. Copies share it.
template <class T>
  requires std::is_base_of_v<RefCounted, T>
struct JsonForm<Shared<T>> {
  static constexpr bool kReadsNull = true;
  static void Read(FieldContext& context, const Json& json, Shared<T>& value) {
    value = {};
    if (!json) return;
    Shared<RefCounted> resource = TemplateContext::From(context).LoadResource(KeyOf<T>(), json.AsText());
    if (!resource) detail::FailAsMissing(TypeName<T>(), json.AsText());
    value = Shared<T>(static_cast<T*>(resource.Get()));
  }
  static Json Write(FieldContext&, const Shared<T>&) { return nullptr; }
};

/// [x, y]
template <>
struct JsonForm<Vector2> {
  static void Read(FieldContext& context, const Json& json, Vector2& value);
  static Json Write(FieldContext& context, Vector2 value);
};

/// [x, y] or [x, y, z]; also read from an object with x, y and z, where absent ones are 0.
template <>
struct JsonForm<Vector3> {
  static void Read(FieldContext& context, const Json& json, Vector3& value);
  static Json Write(FieldContext& context, Vector3 value);
};

/// [x, y, width, height]
template <>
struct JsonForm<Rectangle> {
  static void Read(FieldContext& context, const Json& json, Rectangle& value);
  static Json Write(FieldContext& context, const Rectangle& value);
};

/// A method that a template names: `f("Target", …)("Message", …)` of a button, an event of an animation. List it with
/// `Describe(f, button.click_)`.
struct MessageCall {
  Ref<GameObject> target;
  std::string message;

  explicit operator bool() const { return target && !message.empty(); }
  void Send() const;
  void Send(const Json& argument) const;
};
void Describe(Fields& f, MessageCall& call);

}  // namespace velkor
