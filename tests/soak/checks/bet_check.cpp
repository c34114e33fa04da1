#include "tests/soak/checks/bet_check.h"

#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "framework/prefs/player_prefs.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/slot_options.h"
#include "player/player_progress_manager.h"
#include "ui/navigation/open_screen.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/widget_parts.h"

#include <array>

namespace velkor::soak {
namespace {

constexpr double kSecondsForAnEffect = 0.5;

/// Whatever covers the button by now: an alert may have opened since the finger came.
bool IsRaising(const CheckedFrame& frame) {
  const Camera& camera = frame.client.Get<ui::CameraManager>().MainCamera();
  return std::ranges::any_of(frame.scene.System<Input>().Touches(), [&](const Touch& touch) {
    return std::ranges::any_of(std::array{"BetPlusButton", "BetMaxButton"}, [&](const char* name) {
      auto* button = ui::ComponentOf<BoxCollider>(frame.scene.FindDeep(name));
      return button && button->Raycast(Ray::Through(camera, touch.position));
    });
  });
}

}  // namespace

void BetCheck::ForgetWithDevice(PlayerPrefs& prefs) {
  constexpr std::string_view kKey = "soak_knows_bets";
  if (prefs.HasKey(kKey)) return;
  bets_.clear();
  prefs.SetBool(kKey, true);
}

std::vector<Problem> BetCheck::Update(const CheckedFrame& frame) {
  using enum slots::SpinState;
  Context& root = frame.client;
  if (IsRaising(frame)) touched_ = frame.now;
  hasRaised_ |= touched_ > 0 && frame.now <= touched_ + kSecondsForAnEffect;
  const auto& screens = root.Get<ui::IMainController>();
  const auto* slot = ui::FindInScreen<slots::BasicSlotsModel>(screens);
  if (!slot) {
    slot_ = nullptr;                            // the next one may get the same address
    ForgetWithDevice(root.Get<PlayerPrefs>());  // an open one still has its bet
  }
  if (!slot || ui::FindInScreen<slots::SlotOptions>(screens)->isLocal) return {};  // that one bets other chips
  // Later in a spin, the bet may be that of free spins which have just ended.
  const bool wasSpinning = std::exchange(isSpinning_, slot->CurrentSpinState() == Spinning);
  if (slot->CurrentSpinState() != WaitingForInput && (wasSpinning || !isSpinning_)) return {};
  const bool mayRise = std::exchange(hasRaised_, false);
  const auto& model = *ui::FindInScreen<games::IBetModel>(screens);
  const Decimal cost = model.GetSpinCost();
  if (cost == 0) return {};

  const std::string account(root.Get<player::PlayerProgressManager>().AccountId());
  const bool isSameSlot = std::exchange(slot_, slot) == slot;
  if (isSameSlot && account_ != account) {  // somebody signs in; the slot still has the other player's bet
    bets_.erase(account);                   // which becomes this one's with the next spin
    return {};
  }
  account_ = account;
  Decimal& chosen = bets_.try_emplace(account, cost).first->second;
  const Decimal last = isSameSlot ? bet_ : chosen;
  bet_ = cost;
  const Decimal lowest = model.CostToPlay() * model.GetValidBetTiers().front().betMultiplier;
  // A slot without that very bet opens with a lower one, which isn't a choice.
  if (isSameSlot ? cost != last : cost > chosen) chosen = cost;
  if (cost <= last || mayRise || lowest > last) return {};
  return {{fmt::format("The bet was {} and is now {}, and nobody has raised it.", last, cost)}};
}

}  // namespace velkor::soak
