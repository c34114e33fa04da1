#pragma once

#include "base/decimal.h"
#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "network/forward.h"
#include "network/models/award_info.h"
#include "network/models/inventory.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

enum class DeltaCurrencyType {
  Unknown,
  Credits,  // chips
  LevelIndexPoint,
  Experience,
  Loyalty,
  Premium,
  PremiumSilver,
  PremiumGold,
  Consumable,
};
ENUM_NAMES(DeltaCurrencyType, Unknown, Credits, LevelIndexPoint, Experience, Loyalty, Premium, PremiumSilver,
           PremiumGold, Consumable)

enum class DeltaReason {
  Unknown,
  BlackjackGamePlay,
  BoldPlayBonus,
  BonusGame,
  Challenge,
  CollectiblesCollectionComplete,
  Coupon,
  DailyBonus,
  BonusChest,
  FacebookAssociation,
  HourlyBonus,
  DoubleXpConversionBonus,
  LevelUp,
  ReelSpin,
  Panhandling,
  Purchase,
  ProgressiveJackpot,
  RatingBonus,
  VideoBonus,
  LadyLuckBonus,
  SideBet,
  Quest,
  QuestCampaign,
  SlotsGamePlay,
  VideoPokerGamePlay,
  DiceRoll,
  GachaDraw,
  GoBroke,
};
ENUM_NAMES(DeltaReason, Unknown, BlackjackGamePlay, BoldPlayBonus, BonusGame, Challenge, CollectiblesCollectionComplete,
           Coupon, DailyBonus, BonusChest, FacebookAssociation, HourlyBonus, DoubleXpConversionBonus, LevelUp, ReelSpin,
           Panhandling, Purchase, ProgressiveJackpot, RatingBonus, VideoBonus, LadyLuckBonus, SideBet, Quest,
           QuestCampaign, SlotsGamePlay, VideoPokerGamePlay, DiceRoll, GachaDraw, GoBroke)

/// One change of a balance, and why.
struct Delta {
  Decimal amount;
  DeltaCurrencyType currencyType = DeltaCurrencyType::Unknown;
  DeltaReason reason = DeltaReason::Unknown;
  std::optional<std::string> metaData;  // of a quest's reward: the milestone
};
void Describe(Fields& f, Delta& d);

/// What the player owns after a call, and the changes that led there, in the server's order.
struct Balances {
  Decimal credits, experience, levelIndexPoint, loyalty, premium, premiumSilver, premiumGold;
  int level = 0;
  std::vector<Delta> deltas;

  Decimal GetDeltaTotal(DeltaCurrencyType currency, DeltaReason reason) const;
  Decimal GetDeltaTotal(DeltaCurrencyType currency, DeltaReason reason,
                        const std::optional<std::string>& metaData) const;
};
void Describe(Fields& f, Balances& b);

/// Those of a call that has changed some. What it leaves out is negative, and stays as it was.
struct NewBalances : Balances {
  NewBalances();
};

/// A level, with what completing it is worth.
struct LevelInfo {
  Decimal creditsAwardedForCompletion, loyaltyAwardedForCompletion, premiumAwardedForCompletion,
      premiumSilverAwardedForCompletion, premiumGoldAwardedForCompletion;
  Decimal levelIndexPointTotal;
  int level = 0;
};
void Describe(Fields& f, LevelInfo& l);

/// The two loyalty meters in games: a bar and a fishbowl.
struct LoyaltyAccumulator {
  Decimal bananaFillPercent, bananaLoyaltyFull;
  bool bananaRolledOver = false;
  Decimal fishbowlFillPercent, fishbowlLoyaltyFull;
  bool fishbowlRolledOver = false;
  std::optional<int> loyaltyAwarded;  // by the bar's roll-over

  /// Whether the bar filled and started again.
  bool HasBananaRolledOver() const { return loyaltyAwarded ? *loyaltyAwarded > 0 : bananaRolledOver; }
};
void Describe(Fields& f, LoyaltyAccumulator& l);

/// The player's state after a call, which nearly every reply has under "Common". A reply's record keeps it in a
/// member `std::optional<CommonResponseBlock> common`; the controller's base class then sees to the rest. What concerns
/// a single feature is JSON, which that feature reads into its own records.
struct CommonResponseBlock {
  std::optional<NewBalances> balances;
  bool isLoyaltyAvailable = false;
  std::optional<LoyaltyAccumulator> loyaltyAccumulator;
  std::optional<LevelInfo> levelUpEvent;   // the new level, when the call led there
  std::optional<LevelInfo> nextLevelInfo;  // the one after the present level
  std::optional<CounterModels> counters;
  std::optional<BoostModels> boosts;
  std::optional<ConsumableStates> consumables;
  std::vector<AwardInfo> awardEvents;
  Json purchasePackages;
  Json previewQuests;
  bool sagaZoneComplete = false;
  bool unlockedSagaZone = false;
  Json completedSagaQuest, failedSagaQuest;
};
void Describe(Fields& f, CommonResponseBlock& c);

}  // namespace velkor::network
