#pragma once

#include "framework/source.h"
#include "games/casual/dice/basic_dice_config.h"

#include <memory>
#include <optional>

namespace velkor::sequencer {
class IEventExecutor;
struct InitData;
}  // namespace velkor::sequencer

namespace velkor::casual {

class BasicDiceModel;
class BasicDiceView;
struct BasicDiceRoll;

/// A roll is paid when the button goes down, and sent when it is released.
class BasicDiceController final : public PremiumGameController {
 public:
  INJECT(BasicDiceController(Services& services, const ISource<BasicDiceConfig>& config, BasicDiceModel& model,
                             BasicDiceView& view, sequencer::IEventExecutor& events));

  Task<> CoInit() override;

 private:
  void RollButtonDown();
  void PaytableButtonDown();
  std::shared_ptr<sequencer::InitData> CreatePaytableData() const;
  Task<> CoRoll(int cost);
  Task<> CoPresent(BasicDiceRoll roll);
  Task<> CoShowWin(BasicDiceRoll roll);
  void LogRoll(const BasicDiceRoll& roll, int cost, float pressSeconds);
  void PlaySound(const std::optional<config::AssetData>& sound);

  const ISource<BasicDiceConfig>& config_;
  BasicDiceModel& model_;
  BasicDiceView& view_;
  sequencer::IEventExecutor& events_;
  Subscriptions buttons_;
};

}  // namespace velkor::casual
