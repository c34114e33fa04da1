#pragma once

#include "framework/source.h"
#include "games/casual/dice/basic_dice_config.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::casual {

class RollerView;

/// The roll button, its meter, the pay table's button and the dice.
class BasicDiceView final : public games::IGameEngineView {
 public:
  using Dependencies =
      Uses<BasicDiceModel, config::IAssetBundleLoader, sequencer::ICommonEventParamsFactory, sequencer::IEventExecutor,
           Named<Logger, "OMBRANT">, ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(BasicDiceView(Dependencies services, const ISource<BasicDiceConfig>& config))
      : services_(services), config_(config) {}

  Task<> CoInit() override;
  ReadOnlySignal<>& RollButtonDownSignal();
  ReadOnlySignal<>& PaytableButtonDownSignal();
  GameObject& GetRollButtonGameObject() const;

  /// Starts the dice one by one.
  Task<> CoRollStart();
  /// Fills the meter until the button is released, its finger is lost or the meter is full, and disables the button.
  /// Returns the seconds that it was held.
  Task<float> CoHoldRollButton();
  /// A die for which there is no face keeps its own.
  Task<> CoRollStop(std::vector<std::string> faces);
  Task<> CoReveal(std::vector<int> selectedIndices);
  Task<> CoReset();

 private:
  void InitRollMeter();
  Task<> CoCreateRoller(BasicDiceConfig::RollerConfig config, std::string face);
  void OnMeterProgress(int percent);
  TaskHandle Raise(BasicDiceEvent event, const RollerView& roller) const;

  Dependencies services_;
  const ISource<BasicDiceConfig>& config_;
  Ref<ui::RollButton> rollButton_;
  Ref<ui::BaseButton> paytableButton_;
  Ref<ui::StatusMeter> meter_;
  std::vector<Ref<RollerView>> rollers_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::casual
