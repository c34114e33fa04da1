#pragma once

#include "platform/forward.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/dialog.h"

namespace velkor::platform {

/// Help with link buttons, each of which starts a preset action. The template may have any of "fanPageBtn", "faqBtn",
/// "privacyBtn", "policyBtn", "termsBtn" and "customerCenterBtn".
class HelpDialog final : public With<ui::Dialog, sequencer::IActionRouter, analytics::IEventTracker> {
 public:
  void OnCreated() override;

 private:
  void OnLinkPressed(sequencer::EventActionPreset preset);
};

}  // namespace velkor::platform
