/*
 * Splits the preferences into two JSON texts, one for credentials and undelivered items and one
 * for the rest, and joins them again on loading. Writes are jobs on the writer. Whatever else
 * touches a part or the result first waits for an empty job, which relies on jobs finishing in the
 * order they were queued.
 */
#include "framework/prefs/preference_store.h"

#include "base/json/json.h"
#include "base/log/log.h"
#include "framework/prefs/player_prefs_key.h"
#include "framework/prefs/stored_text.h"

#include <future>

namespace velkor {

namespace {

/// The account's id is no secret, but a power cut between two writes must not leave it beside another's password.
bool LiesWithCredentials(std::string_view key) {
  // Keys that match neither list, such as texts that features build, go to the plain part.
  static constexpr PlayerPrefsKey kSecret[] = {PlayerPrefsKey::user_qvaid, PlayerPrefsKey::user_password,
                                               PlayerPrefsKey::fb_access_token,
                                               PlayerPrefsKey::PlayerPrefs_RewardInfo_Email};
  const auto isKey = [key](PlayerPrefsKey other) { return EnumName(other) == key; };
  return std::ranges::any_of(kSecret, isKey) || std::ranges::any_of(kUndelivered, isKey);
}

Preferences FromJson(const Json& json) {
  Preferences preferences;
  for (const auto& [key, value] : json.Members()) {
    if (value.IsText()) {
      preferences.emplace(key, std::string(value.AsText()));
    } else {
      preferences.emplace(key, value.AsInt());
    }
  }
  return preferences;
}

}  // namespace

// One of the two texts. `saved` mirrors what is stored, so that an unchanged part isn't written
// again.
struct PreferenceStore::Part {
  const char* name;
  bool isSecret;
  std::unique_ptr<StoredText> text;
  std::string saved;  // written last
};

PreferenceStore::PreferenceStore(std::unique_ptr<StoredText> plain, std::unique_ptr<StoredText> secret, int threads)
    : plain_(new Part{"preferences", false, std::move(plain), {}}),
      secret_(new Part{"credentials", true, std::move(secret), {}}),
      writer_(threads) {}

// Queued jobs use this object's parts, so they must finish before the members go.
PreferenceStore::~PreferenceStore() { WaitUntilSaved(); }

Preferences PreferenceStore::Load() {
  // A queued save would use the parts' `saved` at the same time.
  WaitUntilSaved();
  Preferences preferences = LoadPart(*secret_);  // saved first, so the newer where both have an entry
  // `merge` skips keys that are already there, so the secret part's entries win.
  preferences.merge(LoadPart(*plain_));
  return preferences;
}

Preferences PreferenceStore::LoadPart(Part& part) {
  Logger& log = Logger::Get("STARTUP");
  try {
    const std::optional<std::string> text = part.text->Read();
    if (!text) return {};
    part.saved = *text;
    return FromJson(Json::Parse(*text));
  } catch (const std::exception& error) {
    log.Error(error, "The player's {} can't be read. They are set aside, and the program starts without them.",
              part.name);
  }
  // Reached after a failure only; a part with no text has returned above.
  SetAside(part);
  return {};
}

void PreferenceStore::SetAside(Part& part) {
  // Even an empty JSON object has some text, so the next save differs from this and writes the
  // part anew.
  part.saved.clear();
  try {
    part.text->SetAside();
  } catch (const std::exception& error) {
    Logger::Get("STARTUP").Error(error, "The player's {} can't be set aside and will be overwritten.", part.name);
  }
}

void PreferenceStore::Save(Preferences preferences) {
  // The job owns its copy, so later changes to the preferences don't reach it.
  writer_.Run([this, preferences = std::move(preferences)] {
    isSaved_ = SavePart(*secret_, preferences);
    // `&=` doesn't short-circuit: the plain part is written even when the secret one failed, and
    // the result stays false.
    isSaved_ &= SavePart(*plain_, preferences);
  });
}

bool PreferenceStore::SavePart(Part& part, const Preferences& preferences) {
  try {
    Json json = Json::Object();
    for (const auto& [key, value] : preferences) {
      if (LiesWithCredentials(key) == part.isSecret) std::visit([&](const auto& v) { json.Set(key, v); }, value);
    }
    std::string text = json.ToText(2);
    if (text == part.saved) return true;
    part.text->Write(text);
    // Set after the write has succeeded. If it throws, the old text stays, and the next save tries
    // again.
    part.saved = std::move(text);
    return true;
  } catch (const std::exception& error) {
    Logger::Get("STARTUP").Error(error, "The player's {} can't be saved.", part.name);
    return false;
  }
}

bool PreferenceStore::WaitUntilSaved() {
  std::promise<void> done;
  writer_.Run([&done] { done.set_value(); });
  done.get_future().wait();
  // The result of the last save, as both parts are done by now.
  return isSaved_;
}

Task<> PreferenceStore::CoWaitUntilSaved() {
  co_await writer_.CoRun([] {});
}

void PreferenceStore::SetCredentialsAside() {
  // Otherwise a queued save could write the part while it is being set aside.
  WaitUntilSaved();
  SetAside(*secret_);
}

}  // namespace velkor
