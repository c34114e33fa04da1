/*
 * Gives vectors, rectangles and method calls their JSON forms, and delivers messages to objects by
 * name. To find who takes a message, the describe function of each component's type runs with a
 * visitor that keeps only the method of that name. Takes and both forms of Send share this search,
 * so a name is checked during reading just as it is later looked up for the call.
 */
#include "engine/templates/fields.h"

#include "base/log/log.h"

#include <fmt/format.h>

namespace velkor {
namespace {

/// Numbers of an array that may leave out the last ones.
void ReadNumbers(const Json& json, std::initializer_list<float*> numbers, size_t atLeast) {
  // The list gives the upper limit and `atLeast` the lower one. Numbers left out keep what they
  // held: [3, 4] read into a Vector3 sets x and y and doesn't touch z.
  if (!json.IsArray() || json.Size() < atLeast || json.Size() > numbers.size()) {
    throw JsonError(fmt::format("expected {} numbers, found {}", numbers.size(), json.ToText()));
  }
  size_t index = 0;
  for (float* number : numbers) {
    if (index < json.Size()) *number = static_cast<float>(json[index].AsDouble());
    ++index;
  }
}

/// Finds the method of that name that a component lists.
class MessageFinder final : public FieldVisitor {
 public:
  explicit MessageFinder(std::string_view name) : name_(name) {}
  std::optional<velkor::Message> found;

 private:
  void OnField(const Field&) override {}
  void OnMessage(std::string_view name, const velkor::Message& message) override {
    // If a name is listed twice, the last one wins.
    if (name == name_) found = message;
  }
  std::string_view name_;
};

struct Receiver {
  // A Ref rather than a pointer, because a method may end components that are still waiting for
  // their call.
  Ref<Component> component;
  Message method;
};
std::vector<Receiver> FindReceivers(const GameObject& object, std::string_view message) {
  std::vector<Receiver> receivers;
  for (const auto& component : object.Components()) {
    if (!component->Type().describe) continue;
    MessageFinder finder(message);
    component->Type().describe(finder, *component);
    if (finder.found) receivers.push_back({*component, *finder.found});
  }
  return receivers;
}

/// Text that must name a method of the target, which the field before it has given.
struct AsMessageOfTarget {
  static void Read(FieldContext&, const Json& json, MessageCall& call) {
    call.message = json.AsText();
    if (!call.target) throw JsonError("needs a Target");
    // An empty name is accepted and means that nothing is called.
    if (call.message.empty() || call.target->Takes(call.message)) return;
    throw JsonError(fmt::format("{} has no message \"{}\"", call.target->Name(), call.message));
  }
  static Json Write(FieldContext&, const MessageCall& call) { return call.message; }
  // The target is left out here: it is a field of its own, and its form points the copy to the
  // copied object.
  static void Copy(FieldContext&, const MessageCall& from, MessageCall& to) { to.message = from.message; }
};

}  // namespace

TemplateContext& TemplateContext::From(FieldContext& context) {
  auto* own = dynamic_cast<TemplateContext*>(&context);
  if (!own) throw JsonError("references can only be read in a template");
  return *own;
}

void detail::FailAsMissing(std::string_view type, std::string_view path) {
  // Drops the namespace, so that "velkor::Timeline" is reported as "Timeline".
  if (const size_t colon = type.rfind(':'); colon != type.npos) type.remove_prefix(colon + 1);
  throw JsonError(fmt::format("there is no {} \"{}\"", type, path));
}

void JsonForm<Vector2>::Read(FieldContext&, const Json& json, Vector2& value) {
  ReadNumbers(json, {&value.x, &value.y}, 2);
}
Json JsonForm<Vector2>::Write(FieldContext&, Vector2 value) { return Json::Array({value.x, value.y}); }

void JsonForm<Vector3>::Read(FieldContext&, const Json& json, Vector3& value) {
  if (json.IsObject()) {
    const auto number = [&json](std::string_view key) {
      return json[key] ? static_cast<float>(json[key].AsDouble()) : 0;
    };
    // Unlike in an array, what is left out becomes 0 and doesn't keep its value: an object with
    // only x = 5 gives 5, 0, 0.
    value = {number("x"), number("y"), number("z")};
    return;
  }
  ReadNumbers(json, {&value.x, &value.y, &value.z}, 2);
}
Json JsonForm<Vector3>::Write(FieldContext&, Vector3 value) { return Json::Array({value.x, value.y, value.z}); }

void JsonForm<Rectangle>::Read(FieldContext&, const Json& json, Rectangle& value) {
  ReadNumbers(json, {&value.x, &value.y, &value.width, &value.height}, 4);
}
Json JsonForm<Rectangle>::Write(FieldContext&, const Rectangle& value) {
  return Json::Array({value.x, value.y, value.width, value.height});
}

bool GameObject::Send(std::string_view message, const Json& argument) {
  // Collected before the first call, so that methods may add or remove components without
  // disturbing the loop.
  const std::vector<Receiver> receivers = FindReceivers(*this, message);
  for (const Receiver& receiver : receivers) {
    if (!receiver.component) continue;  // one before has ended it
    try {
      receiver.method.Call(*receiver.component, argument);
    } catch (const std::exception& error) {
      // One failure is logged and the other receivers still get the message.
      Logger::Get("ENGINE").Error(error, "{} failed to take the message \"{}\"", Path(), message);
    }
  }
  // True when someone lists the message, even if the call failed.
  return !receivers.empty();
}
bool GameObject::Takes(std::string_view message) const { return !FindReceivers(*this, message).empty(); }
bool GameObject::Send(std::string_view message) { return Send(message, {}); }

void MessageCall::Send() const { Send({}); }
void MessageCall::Send(const Json& argument) const {
  if (target && !message.empty()) target->Send(message, argument);
}

// Target must stay before Message, whose reading looks the name up in the target.
void Describe(Fields& f, MessageCall& call) { f("Target", call.target)("Message", call, AsMessageOfTarget()); }

}  // namespace velkor
