#pragma once

#include "base/async/converted_task.h"
#include "base/async/signal.h"
#include "base/reflect/fields.h"
#include "base/reflect/type_key.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace velkor::config {

/// What a document is read into.
struct ConfigType {
  TypeKey key;
  const FieldType* form;
  std::shared_ptr<void> (*make)();
};
template <class T>
inline constexpr ConfigType kConfigType{KeyOf<T>(), &kFieldType<T>,
                                        []() -> std::shared_ptr<void> { return std::make_shared<T>(); }};

/// Any member may be missing. Throws a `JsonError`, also when nothing in the document is for a record with required
/// members.
std::shared_ptr<const void> ReadConfig(const Json& document, const ConfigType& type);

template <class T>
std::shared_ptr<const T> AsConfig(std::shared_ptr<const void>&& config) {
  return std::static_pointer_cast<const T>(std::move(config));
}

/// A document that somebody waits for. `co_await` gives a `std::shared_ptr<const T>`, null when the document can't be
/// had; the log says why.
template <class T>
using ConfigRequest = ConvertedTask<std::shared_ptr<const T>, std::shared_ptr<const void>, &AsConfig<T>>;

/// Remote configuration documents by their ids. Most features know the key of theirs: see `ConfigsMap`.
class IYendraConfigLoader {
 public:
  virtual ~IYendraConfigLoader() = default;

  /// The document, read into any record that lists its fields. All who ask share one copy. What is in memory comes at
  /// once, without a frame between.
  template <class T>
  ConfigRequest<T> GetYendraConfig(std::string configId) {
    return ConfigRequest<T>(CoGetConfig(std::move(configId), kConfigType<T>));
  }
  /// Fetches documents that will soon be asked for, all together. Ids without a document are logged and left out.
  virtual TaskHandle BatchLoadConfigs(std::vector<std::string> configIds) = 0;

  /// The ids of documents that somebody had asked for and that have changed since.
  virtual ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() = 0;

  /// `GetYendraConfig` for callers that know the record only at run time.
  virtual Task<std::shared_ptr<const void>> CoGetConfig(std::string configId, const ConfigType& type) = 0;
};

}  // namespace velkor::config
