#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

/// Takes the cost of a spin from the displayed balance; the server's reply then brings the real one.
class ISlotsChipSpender {
 public:
  virtual ~ISlotsChipSpender() = default;
  /// False when the player has too few chips, and is told so.
  virtual bool TryToSpendChips() = 0;
};

class BasicSlotsChipSpender final : public ISlotsChipSpender {
 public:
  INJECT(BasicSlotsChipSpender(const games::IBetModel& bets, player::PlayerProgressManager& player))
      : bets_(bets), player_(player) {}
  bool TryToSpendChips() override;

 private:
  const games::IBetModel& bets_;
  player::PlayerProgressManager& player_;
};

/// Spends the chips that offline slots keep on the device.
class LocalSlotsChipSpender final : public ISlotsChipSpender {
 public:
  INJECT(LocalSlotsChipSpender(const games::IBetModel& bets, player::PlayerProgressManager& player))
      : bets_(bets), player_(player) {}
  bool TryToSpendChips() override;

 private:
  const games::IBetModel& bets_;
  player::PlayerProgressManager& player_;
};

}  // namespace velkor::slots
