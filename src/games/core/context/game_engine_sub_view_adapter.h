#pragma once

#include "games/forward.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/sub_view_controller.h"

#include <string>
#include <vector>

namespace velkor::games {

class GameSubViewHooks;

/// A game as a whole screen: passes the main controller's calls to the game's life cycle and to its hooks.
class GameEngineSubViewAdapter final : public ui::SubViewController, public ui::IContextSubView {
 public:
  /// The game's context sees this adapter as its `ui::ISubViewController`.
  void SetContextView(VelkorContextView& game);

  void StartContext() override;
  Task<> CoLoadData(sequencer::EventAction action) override;
  bool ShouldReroute() const override;
  bool ShouldStayOnStackAfterReroute() const override { return true; }
  Task<> CoHandleReroute() override;
  sequencer::EventAction GetRerouteEventAction() const override;
  Task<> CoInitSubView() override;

  Context* GetContext() const override;
  std::vector<std::string> GetBundleDependencies() const override;
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  void OnViewWillAppear() override;
  TaskHandle PlayOpeningAnimation() override;
  void OnViewWillDisappear() override;
  TaskHandle PlayClosingAnimation() override;

 private:
  /// Null before the context has started.
  GameSubViewHooks* Hooks() const;

  Ref<VelkorContextView> game_;
  TaskHandle opening_;
};

}  // namespace velkor::games
