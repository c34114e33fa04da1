#pragma once

#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/dialog.h"

namespace velkor::analytics {
class IEventTracker;
}

namespace velkor::platform {

/// Help with link buttons, each of which starts a preset action. The template may have any of "fanPageBtn", "faqBtn",
/// "privacyBtn", "policyBtn", "termsBtn" and "customerCenterBtn".
class HelpDialog final : public ui::Dialog {
 public:
  using Dependencies = Uses<ui::Dialog::Dependencies, sequencer::IActionRouter, analytics::IEventTracker>;

  void Inject(Dependencies services) {
    ui::Dialog::Inject(services);
    services_ = services;
  }

  void OnCreated() override;

 private:
  void OnLinkPressed(sequencer::EventActionPreset preset);

  Dependencies services_;
};

}  // namespace velkor::platform
