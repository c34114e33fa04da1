/*
 * Notes bindings and requests while a recorder lives, then compares them. The container reaches
 * the recorder of its thread through `Current`. `FindUnused` looks up the objects as they are at
 * that moment, so it must run while the context still exists.
 */
#include "base/reflect/binding_recorder.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

constinit thread_local BindingRecorder* current = nullptr;

}  // namespace

BindingRecorder::BindingRecorder() { current = this; }
BindingRecorder::~BindingRecorder() { current = nullptr; }
BindingRecorder* BindingRecorder::Current() { return current; }

// A later binding takes its keys away from earlier ones of the same context. One that loses all of
// them stays in the list without keys, and `FindUnused` passes over it.
void BindingRecorder::AddBinding(Services& context, std::vector<BindingKey> keys, bool isShared) {
  for (Bound& earlier : bindings_) {
    if (earlier.context != &context) continue;
    std::erase_if(earlier.keys, [&](const BindingKey& key) { return std::ranges::find(keys, key) != keys.end(); });
  }
  bindings_.push_back({&context, std::move(keys), isShared});
}

void BindingRecorder::AddRequest(const BindingKey& key, const void* object) {
  std::vector<Request>& known = requests_[key.type];
  const Request request{key.name, object};
  if (std::ranges::find(known, request) == known.end()) known.push_back(request);
}

std::vector<std::string> BindingRecorder::FindUnused(Services& context) const {
  std::vector<std::string> unused;
  for (const Bound& binding : bindings_) {
    if (binding.context != &context || binding.keys.empty()) continue;
    const auto isRequired = [&](const BindingKey& key) {
      const void* object = context.Find(key);  // null when a later module has removed it
      const auto requests = requests_.find(key.type);
      // A shared binding needs a request that got this very object. Otherwise child contexts have
      // objects of their own, so equal type and name suffice.
      return !object || (requests != requests_.end() && std::ranges::any_of(requests->second, [&](const Request& made) {
                           return made.name == key.name && (made.object == object || !binding.isShared);
                         }));
    };
    if (std::ranges::none_of(binding.keys, isRequired)) unused.push_back(binding.keys.front().ToText());
  }
  return unused;
}

}  // namespace velkor
