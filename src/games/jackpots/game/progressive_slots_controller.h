/*
 * Declares the one object through which a slot drives its jackpots. Calls about reels go on to
 * `symbols_`, the celebration to `wins_`, and plain events to `controller_`. Init comes first; a
 * spin then goes from PostSpinStart through the anticipation and landing of its reels to
 * Celebrate, and CleanUp ends it all. The collaborators are held by reference, while the
 * subscriptions, tasks, popsicle flag and pool signal belong to the class.
 */
#pragma once

#include "games/forward.h"
#include "games/jackpots/game/slot_jackpot_wins.h"
#include "games/slots/model/slot_hooks.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::jackpots {

/// The jackpots of a slot: which pools its bet qualifies for, their buttons, and the celebration of a win on the reels.
/// Does nothing in a slot without a jackpot document.
class ProgressiveSlotsController final : public slots::IProgressiveSlotsController {
 public:
  using Dependencies = Uses<slots::BasicSlotsModel, slots::BasicSlotsSignals, ISource<slots::BasicSlotsState>,
                            ui::ContextConfigs, ContextView, sequencer::IActionRouter, games::IBetModel,
                            slots::JackpotCheatResolver*, ui::IMainController, Named<Logger, "OMBRANT">,
                            sequencer::PresetEventActionLoader, slots::SharedSlotSignals, ui::ViewInstantiatorMap,
                            sequencer::ViewLookup, games::ViewSpecificCheats, slots::WinningCombinationsController>;

  // Apart from `services`, which is copied, the arguments are kept as references and must outlive
  // this object.
  INJECT(ProgressiveSlotsController(Dependencies services, ProgressiveController& controller,
                                    ProgressiveReelSymbols& symbols, SlotJackpotWins& wins, ProgressivesMetaModel& meta,
                                    sequencer::IEventExecutor& events, CoroutineRunner& runner))
      : services_(services),
        controller_(controller),
        symbols_(symbols),
        wins_(wins),
        meta_(meta),
        events_(events),
        tasks_(runner) {}

  TaskHandle Init() override;
  TaskHandle Intro() override { return controller_.Raise(ProgressivesEvent::JackpotIntro); }
  TaskHandle PostSpinStart() override;
  // Const, yet not free of effects: a false answer can end the spin's chance through the
  // `symbols_` reference. Ask about reels in the order they stop.
  bool ShouldAnticipate(int reelIndex) const override { return symbols_.ShouldAnticipate(reelIndex); }
  TaskHandle Anticipate(int reelIndex, GameObject& reel) override { return symbols_.Anticipate(reelIndex, reel); }
  void AnticipateInstantly(int reelIndex, GameObject& reel) override;
  TaskHandle OnReelLanded(int reelIndex) override { return symbols_.OnReelLanded(reelIndex); }
  // Needed after spins without a win too, since it also applies the latest pools and ends the
  // refresh hold taken at the spin's start.
  TaskHandle Celebrate() override { return wins_.Celebrate(); }
  TaskHandle FreeSpinTransition(bool toFreeSpinMode) override;
  void Pause() override { controller_.Raise(ProgressivesEvent::JackpotPause); }
  void Resume() override { controller_.Raise(ProgressivesEvent::JackpotResume); }
  TaskHandle Outro() override { return controller_.Outro(); }
  void CleanUp() override;

  // Empty without a jackpot, or when the current bet's tier qualifies for no pool.
  std::vector<std::string> GetActivePoolIds() const override;
  Task<std::optional<slots::SpinButtonAnimation>> CoGetButtonAnimation() override;
  const slots::PopsicleConfig* GetPopsicleSounds() const override;
  std::optional<std::string> GetProgressiveGameId() const override { return controller_.GetProgressiveGameId(); }

  /// A change of the bet has made a pool active, or inactive.
  ReadOnlySignal<std::string, bool>& PoolActivateSignal() { return poolActivateSignal_; }

 private:
  Task<> CoInit();
  void ListenToSlot();
  void InitButtons();
  void AddCheats();
  void OnBetLineChanged(int oldIndex, int newIndex);
  void OnPopsicleToggled(bool isOpen);
  void OnHelpButtonDown();

  Dependencies services_;
  ProgressiveController& controller_;
  ProgressiveReelSymbols& symbols_;
  SlotJackpotWins& wins_;
  ProgressivesMetaModel& meta_;
  sequencer::IEventExecutor& events_;
  // Set by the popsicle signals; OnHelpButtonDown reads it.
  bool isPopsicleOpen_ = false;
  // Carries the pool id and whether it is now active. Dispatched just after the pool's own event
  // has been started.
  Signal<std::string, bool> poolActivateSignal_;
  Subscriptions subscriptions_;
  // Declared last and so destroyed first, while the members that its coroutines use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
