/*
 * Lets a test start a context with bindings written as a lambda. Start adds the post binder and
 * the module before it starts the context, and the module then hands itself to the lambda.
 */
#pragma once

#include "framework/context.h"
#include "framework/context_binding_module.h"

#include <functional>
#include <memory>
#include <utility>

namespace velkor {

/// A module whose bindings are in the test.
class TestModule final : public ContextBindingModule {
 public:
  using Bindings = std::function<void(TestModule&)>;
  explicit TestModule(Bindings bind) : bind_(std::move(bind)) {}
  using ContextBindingModule::Bind;
  using ContextBindingModule::BindFactory;
  using ContextBindingModule::GetInstance;
  using ContextBindingModule::Rebind;
  using ContextBindingModule::Unbind;

 private:
  // The lambda can call Bind and Rebind from outside because the using declarations above are
  // public.
  void OnBind() override { bind_(*this); }
  Bindings bind_;
};

// Gives the context an IContextPostBinder, so that a test needn't write one.
struct EmptyPostBinder final : IContextPostBinder {
  void PostBindings() override {}
};

/// Starts a context with these bindings.
inline void Start(Context& context, TestModule::Bindings bind = [](TestModule&) {}) {
  context.AddValueBinding<IContextPostBinder>(std::make_unique<EmptyPostBinder>());
  context.AddModule<TestModule>(std::move(bind));
  context.Start();
}

}  // namespace velkor
