#pragma once

#include "games/casual/gacha/basic_gacha_view.h"

#include <string>

namespace velkor::sequencer {
class IEventExecutor;
}

namespace velkor::casual {

/// Runs a draw from the press to the reset of its machine. All of it happens on the page of the pressed button.
class BasicGachaController final : public PremiumGameController {
 public:
  INJECT(BasicGachaController(Services& services, const ISource<BasicGachaConfig>& config, BasicGachaView& view,
                              sequencer::IEventExecutor& events));

  Task<> CoIntro() override;

 private:
  void DrawButtonPressed(int page, const GachaCostTier& tier);
  Task<> CoPageChanged(int page);
  Task<> CoDraw(int page, std::string costTierId, int cost);
  Task<> CoStartDrawer(int page);
  Task<> CoShowResult(int page, network::AwardInfo award);
  /// Opens the book of the collection that the first capsule has completed, for each consumable that this has earned.
  Task<> CoCelebrateCollection(network::AwardInfo award);
  TaskHandle RaiseOnDrawer(BasicGachaEvent event, int page);
  void LogDraw(int page, int cost, const network::AwardInfo& award);

  const ISource<BasicGachaConfig>& config_;
  BasicGachaView& view_;
  sequencer::IEventExecutor& events_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::casual
