#pragma once

#include "base/time/date_time.h"
#include "framework/i_loadable.h"
#include "sequencer/routing/event_action.h"
#include "social/forward.h"
#include "social/inbox/inbox_system.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::social {

struct InboxNewsItem {
  std::string id;
  std::string title, text, button;  // keys
  std::string feature;              // a game or feature that must be open to the player; may be empty
  std::optional<DateTime> startDate, endDate;
  std::optional<sequencer::EventActionConfig> action;  // where its button leads
};

/// The document "InboxMessages".
struct InboxMessagesConfig {
  std::vector<InboxNewsItem> messages;
};
void Describe(Fields& f, InboxMessagesConfig& c);

/// News, the same for all players but for what isn't open to them yet. An item counts for the badge until the player
/// has seen it, and stays until the player has visited it or its end date has come.
class InboxNews final : public IInboxSource, public ILoadable {
 public:
  using Dependencies =
      Uses<config::ConfigsMap, sequencer::IActionRouter, ui::IDialogQueueManager, analytics::IEventTracker, PlayerPrefs,
           sequencer::PresetEventActionLoader, ServerTime, player::UnlockablesManager>;

  INJECT(InboxNews(Dependencies services)) : services_(services) {}

  Task<> CoLoad() override;
  std::vector<InboxRow> GetRows() override;
  void OnSeen() override;

 private:
  std::vector<InboxNewsItem> GetCurrentItems() const;
  void OnTapped(const InboxNewsItem& item);

  Dependencies services_;
  InboxMessagesConfig config_;
};

}  // namespace velkor::social
