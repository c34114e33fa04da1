/*
 * Merges the rows of all registered sources into one list, passes their signals on and shows the
 * inbox dialog. When a source changes, the badge count is worked out again from the merged rows
 * and published, and then the system's own change signal follows. Rows aren't stored here, so each
 * call asks the sources anew. One task handle stands for the inbox, whether it waits in the queue
 * or is open.
 */
#include "social/inbox/inbox_system.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/stable_sort.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "social/inbox/inbox_dialog.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {

InboxSystem::InboxSystem(Dependencies services, FeatureRegistry& features)
    : services_(services), tasks_(services.Get<CoroutineRunner>()) {
  // The order of the table becomes the order of the rows. Only pointers are kept, so the sources
  // must outlive this system.
  for (const auto& get : features.Table<InboxSources>().sources) {
    IInboxSource* source = sources_.emplace_back(&get(services.Container()));
    subscriptions_ += source->changed.AddListener([this] {
      PublishCount();
      changed_.Dispatch();
    });
    subscriptions_ +=
        source->collected.AddListener([this](const auto&... collected) { collected_.Dispatch(collected...); });
  }
}

void InboxSystem::Open(const std::string& origin, bool isUnasked) {
  // An unasked opening gives way to an inbox that is open or waiting. One that the player asks for
  // gives way only when the dialog is due, and otherwise replaces the waiting one.
  if (showing_.IsRunning() && (isUnasked || services_.Get<ui::IDialogQueueManager>().IsDialogDue())) return;
  showing_.Stop();  // it waits in the queue
  analytics::AWSBIEventDetails details;
  analytics::SetIfKnown(details.eventTriggeringOrigin, origin);
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::OpenInbox, details);
  showing_ = tasks_.Start(CoShow(isUnasked));
}

Task<> InboxSystem::CoShow(bool isUnasked) {
  co_await ui::CoShowDialog(services_, {ui::DialogPriority::DEFAULT, isUnasked},
                            ui::MainDialogBundle(services_.Get<ConfigManager>().Config()), "InboxDialog",
                            [this](ui::Dialog& dialog) {
                              // The sources hear of the opening before the dialog is given this
                              // system to show.
                              for (IInboxSource* source : sources_) source->OnOpened();
                              dialog.Object().Require<InboxDialog>().Show(*this);
                            });
}

std::vector<InboxRow> InboxSystem::GetRows() const {
  std::vector<InboxRow> rows;
  for (IInboxSource* source : sources_) std::ranges::move(source->GetRows(), std::back_inserter(rows));
  // False sorts before true, so news comes last; the stable sort keeps the sources' order within
  // both groups.
  StableSortBy(rows, &InboxRow::isNews);
  return rows;
}

void InboxSystem::MarkSeen() {
  for (IInboxSource* source : sources_) source->OnSeen();
}

void InboxSystem::PublishCount() const {
  services_.Get<EventManager>().inboxMessageCountUpdated.Dispatch(
      static_cast<int>(std::ranges::count_if(GetRows(), &InboxRow::counts)));
}

}  // namespace velkor::social
