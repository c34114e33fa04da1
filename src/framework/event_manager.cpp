/*
 * Hands the runner to the request signals, whose listeners run as tasks; plain signals need none.
 */
#include "framework/event_manager.h"

namespace velkor {

EventManager::EventManager(CoroutineRunner& runner)
    : restartAppWithLoadAndStartup(runner),
      restartAppWithStartup(runner),
      restartAppNoStartup(runner),
      refreshedManifest(runner),
      multipleDeviceActivitySignal(runner) {}

}  // namespace velkor
