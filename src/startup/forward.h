/*
 * Declares four startup classes for headers that need only their names.
 */
#pragma once

#include "onboarding/forward.h"

namespace velkor::startup {
class Engine;
class Program;
class ServerConnector;
class StartupItemsLoader;
}  // namespace velkor::startup
