#pragma once

#include "framework/i_loadable.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// What the tutorials about boosters point at; null when there is no such button.
class IBoosterTutorialTargets {
 public:
  virtual ~IBoosterTutorialTargets() = default;
  /// The trigger button of the first booster that the player has, and that of the highlighted one.
  virtual GameObject* GetBoosterHighlightTutorialGameObject() const = 0;
  virtual GameObject* GetBoosterTriggerTutorialGameObject() const = 0;
};

/// What screens and games ask of the tutorials and tell them. The default bodies are an edition without that tutorial.
class ISlotsTutorialManager : public ILoadable {
 public:
  Task<> CoLoad() override { co_return; }
  /// Runs that event of the document "TutorialMeta".
  virtual void DoTutorialEventSequenceAction(std::string_view /*tutorialEventId*/) {}

  /// At level one and without experience.
  virtual bool IsPlayerNew() const = 0;
  /// While this holds, the lobby offers nothing by itself and launches a game as soon as it is downloaded.
  virtual bool PlayerIsLevelOne() const { return false; }
  /// Stops waiting for a screen that was loading; before a failure dialog.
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
  // The booster inventory calls these. The targets end with the slot.
  virtual void DoSlotsBoosterTutorial(IBoosterTutorialTargets&) {}
  virtual void DoSlotsBoosterTriggerTutorial(IBoosterTutorialTargets&) {}
  virtual void DoSlotsBoosterExpiredTutorial(IBoosterTutorialTargets&) {}
  virtual void DoBoosterInventoryButtonShroud(GameObject& /*button*/) {}
  // Sequences about collections call these.
  virtual void DoFirstCollectibleShroud() {}
  virtual void DoFinishFirstCollectibleShroud() {}
  // The saga calls these. The first two point at the tasks button of its widget, once per installation.
  virtual void DoSagaTutorial(GameObject& /*tasksButton*/) {}
  virtual void DoSagaChallengeWildTutorial(GameObject& /*tasksButton*/) {}
  virtual void DoSagaChallengeViewMapShroud(GameObject& /*button*/) {}
  virtual void DoShowDialogJourneyWelcome() {}
};

/// Shows nothing, and treats nobody as new.
struct NoTutorial final : ISlotsTutorialManager {
  bool IsPlayerNew() const override { return false; }
};

}  // namespace velkor::ui
