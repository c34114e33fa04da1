/*
 * Fills a details record for each event and hands it to the tracker. For an element dialog the
 * record is built up in steps: the configuration of the action, the context that triggered it, and
 * the packages its decorations name. A network dialog reports just its name and an optional text.
 */
#include "ui/dialogs/dialog_analytics.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "sequencer/params/expressions.h"
#include "sequencer/routing/event_action.h"
#include "ui/elements/element_config.h"

#include <utility>

namespace velkor::ui {

namespace {

std::vector<analytics::BISmartPackageInfo> ListPackages(DialogAnalyticsServices context,
                                                        const std::vector<Json>& decorations) {
  const auto& variables = context.Get<sequencer::IConfigVariableReplacer>();
  std::vector<analytics::BISmartPackageInfo> packages;
  for (const Json& decoration : decorations) {
    const Json smart = decoration["SmartPackageId"], plain = decoration["PurchasePackageId"];
    // Configured ids may contain variables, so they are replaced before the test for an empty id.
    const std::string smartId = variables.ReplaceVariableIfValid(smart.AsText(""));
    // A smart id wins and is looked up; the plain purchase id counts only when there is none. With
    // no smart id and the plain id "p1", the entry gets an empty smartPackageId and "p1" as
    // purchasePackageId.
    const std::optional<std::string> id = smartId.empty()
                                              ? variables.ReplaceVariableIfValid(plain.AsText(""))
                                              : context.Get<ISmartPackages>().FindPurchasePackageId(smartId);
    // A smart id for which the lookup finds no purchase package is left out of the list.
    if (id) packages.push_back({.smartPackageId = smartId, .purchasePackageId = *id});
  }
  return packages;
}

}  // namespace

void LogDialogView(DialogAnalyticsServices context, const sequencer::EventAction& action,
                   const ElementConfig& element) {
  analytics::AWSBIEventDetails details;
  context.Get<analytics::BIEventFacts>().AddConfigDetails(details, action.actionId);
  // The context is optional; without it the details from the configuration stand alone.
  if (action.triggeringContext) details.Merge(action.triggeringContext->loggingDetails);
  if (element.purchasePackageDecorations)
    details.smartPackages = ListPackages(context, *element.purchasePackageDecorations);
  context.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ViewIAPDialog, details);
}

void LogNetworkDialog(analytics::IEventTracker& tracker, std::string dialogName,
                      std::optional<std::string> information) {
  analytics::AWSBIEventDetails details;
  details.dialogName = std::move(dialogName);
  if (information) details.genericInformationField = std::move(*information);
  tracker.LogEvent(analytics::BIEventsList::ViewErrorDialog, details);
}

}  // namespace velkor::ui
