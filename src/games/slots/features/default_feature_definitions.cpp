/*
 * Keeps the built-in choreography as one ordered table from definition id to moment, feature type
 * and event names by role. The table is built on first use and only read afterwards, so the
 * lookups by moment, by id and by feature type draw on the same rows. The order of the `add` calls
 * is behaviour: the ids of a moment come back in that order. A new row needs no change to the
 * lookups, since they walk or search the table.
 */
#include "games/slots/features/default_feature_definitions.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "sequencer/playback/event_names.h"

namespace velkor::slots {

namespace {

// One row: the moment decides which list the id appears in, and the definition is what a lookup by
// id returns.
struct DefaultStep {
  SlotsMoment moment;
  SlotsFeatureDefinitionConfig definition;
};
using DefaultSteps = OrderedMap<std::string, DefaultStep>;

/// By definition id, in running order.
DefaultSteps MakeDefaultSteps() {
  using enum SlotsMoment;
  using enum FeatureEventKey;
  using Type = SlotsFeatureType;
  using Events = OrderedMap<FeatureEventKey, std::string>;
  DefaultSteps steps;
  const auto add = [&steps](SlotsMoment moment, std::string_view id, Type type, Events events) {
    // An id used twice would leave only the later step, so ids must be unique over all moments and
    // not just within one. No `serverEventId` is set, so a built-in step isn't tied to a single
    // event of the reply.
    steps[id] = {moment, {.feature = type, .serverEventId = {}, .eventSequenceIds = std::move(events)}};
  };
  // Shared by the batched and the plain counter step, so both raise the same names. Each `add`
  // takes its own copy.
  const Events counterEvents{{Start, "VelkorCounterStart"},
                             {ValueUpdate, "VelkorCounterUpdateValue"},
                             {Symbol, "VelkorCounterUpdateSymbol"},
                             {End, "VelkorCounterEnd"},
                             {StateUpdate, "VelkorCounterStates"}};

  add(Intro, "RecoverStickySymbol", Type::StickySymbolRecover,
      {{Start, "RecoverStickySymbolStart"}, {Symbol, "RecoverStickySymbol"}, {End, "RecoverStickySymbolEnd"}});
  add(Intro, "VelkorCounterRecover", Type::VelkorCounterRecover,
      {{Start, "VelkorCounterRecoverStart"}, {Symbol, "VelkorCounterRecover"}, {End, "VelkorCounterRecoverEnd"}});

  // Sticky symbols are removed and early transforms shown ahead of `SpinStart` only because their
  // rows stand before it.
  add(PreSpinStart, "StickySymbolRemove", Type::StickySymbolRemove,
      {{Start, "StickySymbolRemoveStart"}, {Symbol, "StickySymbolRemove"}, {End, "StickySymbolRemoveEnd"}});
  add(PreSpinStart, "EarlySymbolTransform", Type::EarlySymbolTransform,
      {{Start, "EarlyTransformStart"}, {Symbol, "EarlyTransformSymbol"}, {End, "EarlyTransformEnd"}});
  add(PreSpinStart, "SpinStart", Type::AllSymbols,
      {{Start, "SpinStart"}, {Symbol, "SymbolSpinStart"}, {TallSymbol, "TallSymbolSpinStart"}, {End, "SpinStartEnd"}});

  add(ReceivedSpinResult, "ReelStripSwapper", Type::ReelStripSwapper,
      {{Start, "ReelStripSwapperStart"}, {Reel, "ReelStripSwapperReel"}, {End, "ReelStripSwapperEnd"}});

  add(PreWinCelebration, "NudgingReel", Type::NudgingReel,
      {{Start, "NudgingReelsStart"}, {Reel, "ReelNudging"}, {End, "NudgingReelsEnd"}});
  // A tumble has a role for each of its phases instead of one `Start` and `End`. `GetEvent` throws
  // for a role that the map lacks, so removing an entry breaks a feature that asks for it.
  add(PreWinCelebration, "TumblingReel", Type::TumblingReel,
      {{InitialCelebration, "InitialTumbleCelebration"},
       {RemoveStart, "RemoveSymbolStart"},
       {RemoveSymbol, "SymbolRemove"},
       {RemoveEnd, "RemoveSymbolEnd"},
       {SymbolPayStart, "TumbleSymbolPayStart"},
       {SymbolPay, "TumbleSymbolPay"},
       {SymbolPayEnd, "TumbleSymbolPayEnd"},
       {TumbleStart, "TumbleSymbolStart"},
       {TumbleSymbol, "SymbolTumble"},
       {TumbleEnd, "TumbleSymbolEnd"}});
  add(PreWinCelebration, "OverlayingReel", Type::OverlayingReel,
      {{Start, "OverlayingReelStart"}, {Symbol, "SymbolOverlayingReel"}, {End, "OverlayingReelEnd"}});
  add(PreWinCelebration, "RandomSymbol", Type::RandomSymbol,
      {{Start, "RandomSymbolStart"}, {Symbol, "SymbolInteraction"}, {End, "RandomSymbolEnd"}});
  add(PreWinCelebration, "WinLineMultiplier", Type::WinLineMultiplier,
      {{Start, "WinLineMultiplierStart"}, {Symbol, "SymbolWinLineMultiplier"}, {End, "WinLineMultiplierEnd"}});
  add(PreWinCelebration, "ScatterWinMultiplier", Type::ScatterWinMultiplier,
      {{Start, "ScatterWinMultiplierStart"}, {Symbol, "SymbolScatterWinMultiplier"}, {End, "ScatterWinMultiplierEnd"}});
  add(PreWinCelebration, "TransformSymbol", Type::TransformSymbol,
      {{Start, "TransformSymbolStart"}, {Symbol, "TransformSymbol"}, {End, "TransformSymbolEnd"}});
  add(PreWinCelebration, "ExpandingSymbol", Type::ExpandingSymbol,
      {{Start, "ExpandingSymbolStart"}, {Symbol, "ExpandingSymbol"}, {End, "ExpandingSymbolEnd"}});
  add(PreWinCelebration, "ConnectSymbol", Type::ConnectSymbol,
      {{Start, "ConnectSymbolStart"}, {Symbol, "SymbolConnectSymbol"}, {End, "ConnectSymbolEnd"}});
  // Four steps use `AllSymbols`: `SpinStart`, this one, `SpinStop` and `SpinEnd`. One feature
  // object serves them all, so the event map is what tells them apart.
  add(PreWinCelebration, "EarlySpinStop", Type::AllSymbols,
      {{Start, "EarlySpinStop"},
       {Symbol, "EarlySymbolSpinStop"},
       {TallSymbol, "EarlyTallSymbolSpinStop"},
       {End, "EarlySpinStopEnd"}});

  add(PostWinCelebration, "SpinStop", Type::AllSymbols,
      {{Start, "SpinStop"}, {Symbol, "SymbolSpinStop"}, {TallSymbol, "TallSymbolSpinStop"}, {End, "SpinStopEnd"}});
  add(PostWinCelebration, "SpinEnd", Type::AllSymbols,
      {{Start, "SpinEnd"}, {Symbol, "SymbolSpinEnd"}, {TallSymbol, "TallSymbolSpinEnd"}, {End, "SpinEndEnd"}});
  add(PostWinCelebration, "Accumulator", Type::Accumulator,
      {{Start, "AccumulateStart"},
       {Symbol, "SymbolAccumulate"},
       {End, "AccumulateEnd"},
       {Legacy, "AccumulateDooberStart"}});
  // Names the same `Legacy` event as `Accumulator`, so a walk over the table meets that name
  // twice.
  add(PostWinCelebration, "AccumulateMax", Type::AccumulateMax,
      {{Start, "AccumulateMaxStart"},
       {Symbol, "SymbolAccumulateMax"},
       {End, "AccumulateMaxEnd"},
       {Legacy, "AccumulateDooberStart"}});
  add(PostWinCelebration, "StickySymbol", Type::StickySymbol,
      {{Start, "StickySymbolStart"}, {Symbol, "StickySymbol"}, {End, "StickySymbolEnd"}});
  add(PostWinCelebration, "StickySymbolUpdate", Type::StickySymbolUpdate,
      {{Start, "StickySymbolUpdateStart"}, {Symbol, "StickySymbolUpdate"}, {End, "StickySymbolUpdateEnd"}});
  add(PostWinCelebration, "BatchedVelkorCounter", Type::BatchedVelkorCounter, counterEvents);
  add(PostWinCelebration, "VelkorCounter", Type::VelkorCounter, counterEvents);
  add(PostWinCelebration, "TumblingReelFinalCelebration", Type::TumblingReelFinalCelebration,
      {{FinalCelebration, "FinalTumbleCelebration"}});

  return steps;
}

// The local static is built by the first call and lives until the program ends.
// `GetDefaultFeatureDefinition` relies on this when it returns a reference into the table.
const DefaultSteps& GetDefaultSteps() {
  static const DefaultSteps steps = MakeDefaultSteps();
  return steps;
}

}  // namespace

std::vector<std::string> GetDefaultFeatureDefinitionIds(SlotsMoment moment) {
  // Without this check the loop would find no row for `Unknown` and return an empty list, which
  // looks just like a moment without steps.
  if (moment == SlotsMoment::Unknown)
    throw std::invalid_argument(fmt::format("No default step defined for '{}'.", EnumName(moment)));
  std::vector<std::string> ids;
  for (const auto& [id, step] : GetDefaultSteps()) {
    if (step.moment == moment) ids.push_back(id);
  }
  return ids;
}

void AddDefaultFeatureEvents(sequencer::EventNames& events) {
  for (const auto& [id, step] : GetDefaultSteps()) {
    for (const auto& [key, event] : step.definition.eventSequenceIds) events.Add({event});
  }
}

bool HasDefaultFeatureDefinition(std::string_view definitionId) { return GetDefaultSteps().Contains(definitionId); }

// A built-in step counts when the document leaves its moment unconfigured or lists its id there.
// For `AllSymbols`, with only `PreSpinStart` configured and listing just `StickySymbolRemove`, the
// events of `SpinStart` are left out, while the four each of `EarlySpinStop`, `SpinStop` and
// `SpinEnd` give 12 names. Repeated names stay in the result.
std::vector<std::string> EventsOfFeature(const SlotsFeaturesChoreographyConfig& choreography,
                                         SlotsFeatureType feature) {
  std::vector<std::string> events;
  const auto add = [&](const SlotsFeatureDefinitionConfig& definition) {
    if (definition.feature != feature) return;
    for (const auto& [key, event] : definition.eventSequenceIds) events.push_back(event);
  };
  for (const auto& [id, step] : GetDefaultSteps()) {
    const std::vector<std::string>* configured = choreography.featureDefinitionIds.Find(EnumName(step.moment));
    if (!configured || Contains(*configured, id)) add(step.definition);
  }
  // The document's own definitions are taken whether or not a moment lists them.
  for (const auto& [id, definition] : choreography.featureDefinitions) add(definition);
  return events;
}

const SlotsFeatureDefinitionConfig& GetDefaultFeatureDefinition(std::string_view definitionId) {
  if (const DefaultStep* step = GetDefaultSteps().Find(definitionId)) return step->definition;
  throw ConfigException(fmt::format("Default step for id '{}' not defined!", definitionId));
}

}  // namespace velkor::slots
