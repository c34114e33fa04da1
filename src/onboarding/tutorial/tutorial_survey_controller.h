#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "onboarding/forward.h"

#include <cstddef>
#include <memory>
#include <set>

namespace velkor::onboarding {

class HQTutorialManager;
struct TutorialSurvey;

/// Decides what a new player meets in a slot. The default bodies do nothing.
class ITutorialSurveyController : public ILoadable {
 public:
  Task<> CoLoad() override { co_return; }
  /// The player's answer to the question whether to be guided.
  virtual void SurveyDialogSetActiveFlag(bool /*isActive*/) {}
};

/// The partner edition's guided first play. For a player who has accepted, the steps of the document "TutorialSurvey"
/// run in its slot, each after its number of spins, and the next spin completes it. Everybody else gets the slot intro.
/// Nothing of this is stored.
class TutorialSurveyController final : public ITutorialSurveyController {
 public:
  using Dependencies = Uses<config::ConfigsMap, EventManager, ui::IMainController, slots::SharedSlotSignals>;

  INJECT(TutorialSurveyController(Dependencies services, HQTutorialManager& manager));

  Task<> CoLoad() override;
  void SurveyDialogSetActiveFlag(bool isActive) override;

 private:
  void OnScreenOpened();
  void OnSpinStarted();
  void DoSurveyStep();
  bool HasStepsLeft() const;

  Dependencies services_;
  HQTutorialManager& manager_;
  std::shared_ptr<const TutorialSurvey> survey_;  // null when it can't be loaded
  int spinNumber_ = 0;
  std::set<size_t> startedSteps_;
  bool isStepInProgress_ = false;
  Subscription spinStateChanged_;
  Subscriptions subscriptions_;
};

/// The other editions have only the slot intro.
class DMTutorialSurveyController final : public ITutorialSurveyController {
 public:
  using Dependencies = Uses<EventManager, ui::IMainController>;

  INJECT(DMTutorialSurveyController(Dependencies services, TutorialManager& manager));

 private:
  Subscription screenOpened_;
};

}  // namespace velkor::onboarding
