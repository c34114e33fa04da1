/*
 * Declares devtools types, so that headers can name them without their definitions.
 */
#pragma once

#include "startup/forward.h"

namespace velkor::devtools {
class AutomationServer;
class ICheatManager;
class QuestsCheatApiController;
class SceneLoaderService;
}  // namespace velkor::devtools
