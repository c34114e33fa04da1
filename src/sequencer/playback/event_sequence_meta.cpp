/*
 * Works out, before anything is played, which event values a sequence can read, from the
 * parameters and requirements of its items. Where that can't be told, the answer is that it reads
 * anything, which costs needless work but leaves no value out. The model keeps these answers by
 * configuration and event.
 */
#include "sequencer/playback/event_sequence_meta.h"

#include "sequencer/params/expressions.h"

namespace velkor::sequencer {

EventSequenceMeta::EventSequenceMeta(const EventSequence& sequence) : readsAnything_(false) {
  for (const auto& [id, item] : sequence.items) {
    AddExpressions(item.methodParams.Values());
    for (const Requirement& requirement : item.requiredEventParams) {
      required_.insert(requirement.key);
      for (const std::string& value : requirement.values) AddExpressions(value);
    }
  }
}

void EventSequenceMeta::AddExpressions(const Json& json) {
  if (json.IsObject()) {
    for (const auto& [key, value] : json.Members()) AddExpressions(value);
  } else if (json.IsArray()) {
    for (const Json& item : json.Items()) AddExpressions(item);
  } else if (json.IsText() && PassthroughParamsReplacer::IsExpression(json.AsText())) {
    try {
      PassthroughParamsReplacer::VisitValues(json.AsText(), [this](std::string_view name, bool) {
        // A name that holds an expression itself can't be known before the item is played, so
        // Reads then has to be true for every name.
        readsAnything_ |= PassthroughParamsReplacer::IsExpression(name);
        required_.emplace(name);
      });
    } catch (const PassthroughParamsParseException&) {
      readsAnything_ = true;  // reported when the item is played
    }
  }
}

void EventSequenceMetaModel::ParseEventSequences(std::string_view configId, const EventSequences& sequences) {
  OrderedMap<std::string, EventSequenceMeta> metas;
  for (const auto& [event, sequence] : sequences) metas[event] = EventSequenceMeta(sequence);
  // Replaces the whole map, so events that are gone from the configuration lose their entries too.
  metas_[configId] = std::move(metas);
}

const EventSequenceMeta& EventSequenceMetaModel::GetEventSequenceMeta(std::string_view configId,
                                                                      std::string_view eventName) const {
  const auto* metas = metas_.Find(configId);
  // An unknown configuration is answered without a warning, unlike an unknown event in a known
  // one.
  if (!metas) return anything_;
  if (const EventSequenceMeta* meta = metas->Find(eventName)) return *meta;
  log_.Warn("GetEventSequenceMeta : event not found : {}->{}", configId, eventName);
  return anything_;
}

}  // namespace velkor::sequencer
