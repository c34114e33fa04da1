/*
 * Reads and writes sequences as JSON, and fills in the expressions in their method parameters when
 * an event is played. MethodParams notes once, when it is made, whether its values hold
 * expressions at all; Evaluate then returns them untouched or has Evaluated rebuild the parts that
 * need it. GetRequiredBundles walks the same parameters for the bundles they name.
 */
#include "sequencer/playback/event_sequence.h"

#include "base/reflect/member_forms.h"
#include "sequencer/params/expressions.h"

#include <algorithm>

namespace velkor::sequencer {

namespace {

/// What has no expressions is shared.
Json Evaluated(const Json& json, const PassthroughParamsReplacer& replacer, const EventParams& params) {
  if (!HasExpressions(json)) return json;
  if (json.IsText()) {
    const Json value = replacer.ReplacePassthroughParams(json.AsText(), &params);
    return value.IsBool() ? Json(ParamToText(value)) : value;  // spelt as within a text; it still reads as a bool
  }
  // Only arrays and objects get this far, since other kinds have no expressions. The original
  // isn't changed, so it can be evaluated again for the next event.
  Json result = json.IsArray() ? Json::Array() : Json::Object();
  if (json.IsArray()) {
    for (const Json& item : json.Items()) result.Append(Evaluated(item, replacer, params));
  } else {
    // Only values are evaluated; keys are copied as they are.
    for (const auto& [key, value] : json.Members()) result.Set(key, Evaluated(value, replacer, params));
  }
  return result;
}

// The JSON is a list of lists. Sets drop duplicates and sort, so [["b","a","b"]] is written back
// as [["a","b"]].
struct AsSets {
  static void Read(FieldContext& context, const Json& json, std::vector<std::set<std::string>>& sets) {
    sets.clear();
    for (const Json& item : json.Items()) {
      std::vector<std::string> texts;
      kFieldType<std::vector<std::string>>.Read(context, item, &texts);
      sets.emplace_back(texts.begin(), texts.end());
    }
  }
  static Json Write(FieldContext&, const std::vector<std::set<std::string>>& sets) {
    Json array = Json::Array();
    for (const std::set<std::string>& set : sets) {
      array.Append(velkor::Write(std::vector<std::string>(set.begin(), set.end())));
    }
    return array;
  }
};

void AddBundle(std::set<std::string>& bundles, const Json& asset) {
  if (const std::string_view bundle = asset["Bundle"].AsText(""); !bundle.empty()) bundles.emplace(bundle);
}

}  // namespace

// Searches to any depth and stops at the first expression. Keys of objects aren't looked at, which
// matches what Evaluated replaces.
bool HasExpressions(const Json& json) {
  switch (json.Kind()) {
    case JsonKind::Text:
      return PassthroughParamsReplacer::IsExpression(json.AsText());
    case JsonKind::Array:
      return std::ranges::any_of(json.Items(), &HasExpressions);
    case JsonKind::Object:
      for (const auto& [key, value] : json.Members()) {
        if (HasExpressions(value)) return true;
      }
      return false;
    default:
      return false;
  }
}

// The flag is computed from values_, as the parameter has been moved from by then. This needs
// values_ to be declared before hasExpressions_.
MethodParams::MethodParams(Json values) : values_(std::move(values)), hasExpressions_(HasExpressions(values_)) {}

Json MethodParams::Evaluate(const PassthroughParamsReplacer& replacer, const EventParams& params) const {
  return hasExpressions_ ? Evaluated(values_, replacer, params) : values_;
}

void Describe(Fields& f, RandomNextItemConfig& c) { f("ItemId", c.itemId)("Weight", c.weight); }

void Describe(Fields& f, EventSequenceItem& i) {
  f("RequiredEventParams", i.requiredEventParams)("DelayMS", i.delayMS);
  f("Method", i.method)("MethodParams", i.methodParams);
  f("NextItems", i.nextItems)("RandomNextItems", i.randomNextItems);
}

void Describe(Fields& f, EventSequence& s) {
  f("Root", s.rootItem)("DoneFlagList", s.doneFlagList, AsSets())("Items", s.items, AsIdArray);
  f("GroupType", s.groupType)("IterativeDelayMS", s.iterativeDelayMS);
}

std::set<std::string> EventSequence::GetRequiredBundles() const {
  std::set<std::string> bundles;
  for (const auto& [id, item] : items) {
    // An item without a method plays nothing from its parameters, so its bundles don't count.
    if (item.method.empty() || !item.methodParams.Values()) continue;
    AddBundle(bundles, item.methodParams.Values()["Prefab"]);
    AddBundle(bundles, item.methodParams.Values()["AudioClip"]);
    const Json& clips = item.methodParams.Values()["AudioClips"];
    // Anything but an array ends the loop before its first pass. Two clips from the same bundle
    // add one name.
    for (size_t i = 0; clips.IsArray() && i < clips.Size(); ++i) AddBundle(bundles, clips[i]);
  }
  return bundles;
}

}  // namespace velkor::sequencer

namespace velkor {

using sequencer::MethodParams;

void JsonForm<MethodParams>::Read(FieldContext&, const Json& json, MethodParams& params) {
  // Checked before the assignment, so params keeps its old values when this throws.
  if (!json.IsObject()) throw JsonError("expected an object, found " + json.Describe());
  params = MethodParams(json);
}
// Expressions are written as they were read, never as evaluated values.
Json JsonForm<MethodParams>::Write(FieldContext&, const MethodParams& params) { return params.Values(); }

}  // namespace velkor
