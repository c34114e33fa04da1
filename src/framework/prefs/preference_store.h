#pragma once

#include <cstdint>
#include <functional>
#include <future>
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
  PreferenceStore(std::unique_ptr<StoredText> plain, std::unique_ptr<StoredText> secret);
  ~PreferenceStore();

  /// What was saved last. A damaged text is reported, set aside and counts as empty.
  Preferences Load();
  /// Writes on a thread, after earlier saves. Failures are logged.
  void Save(Preferences preferences);
  void WaitUntilSaved();

 private:
  struct Part;
  static Preferences LoadPart(Part& part);
  static void SavePart(Part& part, const Preferences& preferences);

  std::unique_ptr<Part> plain_, secret_;
  std::future<void> saving_;
};

}  // namespace velkor
