/*
 * Keeps all preferences in memory, where reads and changes happen at once, and hands the whole set
 * to the store for each save. Without a store the saves do nothing and count as successful. A
 * delayed save is a task on the runner that ends in the same `Save`.
 */
#include "framework/prefs/player_prefs.h"

#include "base/log/log.h"

namespace velkor {

PlayerPrefs::PlayerPrefs(TaskLoop& loop, std::unique_ptr<PreferenceStore> store)
    : store_(std::move(store)), runner_(loop, [](const std::exception_ptr& error) {
        Logger::Get("STARTUP").Error(error, "A delayed save failed.");
      }) {
  if (store_) preferences_ = store_->Load();
}

PlayerPrefs::~PlayerPrefs() {
  // The pending task ends with this object, so its changes are saved now. The store, destroyed
  // after this body, waits for the write.
  if (delayedSave_.IsRunning()) Save();
}

bool PlayerPrefs::HasKey(Key key) const { return preferences_.contains(key.text); }

std::string PlayerPrefs::GetString(Key key, std::string_view defaultValue) const {
  auto entry = preferences_.find(key.text);
  // `get_if` gives null for an entry of the other type, which then reads like a missing one,
  // although `HasKey` finds it.
  const std::string* text = entry == preferences_.end() ? nullptr : std::get_if<std::string>(&entry->second);
  return text ? *text : std::string(defaultValue);
}

int32_t PlayerPrefs::GetInt(Key key, int32_t defaultValue) const {
  auto entry = preferences_.find(key.text);
  const int32_t* number = entry == preferences_.end() ? nullptr : std::get_if<int32_t>(&entry->second);
  return number ? *number : defaultValue;
}

// Anything but the exact text "True" is false, including a missing entry and one set with
// `SetInt`.
bool PlayerPrefs::GetBool(Key key) const { return GetString(key) == "True"; }

void PlayerPrefs::SetString(Key key, std::string_view value) {
  preferences_.insert_or_assign(std::string(key.text), std::string(value));
}

void PlayerPrefs::SetInt(Key key, int32_t value) { preferences_.insert_or_assign(std::string(key.text), value); }

void PlayerPrefs::SetBool(Key key, bool value) { SetString(key, value ? "True" : "False"); }

void PlayerPrefs::DeleteKey(Key key) {
  if (auto entry = preferences_.find(key.text); entry != preferences_.end()) preferences_.erase(entry);
}

void PlayerPrefs::DeleteAll() { preferences_.clear(); }

void PlayerPrefs::Save() {
  if (store_) store_->Save(preferences_);
}

Task<> PlayerPrefs::CoSave() {
  Save();
  if (store_) co_await store_->CoWaitUntilSaved();
}

bool PlayerPrefs::SaveAndWait() {
  Save();
  return !store_ || store_->WaitUntilSaved();
}

void PlayerPrefs::SetCredentialsAside() {
  if (store_) store_->SetCredentialsAside();
}

void PlayerPrefs::DelaySave() {
  // Requests during the wait join the running task, which saves what is set when it ends, not what
  // was set when it began.
  if (!delayedSave_.IsRunning()) delayedSave_ = runner_.Start(CoDelaySave());
}

Task<> PlayerPrefs::CoDelaySave() {
  co_await Seconds(10);
  Save();
}

}  // namespace velkor
