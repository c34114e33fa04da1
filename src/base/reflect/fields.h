#pragma once

#include "base/json/json.h"
#include "base/reflect/json_forms.h"
#include "base/reflect/message.h"

#include <cstddef>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

/// Receives the fields of a record or component, which are listed once, beside its other code, base class first and
/// without conditions:
///
///   void Describe(Fields& f, WinLine& w) { f("LineId", w.lineId)("Cells", w.cells)("Win", w.win); }
///
/// Reading, writing, copying and the list of known keys all come from that list. Declare the function beside the
/// record where other files need it.
class Fields {
 public:
  template <class T>
  Fields& operator()(std::string_view key, T& field) {
    Add(key, &field, kFieldType<T>);
    return *this;
  }
  /// With a JSON form for this member only: `f("IsLocked", v.isLocked, AsZeroOrOne)`, see member_forms.h.
  template <class T, class Form>
  Fields& operator()(std::string_view key, T& field, const Form&) {
    Add(key, &field, detail::kMemberType<T, Form>);
    return *this;
  }
  /// A member that a document should have, as the content check says. See also `FieldContext::missing`.
  template <class T>
  Fields& Required(std::string_view key, T& field) {
    Add(key, &field, kFieldType<T>, true);
    return *this;
  }
  /// A method that templates can call by name.
  template <class Target, class... Argument>
  Fields& Message(std::string_view name, void (Target::*method)(Argument...)) {
    AddMessage(name, velkor::Message(method));
    return *this;
  }

 private:
  friend class FieldVisitor;
  Fields() = default;
  // Not inline: there are thousands of fields.
  void Add(std::string_view key, void* place, const FieldType& type, bool required = false);
  void AddMessage(std::string_view name, const velkor::Message& message);
};

/// Base of those that go through the fields of a record: pass one to `Describe`.
class FieldVisitor : public Fields {
 protected:
  struct Field {
    std::string_view key;
    void* place;
    const FieldType* type;
    bool required;
  };

  ~FieldVisitor() = default;
  virtual void OnField(const Field& field) = 0;
  virtual void OnMessage(std::string_view /*name*/, const velkor::Message& /*message*/) {}

 private:
  friend class Fields;
};

/// Members that the JSON lacks or that are null leave their fields as they are. Keys match exactly, or else without
/// regard to case; unknown ones are ignored. Errors are `JsonError`s that name the path.
template <class T>
void ReadInto(const Json& json, T& record, FieldContext& context) {
  kFieldType<T>.Read(context, json, &record);
}
template <class T>
void ReadInto(const Json& json, T& record) {
  FieldContext context;
  ReadInto(json, record, context);
}
template <class T>
T Read(const Json& json) {
  T record{};
  ReadInto(json, record);
  return record;
}

template <class T>
Json Write(const T& record, FieldContext& context) {
  return kFieldType<T>.Write(context, &record);
}
template <class T>
Json Write(const T& record) {
  FieldContext context;
  return Write(record, context);
}
/// Without the members that are null, zero, false or empty.
template <class T>
Json WriteWithoutDefaults(const T& record) {
  FieldContext context;
  context.omitDefaults = true;
  return Write(record, context);
}

/// Copies what `Describe` lists, and leaves the rest of the target as it is.
template <class T>
void CopyFields(const T& from, T& to, FieldContext& context) {
  kFieldType<T>.Copy(context, &from, &to);
}

/// The keys that `Describe` lists for the record.
template <class T>
std::vector<std::string_view> KeysOf(const T& record) {
  return detail::KeysOf(&record, detail::kRecordType<T>);
}

template <class Target, class... Argument>
void Message::CallMethod(const std::byte* stored, MessageTarget& target, const Json& argument) {
  void (Target::*method)(Argument...);
  std::memcpy(&method, stored, sizeof method);
  (static_cast<Target&>(target).*method)(Read<std::remove_cvref_t<Argument>>(argument)...);
}

}  // namespace velkor
