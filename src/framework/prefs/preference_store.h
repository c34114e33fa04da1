#pragma once

#include "base/async/workers.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>

namespace velkor {

class StoredText;

using Preferences = std::map<std::string, std::variant<std::string, int32_t>, std::less<>>;

/// Keeps the preferences between runs. Credentials and addresses lie apart, where the device keeps secrets.
class PreferenceStore {
 public:
  /// Without a thread, `Save` itself writes.
  PreferenceStore(std::unique_ptr<StoredText> plain, std::unique_ptr<StoredText> secret, int threads = 1);
  ~PreferenceStore();

  /// What was saved last. A damaged text is reported, set aside and counts as empty.
  Preferences Load();
  /// Writes on the thread, after earlier saves. Failures are logged.
  void Save(Preferences preferences);
  /// False when the last save failed.
  bool WaitUntilSaved();
  /// The same without keeping the frames waiting.
  Task<> CoWaitUntilSaved();
  /// Moves the saved credentials to where the next save doesn't overwrite them.
  void SetCredentialsAside();

 private:
  struct Part;
  static Preferences LoadPart(Part& part);
  static void SetAside(Part& part);
  static bool SavePart(Part& part, const Preferences& preferences);

  std::unique_ptr<Part> plain_, secret_;
  bool isSaved_ = true;  // written by the writer
  Workers writer_;
};

}  // namespace velkor
