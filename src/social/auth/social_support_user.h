#pragma once

#include "base/reflect/inject.h"
#include "platform/support/i_support_user.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"

namespace velkor::social {

/// What the support desk learns of the signed-in user. The e-mail address is not part of it.
class SocialSupportUser final : public platform::ISupportUser {
 public:
  INJECT(SocialSupportUser(ISocialAuthFlowController& flow)) : flow_(flow) {}

  Json GetMetadata() const override {
    const SocialUser* user = flow_.GetCurrentUser();
    if (!user) return {};
    return Json::Object({{"UserId", user->userId},
                         {"Name", user->name},
                         {"LastName", user->lastName},
                         {"PermissionsData", user->permissions.PermissionsData()}});
  }
  ReadOnlySignal<>& LoginSuccessSignal() override { return flow_.LoginSuccessSignal(); }
  ReadOnlySignal<>& LogoutSuccessSignal() override { return flow_.LogoutSuccessSignal(); }

 private:
  ISocialAuthFlowController& flow_;
};

}  // namespace velkor::social
