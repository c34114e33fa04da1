#pragma once

#include "framework/context_binding_module.h"
#include "social/forward.h"

namespace velkor::social {

/// Signing in, with the partner and in the way that the application configuration names. Needs the bindings of the
/// network, the analytics and the dialogs.
class SocialBindings final : public ContextBindingModule {
 private:
  void OnBind() override;
  void OnInit() override;
  void BindSdk(SocialAuthProvider provider);
};

}  // namespace velkor::social
