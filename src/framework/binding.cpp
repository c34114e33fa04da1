/*
 * Keeps the keys, maker and state of a binding, which the builder and options in the header fill
 * in step by step.
 */
#include "framework/binding.h"

namespace velkor {

namespace detail {

// The state changes before the object is destroyed, so a second call does nothing. A null `manage`
// leaves the object alone.
void Binding::Free() {
  if (std::exchange(state, State::Unmade) == State::Made && manage) manage(nullptr, object.data());
}

void Binding::AddKey(TypeKey key) {
  // Keys fill up from the front, so `keys[i]` belongs to `object[i + 1]`; a seventh throws.
  const auto free = std::find(keys.begin(), keys.end(), nullptr);
  if (free == keys.end()) throw BindingException(fmt::format("{} and the types before it are too many", key->name));
  *free = key;
}

void Binding::SetMaker(TypeKey madeType, ManageObject how) {
  type = madeType;
  manage = how;
}

void Binding::SetObject(ManageObject how) {
  manage = how;
  state = State::Made;
}

}  // namespace detail

BindingOptions& BindingOptions::ToName(const BindingName& name) {
  binding_.name = name;
  return *this;
}

BindingOptions& BindingOptions::CrossContext() {
  binding_.crossContext = true;
  return *this;
}

BindingOptions& BindingOptions::PerContext() {
  binding_.crossContext = binding_.perContext = true;
  return *this;
}

}  // namespace velkor
