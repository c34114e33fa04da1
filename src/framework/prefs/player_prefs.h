#pragma once

#include "base/async/task_loop.h"
#include "framework/prefs/player_prefs_key.h"
#include "framework/prefs/preference_store.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace velkor {

/// Small settings, flags and identifiers that stay on the device between runs. Everybody sees a change at once; it
/// survives the program once saved.
class PlayerPrefs {
 public:
  /// A member of `PlayerPrefsKey`, or a text that a feature builds itself.
  struct Key {
    Key(PlayerPrefsKey key) : text(EnumName(key)) {}  // NOLINT: keys are written where they are used
    template <std::convertible_to<std::string_view> Text>
    Key(const Text& key) : text(key) {}  // NOLINT
    std::string_view text;
  };

  /// Without a store, nothing survives the program.
  explicit PlayerPrefs(TaskLoop& loop, std::unique_ptr<PreferenceStore> store = nullptr);
  ~PlayerPrefs();

  bool HasKey(Key key) const;
  /// The default is also returned for an entry of the other type.
  std::string GetString(Key key, std::string_view defaultValue = {}) const;
  int32_t GetInt(Key key, int32_t defaultValue = 0) const;
  bool GetBool(Key key) const;
  void SetString(Key key, std::string_view value);
  void SetInt(Key key, int32_t value);
  void SetBool(Key key, bool value);
  void DeleteKey(Key key);
  void DeleteAll();

  /// Begins to write everything to disk, without keeping the frame waiting.
  void Save();
  /// Saves, and goes on once everything is on the disk.
  Task<> CoSave();
  /// Saves once, 10 seconds of game time after the first of several requests.
  void DelaySave();
  /// For when the system may end the program at any moment.
  /// False when the preferences can't be written.
  bool SaveAndWait();
  /// Keeps the saved credentials in a file of their own, before they are deleted here.
  void SetCredentialsAside();

 private:
  Task<> CoDelaySave();

  Preferences preferences_;
  std::unique_ptr<PreferenceStore> store_;
  CoroutineRunner runner_;
  TaskHandle delayedSave_;
};

}  // namespace velkor
