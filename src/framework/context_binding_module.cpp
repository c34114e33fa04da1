#include "framework/context_binding_module.h"

#include "framework/context.h"

namespace velkor {

using detail::Binding;

ContextBindingModule::~ContextBindingModule() = default;

Services& ContextBindingModule::AsServices() const { return *context_; }

Binding& ContextBindingModule::AddBinding(const TypeKey* keys, size_t count, Binding::MakeObject make, bool replaces) {
  Binding& binding = *bindings_.emplace_back(std::make_unique<Binding>());
  std::copy_n(keys, count, binding.keys.begin());
  binding.make = make;
  binding.replaces = replaces;
  return binding;
}

void ContextBindingModule::AddUnbinding(TypeKey key, const BindingName& name) {
  Binding& binding = AddBinding(&key, 1, nullptr, false);
  binding.name = name;
  binding.removes = true;
}

}  // namespace velkor
