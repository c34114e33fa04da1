/*
 * Describes which slot features run at which moment and which event sequences they use. A moment's
 * name leads through `featureDefinitionIds` to a list of definition ids, an id leads through
 * `featureDefinitions` to a definition, and that gives the feature's kind and its sequence ids by
 * role. The structs hold data only and are linked by strings, so renaming an id means changing it
 * wherever it is used.
 */
#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::slots {

enum class SlotsFeatureType {
  Unknown,
  NudgingReel,
  TumblingReel,
  WinLineMultiplier,
  ScatterWinMultiplier,
  TransformSymbol,
  ExpandingSymbol,
  ConnectSymbol,
  Accumulator,
  AccumulateMax,
  StickySymbol,
  StickySymbolUpdate,
  StickySymbolRemove,
  StickySymbolRecover,
  RandomSymbol,
  AllSymbols,
  OverlayingReel,
  EarlySymbolTransform,
  VelkorCounterRecover,
  VelkorCounter,
  BatchedVelkorCounter,
  ReelStripSwapper,
  TumblingReelFinalCelebration,
};
// Repeats the enumerators above, so a new kind has to be entered in both lists.
ENUM_NAMES(SlotsFeatureType, Unknown, NudgingReel, TumblingReel, WinLineMultiplier, ScatterWinMultiplier,
           TransformSymbol, ExpandingSymbol, ConnectSymbol, Accumulator, AccumulateMax, StickySymbol,
           StickySymbolUpdate, StickySymbolRemove, StickySymbolRecover, RandomSymbol, AllSymbols, OverlayingReel,
           EarlySymbolTransform, VelkorCounterRecover, VelkorCounter, BatchedVelkorCounter, ReelStripSwapper,
           TumblingReelFinalCelebration)

/// The roles of the events that a feature raises.
enum class FeatureEventKey {
  Start,
  End,
  Symbol,
  TallSymbol,
  Legacy,
  Reel,
  InitialCelebration,
  RemoveStart,
  RemoveSymbol,
  RemoveEnd,
  SymbolPayStart,
  SymbolPay,
  SymbolPayEnd,
  TumbleStart,
  TumbleSymbol,
  TumbleEnd,
  FinalCelebration,
  ValueUpdate,
  StateUpdate,
};
ENUM_NAMES(FeatureEventKey, Start, End, Symbol, TallSymbol, Legacy, Reel, InitialCelebration, RemoveStart, RemoveSymbol,
           RemoveEnd, SymbolPayStart, SymbolPay, SymbolPayEnd, TumbleStart, TumbleSymbol, TumbleEnd, FinalCelebration,
           ValueUpdate, StateUpdate)

struct SlotsFeatureDefinitionConfig {
  // Stays `Unknown` until a kind is set, so an incomplete definition is not taken for a real
  // feature.
  SlotsFeatureType feature = SlotsFeatureType::Unknown;
  std::string serverEventId;  // empty: any event of the feature's kind
  OrderedMap<FeatureEventKey, std::string> eventSequenceIds;
};
void Describe(Fields& f, SlotsFeatureDefinitionConfig& c);

/// Which features run at which moment. Definitions and moments that it lacks have built-in defaults.
struct SlotsFeaturesChoreographyConfig {
  OrderedMap<std::string, SlotsFeatureDefinitionConfig> featureDefinitions;
  // The vector keeps its order and can hold an id twice; an id missing from `featureDefinitions`
  // can still name a built-in definition.
  OrderedMap<std::string, std::vector<std::string>> featureDefinitionIds;  // by the name of the `SlotsMoment`
};
void Describe(Fields& f, SlotsFeaturesChoreographyConfig& c);

/// Counter events that are presented together.
struct BatchedVelkorCounterEventConfig {
  std::string batchedEventId;
  std::vector<std::string> eventIds;
};
void Describe(Fields& f, BatchedVelkorCounterEventConfig& c);

}  // namespace velkor::slots
