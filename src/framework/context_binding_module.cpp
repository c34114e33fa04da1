/*
 * Collects what a module declares in a list of its own, which the context takes over after
 * `OnBind`.
 */
#include "framework/context_binding_module.h"

#include "framework/context.h"

namespace velkor {

using detail::Binding;

ContextBindingModule::ContextBindingModule() = default;

ContextBindingModule::~ContextBindingModule() = default;

Binding& ContextBindingModule::AddBinding(TypeKey key) {
  // The reference stays valid for the builder while more bindings are added, as the list holds
  // pointers.
  Binding& binding = *bindings_.emplace_back(std::make_unique<Binding>());
  binding.keys[0] = key;
  binding.module = this;
  return binding;
}

Binding& ContextBindingModule::AddRebinding(TypeKey key) {
  Binding& binding = AddBinding(key);
  binding.replaces = true;
  return binding;
}

void ContextBindingModule::AddUnbinding(TypeKey key, const BindingName& name) {
  Binding& binding = AddBinding(key);
  binding.name = name;
  binding.removes = true;
}

void* ContextBindingModule::Require(TypeKey type, const BindingName& name) const {
  // `context_` is null until `Context::AddModule`, so a module's constructor can't ask for
  // services.
  return static_cast<Services*>(context_)->Require(type, name);
}

}  // namespace velkor
