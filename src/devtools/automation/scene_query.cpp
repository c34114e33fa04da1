/*
 * Runs query paths against the live scene. Find walks the child selectors down from the roots and
 * yields objects; Run then reads the attributes named after them, sets one, or sends a message to
 * each object. Read and Set look names up in two places: a fixed table of object attributes, and
 * the components, whose fields FieldLister collects. New values go through TakeValue, which tries
 * plain text before JSON. Attributes, components and fields are found regardless of case, while
 * the names of objects must match exactly.
 */
#include "devtools/automation/scene_query.h"

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

#include <algorithm>

namespace velkor::devtools {
namespace {

using Segments = std::span<const QueryPath::Segment>;

struct ObjectAttribute {
  std::string_view name;
  Json (*get)(const GameObject& object);
  void (*set)(GameObject& object, const Json& value);  // null where nothing can be changed
};

// Without a setter, Set reports that nothing was changed, so "iid" and "Path" are read-only.
// Position, Rotation and Scale are the local ones. Setting Layer reaches the objects below as
// well, though reading it gives the object's own.
constexpr ObjectAttribute kObjectAttributes[] = {
    {"iid", [](const GameObject& o) { return Json(o.CreationNumber()); }, nullptr},
    {"Path", [](const GameObject& o) { return Json(o.Path()); }, nullptr},
    {"Name", [](const GameObject& o) { return Json(o.Name()); },
     [](GameObject& o, const Json& v) { o.SetName(std::string(v.AsText())); }},
    {"Active", [](const GameObject& o) { return Json(o.IsActive()); },
     [](GameObject& o, const Json& v) { o.SetActive(v.AsBool()); }},
    {"Tag", [](const GameObject& o) { return Json(o.Tag()); },
     [](GameObject& o, const Json& v) { o.SetTag(std::string(v.AsText())); }},
    {"Layer", [](const GameObject& o) { return Write(o.Layer()); },
     [](GameObject& o, const Json& v) { o.SetLayerRecursively(velkor::Read<RenderLayer>(v)); }},
    {"Position", [](const GameObject& o) { return Write(o.LocalPosition()); },
     [](GameObject& o, const Json& v) { o.SetLocalPosition(velkor::Read<Vector3>(v)); }},
    {"Rotation", [](const GameObject& o) { return Write(o.LocalRotation()); },
     [](GameObject& o, const Json& v) { o.SetLocalRotation(velkor::Read<Vector3>(v)); }},
    {"Scale", [](const GameObject& o) { return Write(o.LocalScale()); },
     [](GameObject& o, const Json& v) { o.SetLocalScale(velkor::Read<Vector3>(v)); }},
};

const ObjectAttribute* FindObjectAttribute(std::string_view name) {
  const auto* found = std::ranges::find_if(
      kObjectAttributes, [name](const ObjectAttribute& attribute) { return EqualIgnoringCase(attribute.name, name); });
  return found == std::end(kObjectAttributes) ? nullptr : found;
}

/// References are paths from the scene's roots.
class SceneContext final : public TemplateContext {
 public:
  SceneContext(Scene& scene, Resources& resources) : scene_(scene), resources_(resources) {}

  GameObject& FindObject(std::string_view path) override {
    if (GameObject* object = scene_.Find(path)) return *object;
    // As a JsonError this can be caught by TakeValue, which then tries the text as JSON.
    throw JsonError(fmt::format("there is no active object \"{}\"", path));
  }
  Shared<RefCounted> LoadResource(TypeKey type, std::string_view path) override { return resources_.Load(type, path); }

 private:
  Scene& scene_;
  Resources& resources_;
};

// Collects the fields that a component's type describes. Their places belong to the component, so
// a lister must not outlive it; Read and Set make a new one for each use.
class FieldLister final : public FieldVisitor {
 public:
  explicit FieldLister(Component& component) {
    // A type without a description lists nothing, which leaves "Enabled" as the component's only
    // attribute.
    if (component.Type().describe) component.Type().describe(*this, component);
  }
  const Field* Find(std::string_view key) const {
    const auto found =
        std::ranges::find_if(fields, [key](const Field& field) { return EqualIgnoringCase(field.key, key); });
    return found == fields.end() ? nullptr : &*found;
  }
  std::vector<Field> fields;

 private:
  void OnField(const Field& field) override { fields.push_back(field); }
};

/// Most values are written as they are. Where a plain text won't do, it is JSON.
template <class Take>
void TakeValue(std::string_view text, Take take) {
  // take may run twice, so it must refuse a value before it changes anything. Where a text is
  // accepted, 12 stays the text "12"; JSON gets its turn only after the plain text was refused.
  try {
    take(Json(text));
  } catch (const JsonError&) {
    Json value;
    try {
      value = Json::Parse(text);
    } catch (const JsonError&) {
    }
    // Neither form will do. This rethrows the first error, the one about the plain text, since the
    // handler for the parser's error has already ended.
    if (value.IsMissing()) throw;
    take(value);
  }
}

/// The selectors that choose objects; the others choose attributes.
Segments ChildrenOf(Segments selectors) {
  // "/scene//Title.Text" has three selectors before the first "." and one attribute after them.
  // Without a "." all of them choose objects.
  const auto attribute = std::ranges::find(selectors, '.', &QueryPath::Segment::kind);
  return selectors.first(static_cast<size_t>(attribute - selectors.begin()));
}

std::vector<std::string> NamesOf(Segments segments) {
  std::vector<std::string> names;
  for (const QueryPath::Segment& segment : segments) {
    // The target of an action passes through here, too, so "/scene/Title=x" throws: its target is
    // a child and not an attribute.
    if (segment.kind != '.' || segment.name.empty() || !segment.filter.empty()) {
      throw std::invalid_argument("Only the names of attributes can follow an attribute.");
    }
    names.push_back(segment.name);
  }
  return names;
}

// Depth first, each object before its children: A with the children B and C, and D below B, gives
// A, B, D, C. An index after "//" counts in this order.
std::vector<GameObject*> WithAllBelow(const std::vector<GameObject*>& tops) {
  std::vector<GameObject*> all;
  for (GameObject* top : tops) {
    all.push_back(top);
    std::ranges::copy(WithAllBelow({top->Children().begin(), top->Children().end()}), std::back_inserter(all));
  }
  return all;
}

}  // namespace

// Keeps two lists: found has the matches of the last selector that chose something, candidates the
// objects from which the next one may choose. "/scene" alone gives the roots. Attributes at the
// end of the path are ignored here.
std::vector<GameObject*> SceneQuery::Find(Segments selectors) const {
  if (selectors.empty() || selectors[0].kind != '/' || !EqualIgnoringCase(selectors[0].name, "scene")) {
    throw std::invalid_argument("Scene objects are found below \"/scene\".");
  }
  std::vector<GameObject*> candidates(scene_.Roots().begin(), scene_.Roots().end()), found = candidates;
  for (const QueryPath::Segment& selector : ChildrenOf(selectors).subspan(1)) {
    // The empty name between two slashes only widens the candidates, and the selector after it
    // chooses. The tops stay in the list, so "/scene//Card" also finds a root called "Card".
    if (selector.name.empty() && selector.filter.empty()) {
      candidates = WithAllBelow(candidates);
      continue;
    }
    found.clear();
    std::ranges::copy_if(candidates, std::back_inserter(found), [&selector](const GameObject* object) {
      return selector.name == "*" || object->Name() == selector.name;
    });
    // Indices start at 0 and count all matches together, not those of each parent: of three
    // matches, [2] gives the last and [3] none. Any other filter is a condition for Passes.
    if (const auto index = ParseInteger<size_t>(selector.filter)) {
      found = *index < found.size() ? std::vector{found[*index]} : std::vector<GameObject*>();
    } else if (!selector.filter.empty()) {
      std::erase_if(found, [&](GameObject* object) { return !Passes(*object, selector.filter); });
    }
    candidates.clear();
    for (const GameObject* object : found) std::ranges::copy(object->Children(), std::back_inserter(candidates));
  }
  return found;
}

// The objects are chosen once, before anything changes. Reading leaves out objects that lack the
// attribute and may give an empty array, while an action that no object took throws.
Json SceneQuery::Run(const QueryPath& path) const {
  const std::vector<GameObject*> objects = Find(path.selectors);
  std::vector<std::string> attributes = NamesOf(Segments(path.selectors).subspan(ChildrenOf(path.selectors).size()));
  Json results = Json::Array();
  if (path.action == QueryPath::Action::None) {
    for (GameObject* object : objects) {
      if (Json value = Read(*object, attributes); !value.IsMissing()) results.Append(std::move(value));
    }
    return results;
  }

  // For "/scene//Title.Text.Text=Welcome" this joins "Text" from the selectors and "Text" from the
  // target to the two names that Set expects.
  for (std::string& name : NamesOf(std::span(&path.target, 1))) attributes.push_back(std::move(name));
  for (GameObject* object : objects) {
    if (!object->IsAlive()) continue;  // one before it has destroyed it
    if (path.action == QueryPath::Action::Set) {
      // The value is read back, so the reply shows what the object has now and not just what was
      // sent.
      if (Set(*object, attributes, path.value)) results.Append(Read(*object, attributes));
      continue;
    }
    if (attributes.size() != 1 || path.arguments.size() > 1) {
      throw std::invalid_argument("Objects take messages with one argument or none.");
    }
    bool isTaken = false;
    if (path.arguments.empty()) {
      isTaken = object->Send(attributes[0]);
    } else {
      TakeValue(path.arguments[0], [&](const Json& argument) { isTaken = object->Send(attributes[0], argument); });
    }
    // The message may have destroyed its own object, which then has no summary. The null still
    // counts as a result, so the check below doesn't throw.
    if (isTaken) results.Append(object->IsAlive() ? Summary(*object) : Json(nullptr));
  }
  if (results.Size() == 0) {
    throw std::invalid_argument(
        fmt::format("Of {} objects none has \"{}\".", objects.size(), fmt::join(attributes, ".")));
  }
  return results;
}

// "Text.Text=Collect" reads the field "Text" of the component "Text" and compares it with
// "Collect"; "Text" alone only asks whether there is such a component. The first "=" splits, so
// the wanted text may contain more of them.
bool SceneQuery::Passes(GameObject& object, std::string_view filter) const {
  const size_t equals = filter.find('=');
  std::vector<std::string> attributes;
  for (std::string_view name : Split(filter.substr(0, equals), '.')) attributes.emplace_back(name);
  const Json value = Read(object, attributes);
  if (value.IsMissing() || equals == filter.npos) return !value.IsMissing();
  const std::string_view wanted = filter.substr(equals + 1);
  // Values with content of their own, such as a position, must match exactly what ToText writes.
  return value.Size() > 0 ? value.ToText() == wanted : value.AsText("") == wanted;
}

// A missing value means that the object has no such attribute; Run and Passes rely on that. The
// table comes first, so it wins over a component of the same name. Of several components with one
// name, the first decides.
Json SceneQuery::Read(GameObject& object, std::span<const std::string> attributes) const {
  if (attributes.empty()) return Summary(object);
  if (const ObjectAttribute* attribute = FindObjectAttribute(attributes[0])) {
    return attributes.size() == 1 ? attribute->get(object) : Json();
  }
  SceneContext context(scene_, resources_);
  for (const auto& component : object.Components()) {
    if (!EqualIgnoringCase(components_.NameOf(component->Type()), attributes[0])) continue;
    const FieldLister lister(*component);
    if (attributes.size() == 1) {
      Json fields = Json::Object({{"Enabled", component->IsEnabled()}});
      for (const auto& field : lister.fields) fields.Set(field.key, field.type->Write(context, field.place));
      return fields;
    }
    if (attributes.size() == 2 && EqualIgnoringCase(attributes[1], "Enabled")) return component->IsEnabled();
    const auto* field = attributes.size() == 2 ? lister.Find(attributes[1]) : nullptr;
    return field ? field->type->Write(context, field->place) : Json();
  }
  return {};
}

// False means that the object lacks the attribute or that it can't be changed, and Run goes on to
// the next object; a value that doesn't fit throws. One name is an object attribute, two are a
// component and its field, and more match nothing.
bool SceneQuery::Set(GameObject& object, std::span<const std::string> attributes, std::string_view text) const {
  if (attributes.size() == 1) {
    const ObjectAttribute* attribute = FindObjectAttribute(attributes[0]);
    if (!attribute || !attribute->set) return false;
    TakeValue(text, [&](const Json& value) { attribute->set(object, value); });
    return true;
  }
  SceneContext context(scene_, resources_);
  for (const auto& component : object.Components()) {
    if (attributes.size() != 2 || !EqualIgnoringCase(components_.NameOf(component->Type()), attributes[0])) continue;
    if (EqualIgnoringCase(attributes[1], "Enabled")) {
      TakeValue(text, [&](const Json& value) { component->SetEnabled(value.AsBool()); });
      return true;
    }
    const FieldLister lister(*component);
    const auto* field = lister.Find(attributes[1]);
    if (!field) return false;
    TakeValue(text, [&](const Json& value) { field->type->Read(context, value, field->place); });
    return true;
  }
  return false;
}

// "Active" is the state in the hierarchy here, while the attribute "Active" is the object's own,
// so the two can differ.
Json SceneQuery::Summary(const GameObject& object) const {
  Json components = Json::Array();
  for (const auto& component : object.Components()) components.Append(components_.NameOf(component->Type()));
  return Json::Object({{"iid", object.CreationNumber()},
                       {"Path", object.Path()},
                       {"Active", object.IsActiveInHierarchy()},
                       {"Components", std::move(components)}});
}

// At depth 1, an object "Title" with the number 12 and a text component gives: two spaces, then
// Title [12] Text "Welcome". The empty first argument is padded to the indentation.
void SceneQuery::AddLines(const GameObject& object, size_t depth, std::string& lines) const {
  std::vector<std::string_view> components;
  for (const auto& component : object.Components()) components.push_back(components_.NameOf(component->Type()));
  fmt::format_to(std::back_inserter(lines), "{:{}}{} [{}] {}", "", depth * 2, object.Name(), object.CreationNumber(),
                 fmt::join(components, " "));
  // Written as JSON, a text with line breaks still stays on the object's line.
  if (const auto* text = object.GetComponent<Text>()) lines += " " + Json(text->GetText()).ToText();
  lines += object.IsActive() ? "\n" : " (inactive)\n";
  for (const GameObject* child : object.Children()) AddLines(*child, depth + 1, lines);
}

std::string SceneQuery::DescribeTree() const {
  std::string lines;
  for (const GameObject* root : scene_.Roots()) AddLines(*root, 0, lines);
  return lines;
}

}  // namespace velkor::devtools
