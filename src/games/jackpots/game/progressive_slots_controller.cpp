/*
 * Ties the life of a slot to its jackpots. Init sets things up if jackpots are enabled; from then
 * on the slot's signals drive the code, with spin starts and results going to `wins_`, and bet
 * changes, the popsicle and the help button becoming jackpot events. The handlers dereference
 * `controller_.Config()` without a test and so depend on the check in Init, while the getters,
 * which may be called without a jackpot, make their own. CleanUp stops the tasks and drops the
 * subscriptions.
 */
#include "games/jackpots/game/progressive_slots_controller.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "framework/context_view.h"
#include "games/core/i_bet_model.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/replies/slots_replies.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/views/view_instantiator_map.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::jackpots {

using enum ProgressivesEvent;

// Without jackpots nothing is subscribed, so none of the signal handlers below can run. The empty
// handle leaves the caller nothing to wait for.
TaskHandle ProgressiveSlotsController::Init() {
  return controller_.IsProgressiveEnabled() ? tasks_.Start(CoInit()) : TaskHandle();
}

// The steps up to AddCheats run without suspending, so the slot's signals are already heard while
// the templates load.
Task<> ProgressiveSlotsController::CoInit() {
  meta_.UpdateProgressiveState(services_.Get<ISource<slots::BasicSlotsState>>().Get().progressivePools);
  ListenToSlot();
  InitButtons();
  AddCheats();
  co_await symbols_.CoInit();
  co_await controller_.Init();
}

void ProgressiveSlotsController::ListenToSlot() {
  auto& shared = services_.Get<slots::SharedSlotSignals>();
  subscriptions_ += shared.betChangedSignal.AddListener([this](int before, int now) { OnBetLineChanged(before, now); });
  // SpinStarted clears the wins that HandleLatestSpin queues, so the start signal has to precede
  // the result signal within a spin.
  subscriptions_ += shared.spinStartedSignal.AddListener([this] { wins_.SpinStarted(); });
  auto& signals = services_.Get<slots::BasicSlotsSignals>();
  subscriptions_ += signals.latestResultReadySignal.AddListener([this] { wins_.HandleLatestSpin(); });
  subscriptions_ += signals.popsicleOpenedSignal.AddListener([this] { OnPopsicleToggled(true); });
  subscriptions_ += signals.popsicleClosedSignal.AddListener([this] { OnPopsicleToggled(false); });
}

void ProgressiveSlotsController::InitButtons() {
  // Turns the object at the path into a button if it isn't one yet. A path that has no view gives
  // null and is skipped.
  const auto findButton = [this](const std::string& path) {
    GameObject* view = services_.Get<sequencer::ViewLookup>().GetView(path);
    return view ? &view->GetOrAddComponent<ui::BaseButton>() : nullptr;
  };
  for (const std::string& path : controller_.Config()->helpButtonGameObjectNames) {
    if (auto* button = findButton(path))
      subscriptions_ += button->ButtonDownEvent().AddListener([this] { OnHelpButtonDown(); });
  }
  // Called for its side effect: the openers become buttons, but get no listener here.
  for (const std::string& path : controller_.Config()->popsicleOpenerGameObjectNames) findButton(path);
}

void ProgressiveSlotsController::AddCheats() {
  // The resolver is an optional dependency, hence TryGet.
  auto* resolver = services_.TryGet<slots::JackpotCheatResolver>();
  if (!resolver || controller_.Config()->cheats.empty()) return;
  try {
    // A config error costs just the cheat buttons. It is logged here, so CoInit goes on to load
    // the symbols.
    subscriptions_ += services_.Get<games::ViewSpecificCheats>().Add({*resolver, controller_.Config()->cheats});
  } catch (const ConfigException& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "Will not create cheat buttons.");
  }
}

void ProgressiveSlotsController::CleanUp() {
  // Stopped first, so that a CoInit still loading can't resume while the rest is taken down.
  tasks_.StopAll();
  subscriptions_.Clear();
  wins_.CleanUp();
  controller_.CleanUp();
}

TaskHandle ProgressiveSlotsController::PostSpinStart() {
  // Marks the chance as alive before the event goes out. Without this, OnReelLanded would treat
  // the reels as landing after the chance had ended.
  symbols_.PostSpinStart();
  return controller_.Raise(JackpotSpinStart);
}

// The anticipation is started as usual, so a reel without symbols still ends the chance. Its
// events are then fast-forwarded in the order in which CoAnticipate raises them.
void ProgressiveSlotsController::AnticipateInstantly(int reelIndex, GameObject& reel) {
  Anticipate(reelIndex, reel);
  events_.FastForwardEvent(JackpotAnticipate);
  events_.FastForwardEvent(JackpotPostAnticipate);
}

TaskHandle ProgressiveSlotsController::FreeSpinTransition(bool toFreeSpinMode) {
  return controller_.Raise(toFreeSpinMode ? JackpotTransitionToFreeSpinStarted : JackpotTransitionFromFreeSpinEnded);
}

std::vector<std::string> ProgressiveSlotsController::GetActivePoolIds() const {
  if (!controller_.IsProgressiveEnabled()) return {};
  return controller_.Config()->GetActivePoolIds(
      controller_.GetBettingTier(services_.Get<games::IBetModel>().CurrentBetIndex()));
}

// There are three outcomes. Without a configured effect there is no animation; if the effect is
// not declared or has no instantiator, the animation has offset and color but a null object;
// otherwise the object is created under the context view.
Task<std::optional<slots::SpinButtonAnimation>> ProgressiveSlotsController::CoGetButtonAnimation() {
  const ProgressiveGameConfig* config = controller_.Config();
  if (!config || config->spinButton.effectId.empty()) co_return std::nullopt;
  slots::SpinButtonAnimation animation{nullptr, config->spinButton.offset, config->spinButton.color};
  // Tells whether a context document declares the decoration, so that an instantiator is requested
  // just for a declared id.
  const auto hasEffect = [config](const ui::ContextConfigs::Config& document) {
    return std::ranges::count(document->decorations, config->spinButton.effectId,
                              &sequencer::InstantiatableConfig::id) > 0;
  };
  if (std::ranges::none_of(services_.Get<ui::ContextConfigs>().GetAll(), hasEffect)) co_return animation;
  if (const auto instantiate =
          co_await services_.Get<ui::ViewInstantiatorMap>().CoGetInstantiator(config->spinButton.effectId)) {
    animation.object = instantiate(services_.Get<ContextView>().Object());
  }
  co_return animation;
}

// Points into the config, which keeps ownership. Null means there is no jackpot document or it has
// no popsicle.
const slots::PopsicleConfig* ProgressiveSlotsController::GetPopsicleSounds() const {
  const ProgressiveGameConfig* config = controller_.Config();
  return config && config->popsicle ? &*config->popsicle : nullptr;
}

// Compares the pools of both tiers. Say pool A qualifies at tiers 1 and 2 and pool B at 2: going
// from 1 to 2 activates B, then raises JackpotStateChanged because the highest tier is reached,
// then JackpotBetTierChanged. JackpotActivated stays out, as A was already on.
void ProgressiveSlotsController::OnBetLineChanged(int oldIndex, int newIndex) {
  meta_.ProgressiveDisplayUpdate();
  const ProgressiveGameConfig& config = *controller_.Config();
  const int oldTier = controller_.GetBettingTier(oldIndex), newTier = controller_.GetBettingTier(newIndex);
  const std::vector<std::string> oldPools = config.GetActivePoolIds(oldTier),
                                 newPools = config.GetActivePoolIds(newTier);
  const bool wasOn = !oldPools.empty(), isOn = !newPools.empty(), wasMax = config.IsMaxTier(oldTier);
  // The flags describe the state before the change, and each event gets params of its own.
  const auto createParams = [&] {
    auto params = controller_.CreateEventParams();
    params->wasProgressiveOn = wasOn;
    params->wasProgressiveMax = wasMax;
    return params;
  };
  const auto announce = [&](const std::vector<std::string>& pools, const std::vector<std::string>& except,
                            bool isActive) {
    for (const std::string& id : pools) {
      // A pool that qualifies at both tiers hasn't changed and is not announced.
      if (Contains(except, id)) continue;
      events_.DoEvent(isActive ? JackpotPoolActivated : JackpotPoolDeactivated,
                      controller_.WithPool(createParams(), id));
      poolActivateSignal_.Dispatch(id, isActive);
    }
  };
  announce(newPools, oldPools, true);
  announce(oldPools, newPools, false);
  if (wasOn != isOn || wasMax != config.IsMaxTier(newTier)) events_.DoEvent(JackpotStateChanged, createParams());
  // Raised for any change of the bet, even when both bets fall in the same tier.
  events_.DoEvent(JackpotBetTierChanged, createParams());
  if (wasOn != isOn) events_.DoEvent(isOn ? JackpotActivated : JackpotDeactivated, createParams());
}

void ProgressiveSlotsController::OnPopsicleToggled(bool isOpen) {
  isPopsicleOpen_ = isOpen;
  controller_.Raise(isOpen ? JackpotPopsicleOpen : JackpotPopsicleClose);
  // Cycling wins are hidden while the popsicle is open and brought back when it closes.
  auto& wins = services_.Get<slots::WinningCombinationsController>();
  isOpen ? wins.HideCyclingWinningCombinations() : wins.UnhideCyclingWinningCombinations();
}

void ProgressiveSlotsController::OnHelpButtonDown() {
  // Read before the event is raised, in case its sequence closes the popsicle and changes the
  // flag.
  const bool wasPopsicleOpen = isPopsicleOpen_;
  controller_.Raise(JackpotHelpButtonDown);
  const auto& config = controller_.Config()->helpButtonAction;
  if (!config || services_.Get<ui::IMainController>().IsTransitioning()) return;  // it would open on the next screen
  sequencer::EventAction action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*config);
  // A dialog waits for the spin, but a screen would leave it.
  const bool isWaiting =
      services_.Get<slots::BasicSlotsModel>().CurrentSpinState() == slots::SpinState::WaitingForInput;
  if (!isWaiting && action.system != sequencer::EventActionSystem::Dialog) return;
  if (wasPopsicleOpen) action = action.WithCallback([](const sequencer::EventActionCallbackParams*) {});
  services_.Get<sequencer::IActionRouter>().StartAction(action);
}

}  // namespace velkor::jackpots
