/*
 * Declares the controller between the capsule draw's view and the server, the sequencer and the
 * dialogs. The constructor subscribes to the view; from then on a press goes through
 * DrawButtonPressed to CoDraw, which uses the other coroutines for its steps.
 */
#pragma once

#include "games/casual/gacha/basic_gacha_view.h"
#include "games/forward.h"

#include <string>

namespace velkor::casual {

class CollectionCelebration;

/// Runs a draw from the press to the reset of its machine. All of it happens on the page of the pressed button.
class BasicGachaController final : public PremiumGameController {
 public:
  using Dependencies = Uses<PremiumGameController::Dependencies, meta::BasicGachaApiController, analytics::BIEventFacts,
                            CollectionCelebration, CoroutineRunner, meta::GachaCheatData, social::IBraskEventTracker,
                            sequencer::ICommonEventParamsFactory, ui::IDialogQueueManager, analytics::IEventTracker,
                            ui::IFelganDialogDisplayer, network::INetworkErrorHandler, Named<Logger, "OMBRANT">,
                            network::NetworkManager, PremiumGameCounts>;

  INJECT(BasicGachaController(Dependencies services, BasicGachaView& view, sequencer::IEventExecutor& events));

  Task<> CoIntro() override;

 private:
  void DrawButtonPressed(int page, const GachaCostTier& tier);
  Task<> CoPageChanged(int page);
  Task<> CoDraw(int page, std::string costTierId, int cost);
  Task<> CoStartDrawer(int page);
  // Takes the award and the hold by value, so that both live in the coroutine across its waits.
  Task<> CoShowResult(int page, network::AwardInfo award, Subscription dialogsHeldBack);
  TaskHandle RaiseOnDrawer(BasicGachaEvent event, int page);
  void LogDraw(int page, int cost, const network::AwardInfo& award);

  Dependencies services_;
  // Only referred to, as is events_, so both must outlive the controller.
  BasicGachaView& view_;
  sequencer::IEventExecutor& events_;
  // Declared last and so destroyed first, while services_, which the listeners use, still exists.
  Subscriptions subscriptions_;
};

}  // namespace velkor::casual
