#pragma once

#include "base/reflect/fields.h"
#include "framework/prefs/player_prefs.h"

#include <functional>
#include <vector>

namespace velkor {

/// Returns the entries for which `read` throws a `JsonError`. A text that holds no list counts as one of them.
Json ReadStoredEntries(const PlayerPrefs& prefs, PlayerPrefs::Key key, const std::function<void(const Json&)>& read);

/// The entries of a list that `StoreList` has kept. It leaves out those that can't be read, such as a newer version's.
template <class T>
std::vector<T> ReadStoredList(const PlayerPrefs& prefs, PlayerPrefs::Key key) {
  std::vector<T> list;
  ReadStoredEntries(prefs, key, [&list](const Json& entry) { list.push_back(Read<T>(entry)); });
  return list;
}

/// For what must not be lost, such as receipts: stored entries that can't be read stay behind these.
template <class T>
void StoreList(PlayerPrefs& prefs, PlayerPrefs::Key key, const std::vector<T>& list) {
  Json entries = Write(list);
  const Json unreadable = ReadStoredEntries(prefs, key, [](const Json& entry) { Read<T>(entry); });
  for (const Json& entry : unreadable.Items()) entries.Append(entry);
  prefs.SetString(key, entries.ToText());
}

}  // namespace velkor
