/*
 * Builds the object tree of one template file in two passes. ReadObject makes or finds an object,
 * applies its own fields and goes down through ReadChildren, while ReadComponents creates
 * components and only queues their JSON in `unfilled_`. Read then fills the queue, when all
 * objects and components that a reference can name exist. A wrong field doesn't stop either pass:
 * PatientReader collects the errors, and AddMistake notes them with the object's path from `top_`.
 */
#include "engine/templates/template_reader.h"

#include "base/reflect/record_check.h"
#include "base/text/nearest_name.h"
#include "engine/scene/object_copier.h"

#include <algorithm>

namespace velkor {

struct TemplateReader::ObjectFields {
  std::string original;
  // Optional, so that what the file leaves out keeps the value that came with the other template.
  std::optional<std::string> name, tag;
  std::optional<bool> active;
  std::optional<RenderLayer> layer;
  std::optional<Vector3> position, rotation, scale;
  Json components, children;
};

namespace {

/// Reads all fields it can and keeps the errors of the others.
class PatientReader final : public FieldVisitor {
 public:
  PatientReader(FieldContext& context, const Json& json) : context_(context), json_(json) {
    keys_.reserve(16);
    if (json && !json.IsObject()) errors_.emplace_back("expected an object, found " + json.Describe());
  }

  /// To be asked when all fields are read.
  const std::vector<JsonError>& Errors() {
    // Fewer fields found than members present means that some key fits no field, as with 3 members
    // and 2 found. Only then are the keys compared one by one.
    if (found_ < json_.Size()) FindUnknownKeys();
    return errors_;
  }

 private:
  void OnField(const Field& field) override {
    keys_.push_back(field.key);
    const Json& json = json_.Find(field.key, position_);
    // A field left out isn't touched, which is how a component from another template can be
    // changed in part.
    if (json.IsMissing()) return;
    ++found_;
    RecordCheck* const check = RecordCheck::Current();
    // The check's list goes on growing from field to field, so only entries from this index on
    // belong to the field being read. With 2 before and 3 after, just the entry at index 2 is
    // taken.
    const size_t before = check ? check->mistakes.size() : 0;
    try {
      field.type->Read(context_, json, field.place);
      for (size_t i = before; check && i < check->mistakes.size(); ++i)
        errors_.push_back(JsonError(check->mistakes[i].message).Within(check->mistakes[i].path).Within(field.key));
    } catch (const JsonError& error) {
      errors_.push_back(error.Within(field.key));
    }
  }

  void FindUnknownKeys() {
    for (const auto& [key, value] : json_.Members()) {
      // Case is ignored, so a key that differs from a field in nothing else isn't reported.
      const bool isKnown = std::ranges::any_of(keys_, [&](auto known) { return EqualIgnoringCase(known, key); });
      if (!isKnown) errors_.push_back(JsonError("there is no such field" + SuggestName(key, keys_)).Within(key));
    }
    // Keeps a second call of Errors from adding the same mistakes again.
    found_ = json_.Size();
  }

  FieldContext& context_;
  // Held by reference, so the JSON must outlive the reader.
  const Json& json_;
  std::vector<JsonError> errors_;
  std::vector<std::string_view> keys_;
  size_t position_ = 0, found_ = 0;
};

/// Kept as it is, to be read later.
template <JsonKind kind>
struct Later {
  static void Read(FieldContext&, const Json& json, Json& value) {
    // Only the kind is checked now; the contents wait for ReadComponents and ReadChildren.
    if (json.Kind() != kind) throw JsonError(fmt::format("expected {}, found {}", kName, json.Describe()));
    value = json;
  }
  static Json Write(FieldContext&, const Json& value) { return value; }

 private:
  static constexpr std::string_view kName = kind == JsonKind::Array ? "an array" : "an object";
};

/// One number turns about z.
struct AsRotation {
  static void Read(FieldContext& context, const Json& json, Vector3& value) {
    if (!json.IsNumber()) return JsonForm<Vector3>::Read(context, json, value);
    // A plain 90 becomes 0, 0, 90.
    value = {0, 0, static_cast<float>(json.AsDouble())};
  }
  static Json Write(FieldContext& context, Vector3 value) { return JsonForm<Vector3>::Write(context, value); }
};

/// One number holds for all directions.
struct AsScale {
  static void Read(FieldContext& context, const Json& json, Vector3& value) {
    // Starting from 1 lets an array leave out z: [2, 3] gives 2, 3, 1. A plain 2 gives 2, 2, 2.
    value = {1, 1, 1};
    if (!json.IsNumber()) return JsonForm<Vector3>::Read(context, json, value);
    value *= static_cast<float>(json.AsDouble());
  }
  static Json Write(FieldContext& context, Vector3 value) { return JsonForm<Vector3>::Write(context, value); }
};

}  // namespace

void Describe(Fields& f, TemplateReader::ObjectFields& o) {
  f("Name", o.name)("Template", o.original)("Active", o.active)("Tag", o.tag)("Layer", o.layer);
  f("Position", o.position)("Rotation", o.rotation, AsRotation())("Scale", o.scale, AsScale());
  f("Components", o.components, Later<JsonKind::Object>())("Children", o.children, Later<JsonKind::Array>());
}

GameObject& TemplateReader::Read(const Json& json, GameObject& parent) {
  // Without a parent, MakeObject takes no layer from the shelf and doesn't insist on a Name.
  GameObject& top = ReadObject(json, nullptr, nullptr);
  top.Attach(&parent);
  for (const ComponentFields& fields : unfilled_) {
    Component& component = *fields.component;
    PatientReader reader(*this, fields.json);
    // Every component has this field, even if its type describes none. It goes through the same
    // reader, or the key would be reported as unknown.
    reader("Enabled", component.enabled_);
    if (component.Type().describe) component.Type().describe(reader, component);
    for (const JsonError& error : reader.Errors()) AddMistake(component.Object(), error.Within(fields.name));
  }
  return top;
}

GameObject& TemplateReader::ReadObject(const Json& json, GameObject* parent, GameObject* present) {
  ObjectFields fields;
  PatientReader reader(*this, json);
  // The fields are read before there is an object, because Template decides how the object is
  // made.
  Describe(reader, fields);
  GameObject& object = present ? *present : MakeObject(fields, parent);
  // The first object read is the top. It is set before the children are read, as their paths count
  // from it.
  if (!top_) top_ = &object;
  // Errors had to wait until now for an object to be noted against.
  for (const JsonError& error : reader.Errors()) AddMistake(object, error);
  // An object that came with its parent's template can't be exchanged for another one; its other
  // fields still apply.
  if (present && !fields.original.empty()) {
    AddMistake(object, JsonError("the object comes from another template already").Within("Template"));
  }
  // A fresh copy bears the name of its original. A new plain object was named in MakeObject, and a
  // present one was found by its name.
  if (!present && !fields.original.empty() && fields.name) object.SetName(*fields.name);
  if (fields.active) object.active_ = *fields.active;
  if (fields.tag) object.SetTag(*fields.tag);
  // Comes before the children are read: inherited ones get the layer here, new ones take it from
  // their parent, and a child's own Layer can still change it.
  if (fields.layer) object.SetLayerRecursively(*fields.layer);
  if (fields.position) object.SetLocalPosition(*fields.position);
  if (fields.rotation) object.SetLocalRotation(*fields.rotation);
  if (fields.scale) object.SetLocalScale(*fields.scale);
  ReadComponents(fields.components, object);
  ReadChildren(fields.children, object);
  return object;
}

GameObject& TemplateReader::MakeObject(const ObjectFields& fields, GameObject* parent) {
  Shared<Template> original;
  if (!fields.original.empty()) original = resources_.Load<Template>(fields.original);
  // "Dialogs/Gift" gives "Gift". Without a slash, npos + 1 wraps round to 0 and the whole name is
  // used.
  const std::string fallback(parent ? "Unnamed" : file_.substr(file_.rfind('/') + 1));
  // If the other template can't be loaded, a plain object takes its place, so that the rest of the
  // entry is still read.
  GameObject& object = original ? detail::ObjectCopier::Copy(original->Root(), scene_, nullptr)
                                : scene_.MakeObject(fields.name.value_or(fallback), nullptr);
  if (parent) {
    object.Attach(parent);
    // The default layer counts as not chosen. A copy with a layer of its own keeps it.
    if (object.Layer() == RenderLayer::Default) object.SetLayerRecursively(parent->Layer());
  }
  if (parent && !original && !fields.name) AddMistake(object, JsonError("has no Name"));
  if (!original && !fields.original.empty()) {
    AddMistake(object, JsonError("there is no template \"" + fields.original + "\"").Within("Template"));
  }
  return object;
}

void TemplateReader::ReadChildren(const Json& children, GameObject& parent) {
  // Only children that came with the parent's template are changed, each once: siblings may share a name.
  std::vector<GameObject*> inherited(parent.Children().begin(), parent.Children().end());
  for (const Json& child : children.Items()) {
    const std::string_view name = child["Name"].AsText("");
    const auto present = std::ranges::find(inherited, name, [](const GameObject* object) { return object->Name(); });
    if (present == inherited.end()) {
      ReadObject(child, &parent, nullptr);
    } else {
      ReadObject(child, &parent, *present);
      // Takes the child out of the search. If the template brought one "Star" and the file lists
      // two, the first entry changes it and the second adds another.
      inherited.erase(present);
    }
  }
}

void TemplateReader::ReadComponents(const Json& components, GameObject& object) {
  for (const auto& [name, json] : components.Members()) {
    const ComponentType* type = components_.Find(name);
    if (!type) {
      AddMistake(object, JsonError("there is no such component").Within(name));
      continue;
    }
    // A component that came with the original is changed, not doubled. Types are compared by
    // address.
    const auto present = std::ranges::find(object.components_, type, [](const auto& c) { return &c->Type(); });
    Component& component = present == object.components_.end() ? object.MakeComponent(*type) : **present;
    // Filled only later, since its fields may name objects that come further down in the file.
    unfilled_.push_back({&component, name, json});
  }
}

GameObject& TemplateReader::FindObject(std::string_view path) {
  GameObject* object = path == "." ? top_ : top_->Find(path);
  // PatientReader catches this and reports it for the field being read.
  if (!object) throw JsonError("there is no object \"" + std::string(path) + "\"");
  return *object;
}

Shared<RefCounted> TemplateReader::LoadResource(TypeKey type, std::string_view path) {
  // Null is passed on, and the form of the field makes a mistake of it.
  return resources_.Load(type, path);
}

void TemplateReader::AddMistake(const GameObject& object, const JsonError& error) {
  std::string path = &object == top_ ? "." : object.Path(top_);
  mistakes_.push_back({std::string(file_), std::move(path), error.what()});
}

}  // namespace velkor
