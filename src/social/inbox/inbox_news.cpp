/*
 * Turns the configured news into inbox rows and remembers in the player's prefs which items were
 * seen and which were visited. Rows and seen marks both start from the same filtered list, so only
 * what can be shown is ever marked as seen. A seen item merely stops counting for the badge, while
 * a visited one disappears. Each change to the marks dispatches `changed`, after the prefs have
 * been updated, so that listeners who ask for the rows again get the new state.
 */
#include "social/inbox/inbox_news.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/reflect/fields.h"
#include "config/configs_map.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::social {

namespace {

// Each lists items by their marks.
constexpr std::string_view kSeenNewsKey = "InboxSeenNews", kVisitedNewsKey = "InboxVisitedNews";

// The brackets keep one id from matching inside another: "[1]" isn't found in "[12]", though "1"
// would be.
std::string MarkOf(const InboxNewsItem& item) { return "[" + item.id + "]"; }

}  // namespace

void Describe(Fields& f, InboxNewsItem& i) {
  f("Id", i.id)("Title", i.title)("Text", i.text)("Button", i.button);
  f("Feature", i.feature)("StartDate", i.startDate)("EndDate", i.endDate)("Action", i.action);
}

void Describe(Fields& f, InboxMessagesConfig& c) { f("Messages", c.messages); }

Task<> InboxNews::CoLoad() {
  const auto config = co_await services_.Get<config::ConfigsMap>().GetYendraConfig<InboxMessagesConfig>(
      config::ConfigKeys::InboxMessages);
  // A missing document clears the news instead of keeping the former ones.
  config_ = config ? *config : InboxMessagesConfig();
  changed.Dispatch();
}

std::vector<InboxNewsItem> InboxNews::GetCurrentItems() const {
  std::vector<InboxNewsItem> items = config_.messages;
  const std::string visited = services_.Get<PlayerPrefs>().GetString(kVisitedNewsKey);
  const DateTime now = services_.Get<ServerTime>().GetServerTime();
  const auto& unlocks = services_.Get<player::UnlockablesManager>();
  std::erase_if(items, [&](const InboxNewsItem& item) {
    // The start is inclusive and the end exclusive: an item from 10:00 to 12:00 shows at 10:00 and
    // is gone at 12:00. An absent date or an empty feature sets no limit.
    return (item.startDate && now < *item.startDate) || (item.endDate && now >= *item.endDate) ||
           (!item.feature.empty() && !unlocks.IsGameOrMetaFeatureUnlock(item.feature)) ||
           visited.find(MarkOf(item)) != std::string::npos;
  });
  return items;
}

std::vector<InboxRow> InboxNews::GetRows() {
  const std::string seen = services_.Get<PlayerPrefs>().GetString(kSeenNewsKey);
  std::vector<InboxRow> rows;
  for (const InboxNewsItem& item : GetCurrentItems()) {
    // The item is captured by value, because the row outlives the temporary list that this loop
    // walks.
    const auto press = [this, item] {
      OnTapped(item);
      // The empty handle means there is no task for the rows to wait for.
      return TaskHandle();
    };
    const bool isNew = seen.find(MarkOf(item)) == std::string::npos;
    rows.push_back({"News" + item.id, item.title, item.text, item.button, {}, press, isNew, true});
  }
  return rows;
}

void InboxNews::OnSeen() {
  std::string seen;
  // The marks are rebuilt, not appended, so items that are no longer current drop out: "[a][b]"
  // becomes "[b][c]" once a has ended and c has started.
  for (const InboxNewsItem& item : GetCurrentItems()) seen += MarkOf(item);
  auto& prefs = services_.Get<PlayerPrefs>();
  // This also ends a cycle: `changed` makes an open inbox show its rows and report them as seen
  // again, and the second time the marks are equal.
  if (seen == prefs.GetString(kSeenNewsKey)) return;
  prefs.SetString(kSeenNewsKey, seen);
  prefs.DelaySave();
  changed.Dispatch();
}

void InboxNews::OnTapped(const InboxNewsItem& item) {
  analytics::AWSBIEventDetails details;
  details.contentKey = item.id;
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::TapNews, details);
  auto& prefs = services_.Get<PlayerPrefs>();
  // Visited marks are appended and kept, since an item must stay hidden for as long as the config
  // lists it.
  prefs.SetString(kVisitedNewsKey, prefs.GetString(kVisitedNewsKey) + MarkOf(item));
  prefs.DelaySave();
  // The inbox is closed before the action starts, which may lead to another screen or dialog.
  services_.Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
  changed.Dispatch();
  if (!item.action) return;
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*item.action));
}

}  // namespace velkor::social
