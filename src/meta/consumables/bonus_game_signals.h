#pragma once

#include "base/async/signal.h"

namespace velkor::meta {

// One of each for the application. A bonus game that is closed before its end dispatches the second one too.
class BonusGameStartedSignal : public Signal<> {};
class BonusGameEndedSignal : public Signal<> {};

}  // namespace velkor::meta
