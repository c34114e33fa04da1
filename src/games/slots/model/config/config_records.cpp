// The JSON keys of the sections of a slot's document.

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::detail {

// The form for optional members doesn't cover maps as arrays.
using HighlightBoxes = OrderedMap<std::string, slots::HighlightBoxInfo>;
// Wraps the map's key-value form in the one for optionals, for the "HighlightBoxEffects" of a
// payline. A specialization must be declared before the first use that would instantiate the
// template, so it has to stay above the `Describe` functions.
template <>
inline constexpr FieldType kMemberType<std::optional<HighlightBoxes>, KeyValueArrayForm>{
    kHolderFunctions, &kHolderType<std::optional<HighlightBoxes>, &kMemberType<HighlightBoxes, KeyValueArrayForm>>};

}  // namespace velkor::detail

namespace velkor::slots {

// Reels.

void Describe(Fields& f, ReelStopConfig& c) {
  // No range is attached to these; `BasicSlotsConfig::Validate` limits the distances and times of
  // a stop.
  f("StopStrategy", c.stopStrategy)("MinimumOverSpin", c.minimumOverSpin)("BounceBack", c.bounceBack);
  // Both are in seconds, unlike the reel's own times: `Validate` multiplies them by 1000 before it
  // applies the limit.
  f("BounceBackTime", c.bounceBackTime)("SettleTime", c.settleTime);
}
void Describe(Fields& f, FreeSpinReelStripConfig& c) { f("Id", c.id)("Strips", c.strips, Names<"reel strip">); }
void Describe(Fields& f, ReelConfig& c) {
  // The text in `Names` is the same as in the `Defines` of "ReelStrips" at the end of this file. A
  // change to one of them must be made to the other.
  f("ReelStop", c.reelStop)("DefaultReelStrip", c.defaultReelStrip, Names<"reel strip">);
  f("DefaultRandomReelStrips", c.defaultRandomReelStrips, Names<"reel strip">);
  f("FreeSpinReelStrips", c.freeSpinReelStrips, Names<"reel strip">);
  f("FreeSpinModeReelStrips", c.freeSpinModeReelStrips);
  // "Rows" is a count, yet it carries the "row" tag that paylines and anticipation rules refer to.
  // Rows are counted from 0, so a count of 3 has the visible rows 0 to 2.
  f("Rows", c.rows, Defines<"row">)("ZeroPosition", c.zeroPosition)("SymbolOffset", c.symbolOffset);
  f("ColliderCenter", c.colliderCenter)("ColliderSize", c.colliderSize)("Anchor", c.anchor);
  // "SymbolPadding" applies at both ends of the reel, while the pre- and post-padding extend one
  // end each. `Validate` holds each of the three to 0 to 100.
  f("SymbolPrePadding", c.symbolPrePadding)("SymbolPadding", c.symbolPadding);
  f("SymbolPostPadding", c.symbolPostPadding)("SymbolPoolSize", c.symbolPoolSize);
  f("BackSpinTime", c.backSpinTime)("BackSpinDistance", c.backSpinDistance)("SpinSpeed", c.spinSpeed, Positive);
  // The upper bound repeats `kLongestMotion` of basic_slots_config.cpp, so the two must be changed
  // together. The lower bound is stricter than in `ValidateMotion`, which accepts negative values
  // of the same size.
  constexpr auto& kTime = Within<0, 30'000>;  // a longer spin is refused
  f("AccelerationTime", c.accelerationTime, kTime)("SpinStartDelay", c.spinStartDelay, kTime);
  f("SpinStopDelay", c.spinStopDelay, kTime);
  // These and the outro times have no range here; `Validate` limits their size to 30000 in either
  // direction.
  f("SlamStopDelay", c.slamStopDelay)("IntroDropInDelay", c.introDropInDelay)("IntroDropInTime", c.introDropInTime);
  f("OutroRiseOutDelay", c.outroRiseOutDelay)("OutroRiseOutTime", c.outroRiseOutTime);
  // "OrderedSymbols" lists row numbers of this one reel by event, and they may lie in the padding.
  // The key of the same name in the document lists cells.
  f("NudgeOrder", c.nudgeOrder)("OrderedSymbols", c.orderedSymbols);
}
void Describe(Fields& f, ReelStrip& s) {
  // An empty strip is accepted here and reported by `FindMistakes`.
  f("Symbols", s.symbols, Names<"symbol">);
  f("InsertionConstraintPairs", s.insertionConstraintPairs, Names<"symbol">);
}
void Describe(Fields& f, ReelStripSymbolPairInsertionsConfig& c) {
  f("UpperSymbols", c.upperSymbols)("LowerSymbols", c.lowerSymbols);
  // Of the three lists, this one is tied to the document's symbols; the two above carry no rule.
  f("InsertSymbols", c.insertSymbols, Names<"symbol">);
}
void Describe(Fields& f, AnticipationConfig::RuleConfig& c) {
  // The group refers to the "Group" key of an entry in "SymbolGroupBindings".
  f("ReelIndex", c.reelIndex, Names<"reel">)("AnticipatedGroup", c.anticipatedGroup, Names<"symbol group">);
  // The lengths of these lists enter the highest count that `AddMistakesOfCounts` allows, so a
  // repeated entry would raise it: reels 0 and 0 would count as two. Either list may be empty,
  // which has a meaning of its own there.
  f("Reels", c.reels, Distinct & Names<"reel">)("Rows", c.rows, Distinct & Names<"row">);
  // Zero is allowed here, unlike in the counts of a payline celebration. The upper bound depends
  // on the reels and is checked in `AddMistakesOfCounts`.
  f("SymbolCounts", c.symbolCounts, Filled & Distinct & NotNegative);
}
void Describe(Fields& f, AnticipationConfig& c) { f("Rules", c.rules); }

// Symbols.

void Describe(Fields& f, SymbolConfig& c) {
  // Once a symbol has any value that isn't the default, `GetRequiredBundles` demands a prefab.
  // Setting "ShowHighlightBox" alone to another value is enough for that.
  f("Prefab", c.prefab)("ShowHighlightBox", c.showHighlightBox)("ShowHighlightEffect", c.showHighlightEffect);
  // Both "Win" and "Payline" define effects under this tag.
  f("HighlightBoxEffectId", c.highlightBoxEffectId, Names<"highlight box effect">);
  f("Reels", c.reels, Distinct & Names<"reel">);
}
void Describe(Fields& f, TallSymbolConfig& c) {
  // "MainIndex" is a position in "Symbols" from 0, so with three parts it may be 0 to 2.
  // `ValidateTallSymbols` checks it, as the range depends on the list.
  f("Id", c.id)("Symbols", c.symbols, Names<"symbol">)("MainIndex", c.mainIndex);
  f("PartialTallSymbolReplacements", c.partialTallSymbolReplacements, Names<"symbol">);
}
// The position is an offset in reels and rows, not a fixed cell. One part must be at [0,0].
void Describe(Fields& f, CombinableSymbolConfig& c) { f("Symbol", c.symbol, Names<"symbol">)("Position", c.position); }
void Describe(Fields& f, CombinedSymbolConfig& c) {
  // The id refers to a symbol and doesn't define one, so the combined symbol also needs an entry
  // in "Symbols".
  f("CombinedSymbolId", c.combinedSymbolId, Names<"symbol">)("CombinableSymbols", c.combinableSymbols);
}
void Describe(Fields& f, SymbolMapCounterState& c) {
  f("CounterId", c.counterId, Names<"slot counter">)("Values", c.values);
}
void Describe(Fields& f, SymbolMapCondition& c) { f("CounterStates", c.counterStates); }
void Describe(Fields& f, ModeMap& c) {
  f("QualifyingBetTiers", c.qualifyingBetTiers, Distinct & Names<"bet tier">)("Mode", c.mode);
  f("Map", c.map, Names<"symbol">)("Condition", c.condition);
}
void Describe(Fields& f, SymbolMapping& c) {
  f("IdGroup", c.idGroup, Filled & Names<"symbol">)("Modes", c.modes, Filled);
}
void Describe(Fields& f, SymbolGroupBindingConfig& c) {
  // "Group" is the key that the document's `Defines<"symbol group", "Group">` mentions, so
  // renaming it here means renaming it there.
  f("Group", c.group)("Symbols", c.symbols, Filled & Names<"symbol">);
}
void Describe(Fields& f, SymbolRefillOriginConfig& c) {
  f("Position", c.position)("RefillDirection", c.refillDirection);
}
void Describe(Fields& f, SymbolInteractionsConfig& c) {
  // An empty origin is reported by `FindMistakes` with the index of the entry.
  f("OriginKey", c.originKey, Names<"interaction key">);
  f("DestinationKey", c.destinationKey, Names<"interaction key">);
}

// Wins.

void Describe(Fields& f, SymbolHighlightLayerConfig& c) {
  f("SortingLayerWinBG", c.sortingLayerWinBG)("SortingLayerWinFG", c.sortingLayerWinFG);
  f("SortingLayerBG", c.sortingLayerBG)("SortingLayerFG", c.sortingLayerFG)("SortingLayerSymbol", c.sortingLayerSymbol);
  f("SortingLayerSubSymbol", c.sortingLayerSubSymbol)("SortingLayerSubSymbolWin", c.sortingLayerSubSymbolWin);
  f("SetSymbolSortingLayers", c.setSymbolSortingLayers);
}
// `GetRequiredBundles` demands this prefab for the payline's box and for each of its effects.
void Describe(Fields& f, HighlightBoxInfo& c) { f("Prefab", c.prefab)("Offset", c.offset); }
void Describe(Fields& f, WinningAmountTextInfo& c) { f("Prefab", c.prefab); }

/// Without "HighlightBoxEffects", whose form differs between the sections.
static void DescribeDisplay(Fields& f, WinDisplayConfig& c) {
  // The base is described into the same `Fields`, so the sorting layers sit beside
  // "CycleDisplayTime" and not in an object of their own.
  Describe(f, static_cast<SymbolHighlightLayerConfig&>(c));
  f("CycleDisplayTime", c.cycleDisplayTime)("CycleNextDelay", c.cycleNextDelay)("HighlightBox", c.highlightBox);
  f("SymbolLayers", c.symbolLayers);
}
void Describe(Fields& f, WinConfig& c) {
  DescribeDisplay(f, c);
  // Here the map keeps its default form, while the payline section writes it as an array of keys
  // and values. That is why `DescribeDisplay` leaves it out.
  f("HighlightBoxEffects", c.highlightBoxEffects, Defines<"highlight box effect">)(
      "WinHighlightType", c.winHighlightType)("WinAmount", c.winAmount);
}
void Describe(Fields& f, PaylineConfig& c) {
  // "StyleId" refers to an entry of "LineStyles" in the same payline section.
  f("Id", c.id)("Pos", c.pos, Names<"row">)("Material", c.material)("StyleId", c.styleId, Names<"line style">);
}
void Describe(Fields& f, LineStyle& c) {
  f("Id", c.id)("OffsetPoints", c.offsetPoints)("LineWidth", c.lineWidth)("Material", c.material)("Color", c.color);
  f("RoundCornerRadius", c.roundCornerRadius)("Decorations", c.decorations, Names<"line decoration">);
}
void Describe(Fields& f, SinglePaylineDecoration& c) {
  // The anchor point carries the "reel" tag, so it is given as a reel of the document.
  f("Id", c.id)("GameObjectName", c.gameObjectName)("AnchorToPoint", c.anchorToPoint, Names<"reel">)("Offset",
                                                                                                     c.offset);
  f("Scale", c.scale)("Rotation", c.rotation)("Prefab", c.prefab)("HideInShowAll", c.hideInShowAll);
}
void Describe(Fields& f, PaylineSegmentConfig& c) { f("BundleName", c.bundleName)("SegmentAssets", c.segmentAssets); }
void Describe(Fields& f, PaylinesConfig& c) {
  DescribeDisplay(f, c);
  // The member is an optional map, so this form depends on the `kMemberType` specialization at the
  // top of the file.
  f("HighlightBoxEffects", c.highlightBoxEffects, AsKeyValueArray & Defines<"highlight box effect">);
  f("Lines", c.lines, Distinct & Names<"row">)("LineConfigs", c.lineConfigs);
  // The styles refer to decorations by name, and single lines refer to the styles.
  f("LineStyles", c.lineStyles, Defines<"line style">)("Decorations", c.decorations, Defines<"line decoration">);
  f("BlockingPanel", c.blockingPanel)("Material", c.material)("WinningAmountText", c.winningAmountText);
  f("PaylineType", c.paylineType)("PaylineSegment", c.paylineSegment);
  f("Parent", c.parent)("Anchor", c.anchor)("Offset", c.offset)("OffsetIn", c.offsetIn)("OffsetOut", c.offsetOut);
  f("ShowAllOffset", c.showAllOffset)("PaylineOffsetModifier", c.paylineOffsetModifier);
  f("SortingLayerBlocker", c.sortingLayerBlocker)("SortingLayerPayline", c.sortingLayerPayline);
  f("PaylineHighlightType", c.paylineHighlightType)("SymbolHighlightDelays", c.symbolHighlightDelays, NotNegative);
  f("ShowAllPaylineFirst", c.showAllPaylineFirst)("HideAmountForPayline", c.hideAmountForPayline);
  f("CycleMaskTime", c.cycleMaskTime)("OffsetPaylineInShowAll", c.offsetPaylineInShowAll);
  f("MaskOffset", c.maskOffset)("DefaultStyleId", c.defaultStyleId);
}
void Describe(Fields& f, FillPaylineCelebrationInfo& c) {
  // A count must be at least 1 here, and `AddMistakesOfCounts` reports one above the number of
  // reels: with 5 reels, 1 to 5 pass.
  f("Id", c.id)("Group", c.group, Names<"symbol group">)("Counts", c.counts, Filled & Distinct & Positive);
}

// Controls.

void Describe(Fields& f, SpinModeButtonStateOverride& c) {
  f("Id", c.id)("ActivationColor", c.activationColor);
  f("PluralKey", c.pluralKey)("SingularKey", c.singularKey)("LastKey", c.lastKey);
}
void Describe(Fields& f, SpinButtonConfig& c) {
  f("GameObjectName", c.gameObjectName)("IdlePrefab", c.idlePrefab)("IdleOffset", c.idleOffset)("IdleTime", c.idleTime);
  f("OnDown", c.onDown)("OnUp", c.onUp)("OnPress", c.onPress);
  f("NormalKey", c.normalKey)("AutoOnKey", c.autoOnKey)("AutoStopKey", c.autoStopKey);
  f("StopKey", c.stopKey)("SkipKey", c.skipKey);
  f("DefaultActivationColor", c.defaultActivationColor)("FreeSpinActivationColor", c.freeSpinActivationColor);
  f("InactiveColor", c.inactiveColor)("FreeSpins", c.freeSpins);
}
void Describe(Fields& f, PopsicleConfig& c) {
  f("Prefab", c.prefab)("LinePaysMessageKey", c.linePaysMessageKey);
  f("MultipliedLinePaysMessageKey", c.multipliedLinePaysMessageKey);
  // The bundles of the five button sounds are gathered by a list in `GetRequiredBundles`; another
  // sound key would need an entry there as well.
  f("PlusButtonSound", c.plusButtonSound)("MinusButtonSound", c.minusButtonSound);
  f("AutoSpinButtonSound", c.autoSpinButtonSound)("MaxButtonSound", c.maxButtonSound);
  f("LockedButtonSound", c.lockedButtonSound);
  f("IdleMessageKeyArgs", c.idleMessageKeyArgs)("LoopIdleMessageTime", c.loopIdleMessageTime);
  f("FreeSpinsMultiplier", c.freeSpinsMultiplier)("SpinMessageKey", c.spinMessageKey);
  f("FreeSpinsMessageKey", c.freeSpinsMessageKey)("TotalWinMessageKey", c.totalWinMessageKey);
  f("TotalWinWithScatterPayMessageKey", c.totalWinWithScatterPayMessageKey);
}
void Describe(Fields& f, PaylineCardConfig& c) { f("Prefab", c.prefab)("PaylineDisplay", c.paylineDisplay); }
void Describe(Fields& f, PaytableConfig& c) {
  // If the section is present its prefab is required, and so is that of "PaylineCard" when there
  // is one.
  f("Prefab", c.prefab)("PaylineCard", c.paylineCard)("JackpotCard", c.jackpotCard);
}

// Features.

void Describe(Fields& f, SlotsFeatureDefinitionConfig& c) {
  f("Feature", c.feature)("ServerEventId", c.serverEventId)("EventSequenceIds", c.eventSequenceIds);
}
void Describe(Fields& f, SlotsFeaturesChoreographyConfig& c) {
  f("FeatureDefinitions", c.featureDefinitions)("FeatureDefinitionIds", c.featureDefinitionIds);
}
void Describe(Fields& f, BatchedVelkorCounterEventConfig& c) {
  // The batch defines a "batched event" but lists "counter event" names, so the two kinds of id
  // are kept apart.
  f("BatchedEventId", c.batchedEventId, Defines<"batched event">)("EventIds", c.eventIds,
                                                                  Filled & Names<"counter event">);
}

// The document.

void Describe(Fields& f, SlotsStateInitConfig& c) {
  // The section may be absent from the document; `DefaultInitSettingId` then throws when it is
  // asked.
  f("DefaultInitSettingId", c.defaultInitSettingId, Names<"init setting">);
}
void Describe(Fields& f, BasicSlotsConfig& c) {
  // The keys of the base class share the top level with those below, so a new key must differ from
  // both sets.
  Describe(f, static_cast<games::GameConfig&>(c));
  // A reel has no id of its own: the rules and cells of the document refer to it by its position,
  // counted from 0 at the left.
  f("Init", c.init)("Reels", c.reels, Defines<"reel">);
  f("ReelStrips", c.reelStrips, AsKeyValueArray & Defines<"reel strip">);
  f("ReelStripSymbolPairInsertions", c.reelStripSymbolPairInsertions);
  // The same range as for a reel's times; `Validate` applies the upper bound again.
  f("MinimumSpinTime", c.minimumSpinTime, Within<0, 30'000>)("Anticipation", c.anticipation);
  // The symbol names used by strips, groups and combined symbols refer to the keys of this map,
  // which `GetSymbolConfig` also searches.
  f("Symbols", c.slotsSymbols, AsKeyValueArray & Defines<"symbol">)("TallSymbols", c.tallSymbols)("CombinedSymbols",
                                                                                                  c.combinedSymbols);
  // The second argument gives the key that holds the name, as a binding is identified by "Group"
  // and has no "Id".
  f("SymbolMap", c.symbolMap)("SymbolGroupBindings", c.symbolGroupBindings, Defines<"symbol group", "Group">);
  f("Payline", c.payline)("Win", c.win)("ScatterWin", c.scatterWin);
  f("FillPaylineCelebration", c.fillPaylineCelebration);
  f("SpinButton", c.spinButton)("Popsicle", c.popsicle)("FreeSpinAccumulator", c.freeSpinAccumulator);
  f("Paytable", c.paytable)("PaytableId", c.paytableId);
  f("FeaturesChoreography", c.featuresChoreography)("BatchedVelkorCounterEvents", c.batchedVelkorCounterEvents);
  // The order within each list matters, because `GetOrderedSymbolIndex` returns a cell's position
  // in it.
  f("OrderedSymbols", c.orderedSymbols)("SymbolRefillOrigins", c.symbolRefillOrigins);
  f("SymbolInteractions", c.symbolInteractions)("BetTierAward", c.betTierAward);
}

}  // namespace velkor::slots
