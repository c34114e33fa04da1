#pragma once

#include "tests/support/simulated_program.h"

#include <functional>

namespace velkor::soak {

/// A bug that a run plants in the client, to show that it would be reported.
enum class Plant { Nothing, Lock, Claim, UseAfterFree, Objects, Text, Bet, Sum, Dialog, Button, Standstill, Count };
ENUM_NAMES(Plant, Nothing, Lock, Claim, UseAfterFree, Objects, Text, Bet, Sum, Dialog, Button, Standstill, Count)

/// Some bugs last `whileRunning`. `wait` plays on for that many seconds.
void PlantBug(Plant plant, SimulatedProgram& client, Subscriptions& whileRunning,
              const std::function<void(double)>& wait);

}  // namespace velkor::soak
