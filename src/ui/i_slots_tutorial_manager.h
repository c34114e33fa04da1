#pragma once

namespace velkor::ui {

class ISlotsTutorialManager {
 public:
  virtual ~ISlotsTutorialManager() = default;
  /// At level one and without experience.
  virtual bool IsPlayerNew() const = 0;
  /// While this holds, the lobby offers nothing by itself and launches a game as soon as it is downloaded.
  virtual bool PlayerIsLevelOne() const { return false; }
  /// Forgets the progress that it holds in memory; before a failure dialog.
  virtual void Reset() {}
  /// Hides its overlay; before any dialog.
  virtual void DeactivateShroud() {}
  /// Whether the latest level unlocked a bet that is to be explained.
  virtual void SetShouldShowBetlineTutorial(bool /*shouldShow*/) {}
  virtual bool IsShroudActive() const { return false; }
  /// Whether a step of the slot tutorial is due.
  virtual bool HasTutorial() const { return false; }
  // A slot calls these when it waits for the player.
  virtual void ShowTutorialIfNeeded() {}
  virtual void ShowSecondSpinTutorialIfNeeded() {}
};

// STUB: tutorials are missing; everybody begins at the same home screen.
struct NoTutorial final : ISlotsTutorialManager {
  bool IsPlayerNew() const override { return false; }
};

}  // namespace velkor::ui
