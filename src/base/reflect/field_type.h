#pragma once

#include "base/json/json.h"

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// Goes with one reading, writing or copying to every field. Derive it to give your own forms what they need, such as
/// the scene in which references are looked up.
class FieldContext {
 public:
  FieldContext() = default;
  virtual ~FieldContext() = default;

  bool omitDefaults = false;         // when writing
  std::vector<std::string> missing;  // after reading: paths of required members that weren't there
};

/// How a type is serialized to JSON. Specialise it for a type of your own, or write a struct like it for single
/// members:
///
///   template <> struct JsonForm<Color> {
///     static void Read(FieldContext& context, const Json& json, Color& color);
///     static Json Write(FieldContext& context, const Color& color);
///   };
///
/// It may also have `Copy(context, from, to)` where assignment isn't enough, `IsDefault(value)`, and
/// `kReadsNull = true` to be called for null, which otherwise leaves the value as it is.
template <class T>
struct JsonForm;

/// What can be done with a field whose type only its record knows.
class FieldType {
 public:
  struct Functions {
    void (*read)(FieldContext& context, const Json& json, void* field, const void* details);
    Json (*write)(FieldContext& context, const void* field, const void* details);
    void (*copy)(FieldContext& context, const void* from, void* to, const void* details);
    bool (*isDefault)(const void* field, const void* details);
    bool readsNull = false;
  };

  /// `details` go to the functions, so that lists, say, share theirs.
  constexpr explicit FieldType(const Functions& functions, const void* details = nullptr)
      : functions_(&functions), details_(details) {}

  /// Leaves the field as it is when the value is missing, or null where that isn't a value.
  void Read(FieldContext& context, const Json& json, void* field) const {
    if (json || (json.IsNull() && functions_->readsNull)) functions_->read(context, json, field, details_);
  }
  Json Write(FieldContext& context, const void* field) const { return functions_->write(context, field, details_); }
  void Copy(FieldContext& context, const void* from, void* to) const { functions_->copy(context, from, to, details_); }
  /// Zero, false or empty.
  bool IsDefault(const void* field) const { return functions_->isDefault(field, details_); }

 private:
  const Functions* functions_;
  const void* details_;
};

namespace detail {

template <class Form>
concept ReadsNull = requires { Form::kReadsNull; };

// Defined outside of the class, so that the common types can be compiled once, in fields.cpp.
template <class T, class Form>
struct FunctionsOf {
  static void Read(FieldContext& context, const Json& json, void* field, const void*);
  static Json Write(FieldContext& context, const void* field, const void*);
  static void Copy(FieldContext& context, const void* from, void* to, const void*);
  static bool IsDefault(const void* field, const void*);
  static constexpr FieldType::Functions kAll{&Read, &Write, &Copy, &IsDefault, ReadsNull<Form>};
};

template <class T, class Form>
void FunctionsOf<T, Form>::Read(FieldContext& context, const Json& json, void* field, const void*) {
  Form::Read(context, json, *static_cast<T*>(field));
}

template <class T, class Form>
Json FunctionsOf<T, Form>::Write(FieldContext& context, const void* field, const void*) {
  return Form::Write(context, *static_cast<const T*>(field));
}

template <class T, class Form>
void FunctionsOf<T, Form>::Copy(FieldContext& context, const void* from, void* to, const void*) {
  if constexpr (requires(const T& a, T& b) { Form::Copy(context, a, b); }) {
    Form::Copy(context, *static_cast<const T*>(from), *static_cast<T*>(to));
  } else {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
  }
}

template <class T, class Form>
bool FunctionsOf<T, Form>::IsDefault(const void* field, const void*) {
  const T& value = *static_cast<const T*>(field);
  if constexpr (requires { Form::IsDefault(value); }) {
    return Form::IsDefault(value);
  } else if constexpr (std::equality_comparable<T> && std::default_initializable<T>) {
    return value == T();
  } else {
    return false;
  }
}

template <class T, class Form>
constexpr FieldType FieldTypeOf() {
  if constexpr (requires { Form::kType; }) {
    return Form::kType;
  } else {
    return FieldType(FunctionsOf<T, Form>::kAll);
  }
}

}  // namespace detail

template <class T, class Form = JsonForm<T>>
inline constexpr FieldType kFieldType = detail::FieldTypeOf<T, Form>();

}  // namespace velkor
