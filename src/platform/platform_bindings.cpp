/*
 * Registers this module's services as shared across contexts, then creates the ones that must
 * exist from the start. `OnBind` only declares how each type is made; `OnInit` fetches instances
 * and connects an account reset to the clearing of the preferences.
 */
#include "platform/platform_bindings.h"

#include "platform/i_deeplink_manager.h"
#include "platform/i_notification_manager.h"
#include "platform/native_bridge.h"
#include "platform/persistent_player_prefs_manager.h"
#include "platform/quality_manager.h"
#include "platform/thread_manager.h"
#include "player/player_progress_manager.h"

namespace velkor::platform {

void PlatformBindings::OnBind() {
  Bind<IDeeplinkManager>().ToSelf().CrossContext();
  Bind<INotificationManager>().ToSelf().CrossContext();
  // The interface and the concrete class share one binding, so `OnInit` can ask for the class
  // while other code asks for the interface.
  Rebind<network::INativeBridge>().Bind<NativeBridge>().To<NativeBridge>().CrossContext();
  Bind<PersistentPlayerPrefsManager>().ToSelf().CrossContext();
  Bind<QualityManager>().ToSelf().CrossContext();
  Bind<ThreadManager>().ToSelf().CrossContext();
}

void PlatformBindings::OnInit() {
  GetInstance<NativeBridge>();  // saves the preferences, and does so before others hear that the program is out of
                                // sight
  GetInstance<QualityManager>();
  // The listener holds the preferences manager itself, not this module. The subscription is kept
  // in a member so that it outlasts this call.
  accountReset_ = GetInstance<player::PlayerProgressManager>().ResetAccountSignal().AddListener(
      [&prefs = GetInstance<PersistentPlayerPrefsManager>()] { prefs.ClearNonPersistentPrefs(); });
}

}  // namespace velkor::platform
