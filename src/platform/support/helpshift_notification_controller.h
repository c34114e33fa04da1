#pragma once

#include "engine/scene/component.h"
#include "platform/forward.h"

namespace velkor::platform {

/// Shows the count of unread support messages on a badge: the field "AlertBadge", or else the child of that name.
class HelpshiftNotificationController final : public Component {
 public:
  void Inject(HelpshiftCallback& support) { support_ = &support; }
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, HelpshiftNotificationController& controller);
  void ShowCount() const;

  HelpshiftCallback* support_ = nullptr;
  Ref<GameObject> alertBadge_;
};
void Describe(Fields& f, HelpshiftNotificationController& controller);

}  // namespace velkor::platform
