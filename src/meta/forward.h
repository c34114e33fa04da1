/*
 * Declares the types of this namespace by name, so that headers can mention them in references,
 * pointers and signatures without including their definitions. Code that creates one or uses its
 * members still needs the full header.
 */
#pragma once

#include "social/forward.h"

#include <cstdint>

namespace velkor::meta {
class ActiveTimersModel;
class BasicGachaApiController;
class BonusGameEndedSignal;
class BonusGameStartedSignal;
class CollectionDataModel;
class CollectionInventoryController;
class CollectionsApiController;
// The keyword should match the definition, since some compilers warn when struct and class are
// mixed.
struct Consumable;
class ConsumableInventoryBILogger;
class FelganDrawPackagesMetaModel;
class FelganStoreGroupBITracker;
struct GachaCheatData;
class HourlyBonusModel;
class IChallengeSlot;
class IDailyGift;
class ILevelUpController;
class LevelUpController;
class NodeLeaderboard;
class PellaqController;
class PendingConsumables;
class PurchaseBonusController;
class QuessaBoostsModel;
class QuessaConsumablesApiController;
class QuessaConsumablesModel;
struct QuessaSignals;
class QuessaTagger;
class QuestEventTracker;
class QuestMetaModel;
class QuestModel;
struct QuestSpinEvent;
class SagaApiController;
// An unscoped look at the values isn't possible here, but the fixed underlying type makes the enum
// complete; the definition must repeat the same type.
enum class SagaBiEnum : uint8_t;
class SagaBILogger;
class SagaChallengeStarter;
class SagaEventActionFactory;
class SagaLeaderboards;
class SagaMap;
class SagaMapMetaModel;
class SagaMapPageController;
class SagaMetaModel;
struct SagaNode;
class SagaQuestModel;
class SagaWidgetButtons;
class TriggeredOfferController;
}  // namespace velkor::meta
