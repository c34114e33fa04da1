/*
 * Parses a stored JSON list and hands each entry to the caller's reader. Entries that the reader
 * rejects with a `JsonError` are collected, so that whoever rewrites the list can keep them.
 */
#include "framework/prefs/stored_list.h"

#include "base/log/log.h"

namespace velkor {

Json ReadStoredEntries(const PlayerPrefs& prefs, PlayerPrefs::Key key, const std::function<void(const Json&)>& read) {
  const std::string text = prefs.GetString(key, "[]");
  Json entries, unreadable = Json::Array();
  try {
    entries = Json::Parse(text);
  } catch (const JsonError&) {  // then the text is the entry
  }
  // Valid JSON that is no array is wrapped as raw text too: `{}` becomes a list whose one entry is
  // the string "{}".
  if (!entries.IsArray()) entries = Json::Array({text});
  for (const Json& entry : entries.Items()) {
    try {
      read(entry);
    } catch (const JsonError&) {  // which may quote a receipt
      Logger::Get("STARTUP").Warn("An entry of {} can't be read, and is kept as it is.", key.text);
      unreadable.Append(entry);
    }
  }
  return unreadable;
}

}  // namespace velkor
