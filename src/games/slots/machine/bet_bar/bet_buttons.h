#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/machine/bet_bar/button_locker.h"

#include <optional>
#include <string_view>

namespace velkor::slots {

/// The part of the bet bar that shows and changes the bet: minus, plus and maximum. They work only while the slot
/// waits for the player.
class BetButtons {
 public:
  INJECT(BetButtons(const games::IBetModel& bets, SlotBetController& betController, const BasicSlotsModel& model,
                    const ISource<BasicSlotsConfig>& config, const IProgressiveSlotsController& jackpots,
                    const sequencer::ViewLookup& views, const config::Localizer& texts, Resources& resources,
                    ui::SoundManager& sounds, analytics::IEventTracker& tracker));

  /// When the bar's views exist.
  void Init();
  /// `willLevelUp`: by the limits of the level that is being reached.
  void Update(bool willLevelUp);

  GameObject* PlusButton() const { return plusButton_.Get(); }
  GameObject* MaxButton() const { return maxButton_.Get(); }

 private:
  using Sound = std::optional<config::AssetData> PopsicleConfig::*;

  void SetBet(int betIndex, Sound sound, std::string_view buttonName);
  void ToggleUnlockMessage();

  const games::IBetModel& bets_;
  SlotBetController& betController_;
  const BasicSlotsModel& model_;
  const ISource<BasicSlotsConfig>& config_;
  const IProgressiveSlotsController& jackpots_;
  const sequencer::ViewLookup& views_;
  const config::Localizer& texts_;
  Resources& resources_;
  ui::SoundManager& sounds_;
  analytics::IEventTracker& tracker_;
  Ref<GameObject> plusButton_, maxButton_, totalBet_;
  Ref<ui::Tooltip> tooltip_;
  std::optional<ButtonLocker> plus_, minus_, max_;
};

/// For the analytics.
void LogBetBarButton(analytics::IEventTracker& tracker, std::string_view buttonName);

}  // namespace velkor::slots
