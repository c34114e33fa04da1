/*
 * Turns the parameters of an action into records whose targets can find scene objects. ReadTo
 * passes the view lookup along in an ActionContext, and the json form of TargetGameObject gets it
 * back from there by a cast. A target keeps a pointer to the lookup and a path, and searches only
 * when TryGet or Get is called, so the lookup must outlive the targets.
 */
#include "sequencer/params/action_params.h"

#include "base/exceptions.h"
#include "engine/scene/game_object.h"
#include "sequencer/views/view_lookup.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

/// Tells targets where to look.
struct ActionContext final : FieldContext {
  explicit ActionContext(const ViewLookup& v) : views(v) {}
  const ViewLookup& views;
};

struct AsMoreTargets {
  static constexpr bool kReadsNull = true;  // as an error: the event didn't bring the name
  static void Read(FieldContext& context, const Json& json, std::vector<TargetGameObject>& targets) {
    // Appends instead of assigning, because "Target" and "Targets" fill the same vector and
    // neither may drop what the other brought. "a" under one and ["b", "c"] under the other give
    // three targets.
    if (!json.IsArray()) return JsonForm<TargetGameObject>::Read(context, json, targets.emplace_back());
    for (const Json& item : json.Items()) JsonForm<TargetGameObject>::Read(context, item, targets.emplace_back());
  }
  static Json Write(FieldContext& context, const std::vector<TargetGameObject>& targets) {
    Json array = Json::Array();
    for (const TargetGameObject& target : targets) {
      array.Append(JsonForm<TargetGameObject>::Write(context, target));
    }
    return array;
  }
};

}  // namespace

GameObject* TargetGameObject::TryGet() const { return views_ ? views_->GetView(path_) : nullptr; }

GameObject& TargetGameObject::Get() const {
  // Tells a target that was never configured from one whose path finds nothing.
  if (!views_) throw ViewNotFoundException("Cannot get before setting path.");
  if (GameObject* view = TryGet()) return *view;
  throw ViewNotFoundException(fmt::format("Could not find view '{}'.", path_));
}

void ActionParams::ReadTo(void* record, const FieldType& type) const {
  ActionContext context(*views_);
  type.Read(context, values_, record);
}

void Describe(Fields& f, TargetsParams& p) {
  f("Target", p.targets, AsMoreTargets())("Targets", p.targets, AsMoreTargets());
}

}  // namespace velkor::sequencer

namespace velkor {

using sequencer::TargetGameObject;

void JsonForm<TargetGameObject>::Read(FieldContext& context, const Json& json, TargetGameObject& target) {
  // Only ReadTo supplies this context, so reading a target as part of an ordinary document ends in
  // the error below.
  const auto* own = dynamic_cast<sequencer::ActionContext*>(&context);
  if (!own) throw JsonError("scene objects can only be named in the parameters of actions");
  // The target stores the address of the lookup, not of the context, which is gone once ReadTo
  // returns.
  target = TargetGameObject(own->views, std::string(json.AsText()));
}

Json JsonForm<TargetGameObject>::Write(FieldContext&, const TargetGameObject& target) {
  // The test is for a lookup, not for a path, so a target that was read with an empty path is
  // written as an empty text, not as null.
  return target ? Json(target.Path()) : Json(nullptr);
}

}  // namespace velkor
