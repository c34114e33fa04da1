/*
 * Connects the help dialog's buttons to preset actions. On creation it walks a table of button
 * names and subscribes to each button that it finds; a press goes to one handler, which forwards
 * the preset to the action router.
 */
#include "platform/support/help_dialog.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

#include <string_view>
#include <utility>

namespace velkor::platform {

using sequencer::EventActionPreset;

namespace {

// To add a link, add its pair here; no other code in this dialog depends on the number of entries.
constexpr std::pair<std::string_view, EventActionPreset> kLinks[] = {
    {"fanPageBtn", EventActionPreset::OpenFanUrl},     {"faqBtn", EventActionPreset::OpenFaqUrl},
    {"privacyBtn", EventActionPreset::OpenPrivacyUrl}, {"policyBtn", EventActionPreset::OpenPolicyUrl},
    {"termsBtn", EventActionPreset::OpenTermsUrl},     {"customerCenterBtn", EventActionPreset::OpenCustomerCenter}};

}  // namespace

void HelpDialog::OnCreated() {
  Dialog::OnCreated();
  for (const auto& [name, preset] : kLinks) {
    // The search covers nested objects. A button that the template leaves out is skipped.
    if (auto* button = ui::ComponentOf<ui::BaseButton>(Object().FindDeep(name))) {
      // The preset is captured by value, so each button keeps its own after the loop has moved on.
      Keep(button->ButtonPressedEvent().AddListener([this, preset] { OnLinkPressed(preset); }));
    }
  }
}

void HelpDialog::OnLinkPressed(EventActionPreset preset) {
  // Only the fan page is reported from here, before its action starts. The other links go straight
  // to the router.
  if (preset == EventActionPreset::OpenFanUrl) {
    analytics::AWSBIEventDetails details;
    details.buttonName = "Fan";
    details.dialogName = "m-Help";
    services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::Button, details);
  }
  services_.Get<sequencer::IActionRouter>().StartAction(preset);
}

}  // namespace velkor::platform
