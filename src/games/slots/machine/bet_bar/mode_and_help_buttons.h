#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/machine/bet_bar/multi_toggle.h"

#include <string_view>

namespace velkor {
template <class... Values>
class Signal;
}  // namespace velkor

namespace velkor::slots {

/// The part of the bet bar that also works during a spin: the spin mode, and the pay table.
class ModeAndHelpButtons {
 public:
  INJECT(ModeAndHelpButtons(BasicSlotsSignals& signals, AutomaticPlaysModel& autoPlay, EventManager& events,
                            const sequencer::ViewLookup& views, ui::ViewLockerManager& locker,
                            analytics::IEventTracker& tracker))
      : signals_(signals), autoPlay_(autoPlay), events_(events), views_(views), locker_(locker), tracker_(tracker) {}

  /// When the bar's views exist.
  void Init();
  void CleanUp() { subscriptions_.Clear(); }

 private:
  /// The first spins of a new player may take nothing but the spin button.
  bool IsGuided() const;
  void OnPressed(Signal<>& input, std::string_view buttonName) const;

  BasicSlotsSignals& signals_;
  AutomaticPlaysModel& autoPlay_;
  EventManager& events_;
  const sequencer::ViewLookup& views_;
  ui::ViewLockerManager& locker_;
  analytics::IEventTracker& tracker_;
  MultiToggle spinModes_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::slots
