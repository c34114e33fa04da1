/*
 * Binds the members of the screen documents to their json keys, and collects the asset bundles
 * that a document needs. Each Describe overload hands pairs of key and member to Fields, so a new
 * member needs an entry here to take part. The key strings belong to the document format and can't
 * be renamed as freely as the members. Names and Defines carry labels that tie a reference to the
 * place where its target is defined, so a label has to be spelled alike on both sides.
 */
#include "sequencer/ombr_config.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"

namespace velkor::sequencer {

namespace {

/// Some documents have an array of records with ids, others an object.
struct AsIdArrayOrObject {
  template <class T>
  static void Read(FieldContext& context, const Json& json, OrderedMap<std::string, T>& map) {
    using Map = OrderedMap<std::string, T>;
    // Both branches describe the same Map type, so the untyped pointer passed below fits whichever
    // is chosen. Anything but an array, wrong kinds of json included, is left to the plain map
    // form.
    const FieldType& type =
        json.IsArray() ? velkor::detail::kMemberType<Map, velkor::detail::IdArrayForm> : kFieldType<Map>;
    type.Read(context, json, &map);
  }
  template <class T>
  static Json Write(FieldContext& context, const OrderedMap<std::string, T>& map) {
    // The map doesn't record which form it was read from, so one that came from an array is
    // written as an object.
    return kFieldType<OrderedMap<std::string, T>>.Write(context, &map);
  }
  template <class T>
  static bool IsDefault(const OrderedMap<std::string, T>& map) {
    return map.IsEmpty();
  }
};

}  // namespace

void Describe(Fields& f, InstantiatableConfig& c) { f("Id", c.id)("Prefab", c.prefab); }

void Describe(Fields& f, InstantiatableElementConfig& c) {
  f("ConfigId", c.configId)("Id", c.id)("ModelId", c.modelId)("BindingModules", c.bindingModules);
}

void Describe(Fields& f, SortingLayerInfo& i) { f("Layer", i.layer)("Index", i.index); }

void Describe(Fields& f, ViewConfig& c) {
  f("Id", c.id)("Parent", c.parent)("GameObjectName", c.gameObjectName)("InstantiatableId", c.instantiatableId);
  f("Active", c.active)("Anchor", c.anchor)("Offset", c.offset)("Rotation", c.rotation)("Scale", c.scale);
  f("SortingLayer", c.sortingLayer)("Color", c.color);
}

void Describe(Fields& f, ViewPoolConfig& c) {
  f("Prefab", c.prefab)("PoolSize", c.poolSize, Positive)("AutoExpand", c.autoExpand);
}

void Describe(Fields& f, BIEventInfo& i) { f("ButtonName", i.buttonName); }

void Describe(Fields& f, QuestionBIevent& e) {
  f("QuestionValue", e.questionValue)("QuestionAnswer", e.questionAnswer);
}

void Describe(Fields& f, ButtonActionConfig& c) {
  f("RespondsToLock", c.respondsToLock)("GameObjectPath", c.gameObjectPath);
  f("EventSequenceIdToPlay", c.eventSequenceIdToPlay)("EventSequenceIdsToPlay", c.eventSequenceIdsToPlay);
  // The two keys differ in the case of their last word, as the documents have them.
  f("Actions", c.actions)("ButtonBIevent", c.buttonBiEvent)("QuestionBIEvent", c.questionBiEvent);
  f("Once", c.once)("EventSequenceArgs", c.eventSequenceArgs);
}

std::set<std::string> OmbrConfig::GetRequiredBundles() const {
  std::set<std::string> bundles;
  for (const InstantiatableConfig& decoration : decorations) {
    // The prefab is optional and its bundle may be empty; the test keeps an empty name out of the
    // set.
    if (decoration.prefab && !decoration.prefab->bundle.empty()) bundles.insert(decoration.prefab->bundle);
  }
  for (const auto& [event, sequence] : eventSequences) bundles.merge(sequence.GetRequiredBundles());
  // Runs last, because decorations and sequences can both bring names with an '@', which stands
  // for something that an event fills in. For example, {"lobby", "win_@x"} becomes {"lobby"}.
  std::erase_if(bundles, [](const std::string& bundle) { return bundle.find('@') != bundle.npos; });
  return bundles;
}

void Describe(Fields& f, OmbrConfig& c) {
  f("LuaScriptIds", c.luaScriptIds)("Decorations", c.decorations);
  // Event sequences are bound to the array form alone, unlike the init sequences of OmbrantConfig,
  // which take either form.
  f("EventSequences", c.eventSequences, AsIdArray)("Elements", c.elements, Defines<"element">);
  f("ButtonsActions", c.buttonsActions)("Views", c.views)("ViewPools", c.viewPools);
}

void Describe(Fields& f, ScreenConfig& c) { f("Views", c.views); }

void Describe(Fields& f, InitSettingConfig& c) {
  // The label is the one that OmbrantConfig puts on its InitSequences.
  f("ScreenIds", c.screenIds)("InitSequence", c.initSequence, Names<"init sequence">);
}

void Describe(Fields& f, OmbrantConfig& c) {
  // The cast picks the overload for the common fields; without it this function would call itself
  // without end.
  Describe(f, static_cast<OmbrConfig&>(c));
  f("InitSettings", c.initSettings, AsIdArrayOrObject() & Defines<"init setting">)(
      "InitSequences", c.initSequences, AsIdArrayOrObject() & Defines<"init sequence">);
}

void Describe(Fields& f, OmbrantGroupConfig& c) {
  f("MainConfigId", c.mainConfigId, Names<"document">)("ConfigIds", c.configIds);
}

void Describe(Fields& f, OmbrantMetaConfig& c) { f("Configs", c.configs); }

void Describe(Fields& f, ElementDefinitionConfig& c) {
  f("ConfigId", c.configId)("ModelId", c.modelId)("BindingModules", c.bindingModules);
}

void Describe(Fields& f, DialogMetaConfig& c) {
  f("DialogFirstTimeOpenWatchList", c.dialogFirstTimeOpenWatchList, Names<"document">);
}

void Describe(Fields& f, GdprVersionConfig& c) {
  f("TermsAndConditionsVersion", c.termsAndConditionsVersion);
  f("OnTermsAndConditionVersionMismatch", c.onTermsAndConditionVersionMismatch);
}

}  // namespace velkor::sequencer
