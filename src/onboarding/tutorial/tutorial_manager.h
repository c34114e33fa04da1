#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "onboarding/forward.h"
#include "onboarding/tutorial/shroud_presenter.h"
#include "onboarding/tutorial/tutorial_event_runner.h"
#include "onboarding/tutorial/tutorial_targets.h"
#include "ui/i_slots_tutorial_manager.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::onboarding {

inline constexpr std::string_view kSpinHintEvent = "HintLevelOnePlayerToTapSpin";
inline constexpr std::string_view kBenefitsDialog = "FacebookBenefitsDialog";

/// What the editions' tutorials share. It holds the document "TutorialMeta", follows changes of screen and runs events.
/// Which event is due, and what a target id means, is up to the edition.
class TutorialManager : public ui::ISlotsTutorialManager, public ShroudPresenter::Owner {
 public:
  using Dependencies = Uses<TutorialEventRunner::Dependencies, ShroudPresenter::Dependencies, config::ConfigsMap,
                            EventManager, PlayerPrefs>;

  Task<> CoLoad() override;
  void DoTutorialEventSequenceAction(std::string_view tutorialEventId) final { Run(tutorialEventId); }

  bool IsPlayerNew() const final;
  bool PlayerIsLevelOne() const final;
  void Reset() final { shrouds_.SetScreenLoading(false); }
  void DeactivateShroud() override { shrouds_.Deactivate(); }
  bool IsShroudActive() const final { return shrouds_.IsActive(); }
  void SetShouldShowBetlineTutorial(bool shouldShow) final { shouldShowBetlineTutorial_ = shouldShow; }
  bool HasTutorial() const override { return shouldShowBetlineTutorial_; }
  void ShowTutorialIfNeeded() final;

  /// Points at the spin button, once for each visit to a slot at level one.
  void DoSlotsIntroTutorial();
  /// The player has left the slots.
  void ResetSlotsIntro() { isTutorialSlotIntroDone_ = false; }
  /// Null for an unknown id, and when the open screen has no such object.
  virtual GameObject* GetTutorialGameObject(std::string_view targetId, const TutorialContext& context) = 0;

  void LockInterface(float /*lockSpinButtonDuration*/) override {}
  void OnShroudDismissed() final { DeactivateShroud(); }
  void OnShroudFailed() override {}

 protected:
  explicit TutorialManager(Dependencies services);

  /// A screen has opened.
  virtual void CheckTutorialStates(const sequencer::EventAction& screen) = 0;
  virtual void OnMissingEvent(std::string_view /*tutorialEventId*/) {}

  void Run(std::string_view tutorialEventId, TutorialContext context = {});
  /// Those of the document whose screen this is, in its order.
  std::vector<std::string> GetEventsOf(const sequencer::EventAction& screen) const;
  /// True once for each installation. The preference then holds `shownValue`, which is 0 or 1.
  bool TakeFirstTime(std::string_view key, int shownValue = 0);
  /// At level one, after each spin that brought experience. Offline slots bring none, so there it would never end.
  bool TakeSpinHint();
  bool IsTutorialSlotIntroDone() const { return isTutorialSlotIntroDone_; }
  bool IsSignedIn() const;

  Dependencies services_;
  PlayerPrefs& prefs_;
  const player::PlayerProgressManager& progress_;
  Logger& log_;
  TutorialTargets targets_;
  ShroudPresenter shrouds_;

 private:
  void OnScreenOpened();

  std::shared_ptr<const TutorialConfig> config_;  // null when it can't be loaded
  bool shouldShowBetlineTutorial_ = false, isTutorialSlotIntroDone_ = false;
  std::optional<Decimal> hintedAt_;  // the experience
  TutorialEventRunner runner_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::onboarding
