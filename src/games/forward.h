/*
 * Declares the names of game types, grouped by namespace, so that headers can mention them by
 * pointer or reference without including their definitions. Code that calls a method, needs the
 * size or derives from a type must still include the header that defines it.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::bonus {
// An entry must stand in the same namespace as its definition. In another one it would declare a
// second type that is never completed, and the error would only show where the type is used.
class BasicPickerAwardBuilder;
class BasicPickerController;
class BasicPickerModel;
class BasicPickerView;
class BonusGameAwardCalculator;
class BonusGameFlow;
class BonusGameModel;
class BonusGameProgress;
class ChoiceKeyMap;
class IBonusGameHost;
class IBonusGameJackpots;
}  // namespace velkor::bonus

namespace velkor::casual {
class BasicDiceModel;
class CasualGamePrizes;
}  // namespace velkor::casual

namespace velkor::games {
struct BasicSlotsBetTierState;
class BonusGameBetModel;
class GameCheatResolver;
// WinCelebrationResolver's header names this only inside a reference to its source; the fields are
// needed in the .cpp, which includes game_config.h. Keep struct or class as in the definition: the
// language accepts a mismatch, but MSVC puts the keyword into its decorated names, so linking can
// fail.
struct GameConfig;
class GameInitializer;
class GameReloader;
struct GameSignals;
class GameStateLoader;
class GameTransferResolver;
class IBetModel;
class IGameEntryExitController;
struct ProgressiveWinSpinEventData;
struct QuestSpinEventData;
class ReelSpinEvents;
class ResumeSignal;
struct ScatterWinMultiplierSpinEventData;
class ServerGameId;
struct SpinEvent;
class SubGameLoader;
struct SymbolRefill;
struct TumbleEvent;
class VelkorContextView;
class ViewSpecificCheats;
class WinCelebrationResolver;
struct WinLineMultiplier;
struct WinLineMultiplierSpinEventData;
}  // namespace velkor::games

namespace velkor::jackpots {
// ProgressiveController isn't listed here, so bonus_game_jackpots.h declares it for itself.
class ProgressivesMetaModel;
}

namespace velkor::slots {
class AutomaticPlaysModel;
class BasicSlotsBILogger;
struct BasicSlotsConfig;
class BasicSlotsModel;
class BasicSlotsNetworkDelegate;
struct BasicSlotsSignals;
struct BasicSlotsSpin;
struct BasicSlotsState;
class FreeSpinsController;
class FreeSpinsModel;
class GameSidebarController;
class IBasicSlotsController;
class IProgressiveSlotsController;
class IQuestSlotsController;
class ISlamStopController;
class ISlotConsumables;
class ISlotSymbolLookup;
class IStickySubSymbolsModel;
class IWinDisplay;
class JackpotCheatResolver;
struct LatestSlotsSpin;
class LatestSlotsSpinResultCache;
class LatestSpinSource;
class NewPopsicle;
class NewPopsicleMessage;
struct PaylinesConfig;
class PaylinesEventsController;
class PlayfieldModel;
class PlayfieldSwitcher;
struct PopsicleConfig;
class PreTransformSymbolModel;
class ReelEventsController;
class ReelsInteractionController;
class ReelStripsModel;
class ReelStripSwapper;
class ReelsView;
class ReelView;
struct SharedSlotSignals;
class SlotBetController;
class SlotBonusGames;
class SlotHooks;
struct SlotOptions;
class SlotsCommonEventParamsFactory;
class SlotsGameFeaturesController;
class SlotSidebar;
class SlotsLockingModel;
class SlotsPlayfield;
class SlotsResponseRequester;
class SlotsSymbolFactory;
class SlotSymbolLookup;
class SlotSymbolView;
class SlotSymbolViews;
class SpinButtonController;
class SpinCelebration;
// A scoped enum declared without a type has int beneath it, so it is complete here and can be
// passed by value. Its definition can't choose another underlying type unless this line names the
// same one.
enum class SpinState;
class SpinTimer;
class SubSymbolController;
class SymbolFactory;
class SymbolGroupCountCache;
class SymbolGroupCountEvents;
class SymbolInteractionEventParamsFactory;
class SymbolMapper;
class SymbolMapSwapController;
class SymbolWinController;
class TallSymbolsModel;
struct Tumble;
class TumbleFactory;
class TumbleStateModel;
class ValidBettingTiersFactory;
class WinCelebrationEvents;
class WinningCombinationsController;
class WinViews;
}  // namespace velkor::slots
