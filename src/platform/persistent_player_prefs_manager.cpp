/*
 * Wipes the stored preferences while carrying a chosen few across the wipe. Both functions read
 * what must survive into locals, delete everything and write the locals back. The class's method
 * wraps the free function with the device's own settings and the stored notifications, and ends
 * with a save that it waits for.
 */
#include "platform/persistent_player_prefs_manager.h"

#include "framework/prefs/player_prefs.h"

#include <string>

namespace velkor::platform {
namespace {

using Key = PlayerPrefsKey;

// The value doubles as the default on reading, so a number that was never stored comes back from
// the wipe as an explicit entry.
struct Number {
  Key key;
  int value;  // unless the player has chosen another
};
constexpr Number kNumbers[] = {{Key::Location_Service_Set, 0},
                               {Key::PlayerPrefs_MusicOn, 1},
                               {Key::PlayerPrefs_SoundEffectsOn, 1},
                               {Key::PlayerPrefs_VibrationOn, 0},
                               {Key::SessionCount, 0}};

}  // namespace

void DeletePrefsExceptUndelivered(PlayerPrefs& prefs) {
  std::string kept[std::size(kUndelivered)];
  // Has to precede `DeleteAll`, after which these texts could no longer be read.
  for (size_t i = 0; i < std::size(kept); ++i) kept[i] = prefs.GetString(kUndelivered[i]);
  prefs.DeleteAll();
  for (size_t i = 0; i < std::size(kept); ++i) {
    // Empty text counts as absent, so a key that held nothing isn't created again.
    if (!kept[i].empty()) prefs.SetString(kUndelivered[i], kept[i]);
  }
}

void PersistentPlayerPrefsManager::ClearNonPersistentPrefs() {
  int kept[std::size(kNumbers)];
  for (size_t i = 0; i < std::size(kNumbers); ++i) kept[i] = prefs_.GetInt(kNumbers[i].key, kNumbers[i].value);
  const std::string notifications = prefs_.GetString(Key::STORED_LOCAL_NOTIFS);
  prefs_.SetCredentialsAside();  // the server may be wrong about this account
  // Comes after the reads above, since this empties the store that they read from.
  DeletePrefsExceptUndelivered(prefs_);
  for (size_t i = 0; i < std::size(kNumbers); ++i) prefs_.SetInt(kNumbers[i].key, kept[i]);
  prefs_.SetString(Key::STORED_LOCAL_NOTIFS, notifications);
  prefs_.SaveAndWait();
}

}  // namespace velkor::platform
