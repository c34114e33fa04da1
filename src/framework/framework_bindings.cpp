/*
 * Binds the services that all contexts share, each class to itself, and one logger for each name
 * in `kLoggerNames`.
 */
#include "framework/framework_bindings.h"

#include "base/log/log.h"
#include "base/time/device_clock.h"
#include "framework/event_manager.h"
#include "framework/game_manager.h"
#include "framework/loading_progress.h"
#include "framework/server_time.h"

namespace velkor {

void FrameworkBindings::OnBind() {
  Bind<DeviceClock>().ToSelf().CrossContext();
  Bind<EventManager>().ToSelf().CrossContext();
  Bind<GameManager>().ToSelf().CrossContext();
  Bind<LoadingProgressModel>().ToSelf().CrossContext();
  Bind<ServerTime>().ToSelf().CrossContext();
  // These bindings are all of the type `Logger`, so the name is what tells them apart.
  for (std::string_view name : kLoggerNames) Bind<Logger>().To(Logger::Get(name)).ToName(name).CrossContext();
}

}  // namespace velkor
