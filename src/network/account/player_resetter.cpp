#include "network/account/player_resetter.h"

#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/session_controller.h"

namespace velkor::network {

void PlayerResetter::Reset() {
  prefs_.DeleteKey(PlayerPrefsKey::gdpr_tos_version);  // the new player hasn't accepted the terms
  session_.SessionExpired();
  events_.resetQuestStateSignal.Dispatch();
  events_.resetSagaStateSignal.Dispatch();
  events_.resetPlayerStateSignal.Dispatch();
}

}  // namespace velkor::network
