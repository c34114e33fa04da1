#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/uses.h"
#include "engine/scene/ref.h"
#include "sequencer/routing/event_action.h"
#include "ui/forward.h"
#include "ui/transitions/i_transition.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// A loading screen built from the element document that the transition id names. Its sequence "Intro" covers the
/// screen and "Outro" uncovers it. One that can't be built is logged and covers nothing, so the screen still changes.
class ConfiguredTransition final : public ITransition {
 public:
  using Dependencies = Uses<ConfiguredContexts, CoroutineRunner, ViewportManager>;

  ConfiguredTransition(Dependencies services, sequencer::TransitionData transition);

  void StartTransition(Callbacks callbacks) override;
  void EndTransition() override { isEnding_ = true; }
  std::vector<std::string> GetActiveBundleDependencies() const override;

 private:
  Task<> CoRun();
  Task<bool> CoBuild();
  TaskHandle DoEvent(const char* event) const;
  void DestroyView();

  Dependencies services_;
  sequencer::TransitionData transition_;
  Callbacks callbacks_;
  Ref<ContextView> view_;
  bool isEnding_ = false;
  TaskScope tasks_;
};

/// "CreateLogo" and "CreateLoadingBar"; they work in transition contexts only.
void AddTransitionActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::ui
