#pragma once

#include "framework/binding.h"

namespace velkor {

class Context;

/// Declares a part of a context's services. The context runs each step for all of its modules, in the order in which
/// they were added, before the next step begins:
///
///   OnBind        declare bindings; only values and parent contexts can be read yet
///   OnPostBind    every service can be had from now on
///   OnInit, OnLaunch
///   OnRemove      the context is closing
class ContextBindingModule {
 public:
  ContextBindingModule() = default;
  ContextBindingModule(const ContextBindingModule&) = delete;
  ContextBindingModule& operator=(const ContextBindingModule&) = delete;
  virtual ~ContextBindingModule();

 protected:
  virtual void OnBind() = 0;
  virtual void OnPostBind() {}
  virtual void OnInit() {}
  virtual void OnLaunch() {}
  virtual void OnRemove() {}

  /// A second one for the same type and name is an error.
  template <class Key>
  BindingBuilder<Key> Bind() {
    return {*this, false};
  }
  /// Takes the place of an earlier module's binding, if there is one.
  template <class Key>
  BindingBuilder<Key> Rebind() {
    return {*this, true};
  }
  template <class Key>
  void Unbind(const BindingName& name = {}) {
    AddUnbinding(KeyOf<Key>(), name);
  }
  template <class Signature>
  FactoryBindingBuilder<Signature> BindFactory() {
    return FactoryBindingBuilder<Signature>(*this);
  }

  Context& GetContext() const { return *context_; }
  template <class T>
  T& GetInstance(const BindingName& name = {}) const {
    return AsServices().Get<T>(name);
  }

 private:
  friend class Context;
  template <class... Keys>
  friend class BindingBuilder;
  template <class Signature>
  friend class FactoryBindingBuilder;

  Services& AsServices() const;
  detail::Binding& AddBinding(const TypeKey* keys, size_t count, detail::Binding::MakeObject make, bool replaces);
  void AddUnbinding(TypeKey key, const BindingName& name);

  Context* context_ = nullptr;
  std::vector<std::unique_ptr<detail::Binding>> bindings_;  // until the context takes them, after `OnBind`
};

template <class... Keys>
detail::Binding& BindingBuilder<Keys...>::Add(detail::Binding::MakeObject make) const {
  static_assert(sizeof...(Keys) <= detail::kMaximumKeys);
  const TypeKey keys[] = {KeyOf<Keys>()...};
  return module_.AddBinding(keys, sizeof...(Keys), make, replaces_);
}

template <class Signature>
template <class T>
BindingOptions FactoryBindingBuilder<Signature>::To() const {
  const TypeKey key = KeyOf<Factory<Signature>>();
  return BindingOptions(module_.AddBinding(&key, 1, &detail::MakeBoundFactory<T, Signature>, false)).PerContext();
}

}  // namespace velkor
