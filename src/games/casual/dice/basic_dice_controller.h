/*
 * Joins the view's buttons to the model's requests and the document's events, with one coroutine
 * for the roll that leads into others for its result and its win. The config, model, view and
 * event executor are held by reference, so they have to outlive the controller and its running
 * coroutines.
 */
#pragma once

#include "framework/source.h"
#include "games/casual/dice/basic_dice_config.h"
#include "games/forward.h"

#include <memory>
#include <optional>

namespace velkor::casual {

class BasicDiceView;
struct BasicDiceRoll;

/// A roll is paid when the button goes down, and sent when it is released.
class BasicDiceController final : public PremiumGameController {
 public:
  using Dependencies =
      Uses<PremiumGameController::Dependencies, analytics::BIEventFacts, CoroutineRunner, sequencer::IActionRouter,
           sequencer::ICommonEventParamsFactory, ui::ICurrencyClaimer, ui::ILegacyDialogFactory,
           Named<Logger, "OMBRANT">, PremiumGameCounts, ui::SoundManager, games::WinCelebrationResolver>;

  INJECT(BasicDiceController(Dependencies services, const ISource<BasicDiceConfig>& config, BasicDiceModel& model,
                             BasicDiceView& view, sequencer::IEventExecutor& events));

  Task<> CoInit() override;

 private:
  void RollButtonDown();
  void PaytableButtonDown();
  std::shared_ptr<sequencer::InitData> CreatePaytableData() const;
  Task<> CoRoll(int cost);
  // The roll is taken by value: the coroutine's own copy lasts while it is suspended.
  Task<> CoPresent(BasicDiceRoll roll);
  Task<> CoShowWin(BasicDiceRoll roll);
  void LogRoll(const BasicDiceRoll& roll, int cost, float pressSeconds);
  void PlaySound(const std::optional<config::AssetData>& sound);

  Dependencies services_;
  const ISource<BasicDiceConfig>& config_;
  BasicDiceModel& model_;
  BasicDiceView& view_;
  sequencer::IEventExecutor& events_;
  // The callbacks kept here use this controller.
  Subscriptions buttons_;
};

}  // namespace velkor::casual
