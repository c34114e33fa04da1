#include "platform/platform_bindings.h"

#include "platform/persistent_player_prefs_manager.h"

namespace velkor::platform {

void PlatformBindings::OnBind() { Bind<PersistentPlayerPrefsManager>().ToSelf().CrossContext(); }

}  // namespace velkor::platform
