#include "network/account/player_resetter.h"

#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/session_controller.h"

namespace velkor::network {
namespace {

/// What the player has typed. Deleted here, since the feature that stored it may not have run since the start.
constexpr PlayerPrefsKey kPersonal[] = {PlayerPrefsKey::PlayerPrefs_RewardInfo_FirstName,
                                        PlayerPrefsKey::PlayerPrefs_RewardInfo_LastName,
                                        PlayerPrefsKey::PlayerPrefs_RewardInfo_Email};

}  // namespace

void PlayerResetter::Reset() {
  for (PlayerPrefsKey key : kPersonal) prefs_.DeleteKey(key);
  prefs_.Save();
  session_.SessionExpired();
  events_.resetQuestStateSignal.Dispatch();
  events_.resetSagaStateSignal.Dispatch();
  events_.resetPlayerStateSignal.Dispatch();
}

}  // namespace velkor::network
