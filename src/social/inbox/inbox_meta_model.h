/*
 * Defines the server's letters, the two config documents that go with them, and the model that
 * owns all three. A letter refers to its looks only by type and subtype id, which the model looks
 * up when asked. Callers get letters by value, so changes to them don't reach the model.
 */
#pragma once

#include "base/async/signal.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "base/time/date_time.h"
#include "config/asset_data.h"
#include "framework/i_loadable.h"
#include "network/models/award_info.h"
#include "social/forward.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// A letter of the game server.
struct InboxServerItem {
  std::string id;
  std::string type, subtypeId;  // say how it looks; see `InboxItemTypesConfig`
  // Set for all letters at once by `MarkAllRead`, in memory only; the next list from the server
  // replaces it.
  bool isRead = false;
  // Empty for a letter that doesn't expire.
  std::optional<DateTime> expiryDate;
  network::AwardInfo awardInfo;
};

struct InboxServerMessages {
  std::vector<InboxServerItem> inboxItems;
};
void Describe(Fields& f, InboxServerMessages& m);

/// The document "InboxMeta".
struct InboxMetaConfig {
  std::string inboxGiftId;          // what friends send one another
  // This default and the next one hold until a document has been loaded.
  int giftingRefreshInterval = 60;  // seconds
  int batchProcessingCount = 50;
};
void Describe(Fields& f, InboxMetaConfig& c);

struct InboxItemType {
  std::string title, text;  // keys
};

/// The document "InboxItemTypes".
struct InboxItemTypesConfig {
  OrderedMap<std::string, InboxItemType> types;  // by subtype id, or else by type
};
void Describe(Fields& f, InboxItemTypesConfig& c);

class InboxMetaModel final : public ILoadable {
 public:
  INJECT(InboxMetaModel(config::ConfigsMap& configs, const ServerTime& time, EventManager& events));

  Task<> CoLoad() override;
  const InboxMetaConfig& Config() const { return config_; }
  InboxItemType GetItemType(const InboxServerItem& item) const;

  void SetInboxServerMessages(InboxServerMessages messages);
  // Dispatches the change signal, even when there was nothing to clear.
  void ClearServerMessages() { SetInboxServerMessages({}); }
  void RemoveServerMessage(std::string_view id);
  void MarkAllRead();
  /// Without the expired ones.
  std::vector<InboxServerItem> ServerMessages() const;
  std::vector<InboxServerItem> UnReadsServerMessages() const;

  ReadOnlySignal<>& ChangedSignal() { return changed_; }

 private:
  config::ConfigsMap& configs_;
  const ServerTime& time_;
  InboxMetaConfig config_;
  InboxItemTypesConfig types_;
  std::vector<InboxServerItem> messages_;
  Signal<> changed_;
  // Declared last and so destroyed first, before the letters and the signal that its listener
  // uses.
  Subscription reset_;
};

}  // namespace velkor::social
