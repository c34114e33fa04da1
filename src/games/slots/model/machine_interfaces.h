#pragma once

#include "base/async/started_task.h"
#include "base/decimal.h"

#include <string>

/// What reels, wins and features ask of the machine that hosts them. The machine needs them too, so take these as
/// `Lazy`.
namespace velkor::slots {

/// The message line of the bet bar.
class IPopsicleMessage {
 public:
  virtual ~IPopsicleMessage() = default;

  virtual void ShowLinePaysMessage(const Decimal& totalWin, const std::string& paylineName, const Decimal& win) = 0;
  /// `win` includes the multiplier.
  virtual void ShowMultipliedLinePaysMessage(const Decimal& totalWin, const std::string& paylineName,
                                             const Decimal& win, int multiplier) = 0;
};

class ISpinButtonController {
 public:
  virtual ~ISpinButtonController() = default;

  /// The celebration has begun: the button offers to skip it.
  virtual void WinCelebration() = 0;
};

class IFreeSpinsController {
 public:
  virtual ~IFreeSpinsController() = default;

  /// Announces free spins that the latest spin has awarded, before its win is celebrated.
  virtual TaskHandle EarlyFreeSpinCelebration() = 0;
};

class IBasicSlotsController {
 public:
  virtual ~IBasicSlotsController() = default;

  virtual void SetManualPlayMode() = 0;
  /// Around a bonus game.
  virtual TaskHandle Pause() = 0;
  virtual TaskHandle Resume() = 0;
};

}  // namespace velkor::slots
