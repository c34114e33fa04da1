#pragma once

#include "framework/binding.h"
#include "framework/factory.h"
#include "framework/forward.h"

#include <memory>
#include <vector>

namespace velkor {

/// Declares a part of a context's services. The context runs each step for all of its modules, in the order in which
/// they were added, before the next step begins.
class ContextBindingModule {
 public:
  ContextBindingModule();
  ContextBindingModule(const ContextBindingModule&) = delete;
  ContextBindingModule& operator=(const ContextBindingModule&) = delete;
  virtual ~ContextBindingModule();

 protected:
  /// Declares bindings. Only existing objects can be resolved yet, those of earlier modules and of parent contexts.
  virtual void OnBind() = 0;
  /// From now on every service can be resolved.
  virtual void OnPostBind() {}
  virtual void OnInit() {}
  virtual void OnLaunch() {}
  /// The context is closing.
  virtual void OnRemove() {}

  /// A second one for the same type and name is an error.
  template <class Key>
  BindingBuilder<Key> Bind() {
    return BindingBuilder<Key>(AddBinding(KeyOf<Key>()));
  }
  /// Takes the place of an earlier module's binding, if there is one.
  template <class Key>
  BindingBuilder<Key> Rebind() {
    return BindingBuilder<Key>(AddRebinding(KeyOf<Key>()));
  }
  /// Removes an earlier module's binding, if there is one.
  template <class Key>
  void Unbind(const BindingName& name = {}) {
    AddUnbinding(KeyOf<Key>(), name);
  }
  template <class Signature>
  FactoryBindingBuilder<Signature> BindFactory() {
    return FactoryBindingBuilder<Signature>(AddBinding(KeyOf<Factory<Signature>>()));
  }
  template <class Signature>
  FactoryBindingBuilder<Signature> RebindFactory() {
    return FactoryBindingBuilder<Signature>(AddRebinding(KeyOf<Factory<Signature>>()));
  }

  Context& GetContext() const { return *context_; }
  template <class T>
  T& GetInstance(const BindingName& name = {}) const {
    return *static_cast<T*>(Require(KeyOf<T>(), name));
  }

 private:
  friend class Context;

  detail::Binding& AddBinding(TypeKey key);
  detail::Binding& AddRebinding(TypeKey key);
  void AddUnbinding(TypeKey key, const BindingName& name);
  void* Require(TypeKey type, const BindingName& name) const;

  Context* context_ = nullptr;
  std::vector<std::unique_ptr<detail::Binding>> bindings_;  // until the context takes them, after `OnBind`
};

}  // namespace velkor
