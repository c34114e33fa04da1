#pragma once

#include "base/reflect/enum_names.h"

namespace velkor::slots {

/// The moments at which a slot's features run. `SlotsGameFeaturesController` gives their order.
enum class SlotsMoment {
  Unknown,
  PreSpinStop,
  PostSpinStop,
  PreWinCelebration,
  PreSpinStart,
  PostSpinStart,
  Intro,
  PostWinCelebration,
  ReceivedSpinResult,
};
ENUM_NAMES(SlotsMoment, Unknown, PreSpinStop, PostSpinStop, PreWinCelebration, PreSpinStart, PostSpinStart, Intro,
           PostWinCelebration, ReceivedSpinResult)

}  // namespace velkor::slots
