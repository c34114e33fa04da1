#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "onboarding/forward.h"
#include "onboarding/tutorial/tutorial_config.h"
#include "onboarding/tutorial/tutorial_targets.h"
#include "ui/dialogs/dialog_waits.h"

#include <memory>
#include <set>
#include <string>

namespace velkor::onboarding {

class ShroudPresenter;

/// Plays tutorial events, each step when the one before has finished. A step that can't be shown ends its event.
/// Several events may run at once; their shrouds and dialogs take turns.
class TutorialEventRunner {
 public:
  using Dependencies =
      Uses<ConfigManager, CoroutineRunner, ui::DialogServices, sequencer::IActionRouter, config::IAssetBundleLoader,
           ui::IDialogQueueManager, ui::ILegacyDialogFactory, network::ISignInFlow, ui::Interruptions,
           player::PlayerProgressManager, sequencer::PresetEventActionLoader>;

  TutorialEventRunner(Dependencies services, TutorialManager& manager, ShroudPresenter& shrouds)
      : services_(services), manager_(manager), shrouds_(shrouds), tasks_(services.Get<CoroutineRunner>()) {}

  /// `event` is one of `config`. Nothing happens while it runs already.
  void Run(std::shared_ptr<const TutorialConfig> config, const TutorialEventConfig& event, TutorialContext context);

 private:
  Task<> CoRun(std::shared_ptr<const TutorialConfig> config, const TutorialEventConfig& event, TutorialContext context);
  // These answer whether the event goes on.
  Task<bool> CoShowDialog(const TutorialEventMappingConfig& step);
  Task<bool> CoOfferSignIn();
  Task<bool> CoShowShroud(const TutorialConfig& config, const TutorialEventMappingConfig& step, double delay,
                          const TutorialContext& context);
  double GetSpinHintDelay() const;

  Dependencies services_;
  TutorialManager& manager_;
  ShroudPresenter& shrouds_;
  std::set<std::string> running_;
  TaskScope tasks_;
};

}  // namespace velkor::onboarding
