#pragma once

#include "base/reflect/enum_names.h"

#include <string>
#include <string_view>

namespace velkor {

/// Preferences with a fixed name. An entry is stored under its member's name, so these names never change.
enum class PlayerPrefsKey {
  user_qvaid,
  fb_access_token,
  user_password,
  dravio_timers,
  last_slot_game_name,
  app_start_count,
  firstTimeGetCollectible,
  firstTimeCompleteCollection,
  ftue_flag_show_firstTimeCompleteCollection,
  firstTimeInGamesLobby,
  firstTimeInSagaMap,
  saga_challenge_FTUE_Index,
  did_finish_first_saga_challenge,
  age_gate_check_date,
  age_gate_passed,
  gdpr_tos_version,
  Location_Service_Set,
  PlayerPrefs_MusicOn,
  PlayerPrefs_PowerSavingOn,
  PlayerPrefs_NotifOn,
  SessionCount,
  PlayerPrefs_SoundEffectsOn,
  PlayerPrefs_VibrationOn,
  PlayerPrefs_RewardInfo_FirstName,
  PlayerPrefs_RewardInfo_LastName,
  PlayerPrefs_RewardInfo_Email,
  PlayerPrefs_AutoPowerSaveSet,
  STORED_LOCAL_NOTIFS,
  InstallDate,
  OL_AndroidToken,
  FirstHourlyBonusCollected,
  firstTimeInChallengeWild,
  firstTimeSagaChallengeTutorial,
  PendingPurchases,
  OutgoingGifts,
};
ENUM_NAMES(PlayerPrefsKey, user_qvaid, fb_access_token, user_password, dravio_timers, last_slot_game_name,
           app_start_count, firstTimeGetCollectible, firstTimeCompleteCollection,
           ftue_flag_show_firstTimeCompleteCollection, firstTimeInGamesLobby, firstTimeInSagaMap,
           saga_challenge_FTUE_Index, did_finish_first_saga_challenge, age_gate_check_date, age_gate_passed,
           gdpr_tos_version, Location_Service_Set, PlayerPrefs_MusicOn, PlayerPrefs_PowerSavingOn, PlayerPrefs_NotifOn,
           SessionCount, PlayerPrefs_SoundEffectsOn, PlayerPrefs_VibrationOn, PlayerPrefs_RewardInfo_FirstName,
           PlayerPrefs_RewardInfo_LastName, PlayerPrefs_RewardInfo_Email, PlayerPrefs_AutoPowerSaveSet,
           STORED_LOCAL_NOTIFS, InstallDate, OL_AndroidToken, FirstHourlyBonusCollected, firstTimeInChallengeWild,
           firstTimeSagaChallengeTutorial, PendingPurchases, OutgoingGifts);

/// What players have paid for or given away and the server hasn't taken yet, of all accounts. It outlives a sign-in,
/// and lies with the credentials, whose file has a backup.
inline constexpr PlayerPrefsKey kUndelivered[] = {PlayerPrefsKey::PendingPurchases, PlayerPrefsKey::OutgoingGifts};

/// This key stores whether a dialog was ever opened.
inline std::string GetDialogEverOpenedKey(std::string_view dialogName) {
  return std::string(dialogName) + "EverOpened";
}

}  // namespace velkor
