#pragma once

#include "base/reflect/services.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace velkor {

/// For tests: finds the bindings that nobody would miss. While it lives, it notes what modules bind, and which services
/// are required; without one of those, that request would have failed.
class BindingRecorder {
 public:
  BindingRecorder();
  BindingRecorder(const BindingRecorder&) = delete;
  BindingRecorder& operator=(const BindingRecorder&) = delete;
  ~BindingRecorder();

  /// The types, a line for each binding of that context that nobody required.
  std::vector<std::string> FindUnused(Services& context) const;

  // For the container.

  /// Null outside such tests.
  static BindingRecorder* Current();
  /// An object with these keys, which replaces earlier ones. Without `isShared`, child contexts make their own.
  void AddBinding(Services& context, std::vector<BindingKey> keys, bool isShared);
  void AddRequest(const BindingKey& key, const void* object);

 private:
  struct Bound {
    Services* context;
    std::vector<BindingKey> keys;
    bool isShared;
  };
  struct Request {
    BindingName name;
    const void* object;
    bool operator==(const Request&) const = default;
  };

  std::vector<Bound> bindings_;
  std::unordered_map<TypeKey, std::vector<Request>> requests_;
};

}  // namespace velkor
