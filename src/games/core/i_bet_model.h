#pragma once

#include "base/decimal.h"

#include <span>

namespace velkor::games {

/// A betting tier that the server accepts for the current game.
struct ValidBettingTier {
  int bettingTier = 0;  // its number in the global table
  Decimal betMultiplier;
};

/// The bet of the game being played. A bet index is a position among the valid tiers, not a tier number.
/// The default bodies are those of a game without a bet.
class IBetModel {
 public:
  virtual ~IBetModel() = default;

  /// Builds the valid tiers from the loaded state.
  virtual void Init() {}
  /// A state has been loaded.
  virtual void StateUpdate() {}

  virtual int PreviousBetIndex() const { return 0; }
  virtual int CurrentBetIndex() const { return 0; }
  /// `CostToPlay` times `BetMultiplier`.
  virtual Decimal TotalBet() const { return 0; }
  virtual Decimal CostToPlay() const { return 0; }
  virtual Decimal BetMultiplier() const { return 0; }
  /// The total bet, or 0 when the next spin is free.
  virtual Decimal GetSpinCost() const { return 0; }
  virtual std::span<const ValidBettingTier> GetValidBetTiers() const { return {}; }

  /// Whether there is a lower bet and the player can afford the lowest.
  virtual bool CanReduceBet() const { return false; }
  /// Whether the bet is the highest that the player's level allows.
  virtual bool IsMaxBet() const { return false; }
  /// Whether there is a higher bet, and the balance would last a while at the highest.
  virtual bool CanRaiseBet() const { return false; }
  virtual int GetMaxBetIndex() const { return CurrentBetIndex(); }
  virtual int GetMinBetIndexByLevel(bool /*willLevelUp*/) const { return CurrentBetIndex(); }
  virtual int GetMaxBetIndexByLevel(bool /*willLevelUp*/) const { return CurrentBetIndex(); }
  /// Where the plus and the minus button lead; the current index when they lead nowhere.
  virtual int GetAddBetIndexByLevel() const { return 0; }
  virtual int GetMinusBetIndexByLevel() const { return 0; }
  /// The level that unlocks the next tier; 0 when no level does.
  virtual int GetNextBetIncreaseLevel() const { return 0; }
  /// How many of the valid tiers the player's level has reached.
  virtual int GetBetTierIndexForCurrentLevel() const { return 0; }
  /// Whether the player's level lies within the levels of this tier number.
  virtual bool IsAvailableBetTier(int /*bettingTier*/) const { return false; }

  /// Clamps to what the level allows, and signals the change even when there is none.
  virtual void SetBetlineIndex(int /*index*/) {}
  /// Selects the highest tier whose multiplier is at most this. False when there is none.
  virtual bool SetClosestBetTier(const Decimal& /*wagerPerLine*/) { return false; }
  /// The total bet of the highest tier that costs at most this, or else of the lowest.
  virtual Decimal GetClosestBet(const Decimal& /*numChips*/) const { return 0; }
  /// Selects that tier.
  virtual void SetBetToChipAmount(const Decimal& /*numChips*/) {}
  /// The same for the player's balance.
  virtual void SetBetToChipMax() {}
};

/// For games without a bet.
class DummyBetModel final : public IBetModel {};

}  // namespace velkor::games
