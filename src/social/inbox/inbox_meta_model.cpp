/*
 * Keeps the game server's letters in memory, next to two config documents that are fetched on
 * load. Letters come in as a whole list that replaces the former one, and they go out as filtered
 * copies, so expiry is judged anew at each read and needs no timer. Replacing and removing letters
 * dispatch the change signal; marking them read doesn't.
 */
#include "social/inbox/inbox_meta_model.h"

#include "base/reflect/field_rules.h"
#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"

namespace velkor::social {

void Describe(Fields& f, InboxServerItem& i) {
  f("Id", i.id)("SubtypeId", i.subtypeId)("Type", i.type)("IsRead", i.isRead)("ExpiryDate", i.expiryDate)("AwardInfo",
                                                                                                          i.awardInfo);
}

void Describe(Fields& f, InboxServerMessages& m) { f("InboxItems", m.inboxItems); }

void Describe(Fields& f, InboxMetaConfig& c) {
  f("InboxGiftId", c.inboxGiftId, Names<"gift">)("GiftingRefreshInterval", c.giftingRefreshInterval)(
      "BatchProcessingCount", c.batchProcessingCount);
}

void Describe(Fields& f, InboxItemType& t) { f("Title", t.title)("Text", t.text); }

void Describe(Fields& f, InboxItemTypesConfig& c) { f("Types", c.types, DefinesForAll<"letter type">); }

InboxMetaModel::InboxMetaModel(config::ConfigsMap& configs, const ServerTime& time, EventManager& events)
    : configs_(configs), time_(time) {
  // A reset takes the same path as a new, empty list, so listeners of the change signal hear of it
  // too.
  reset_ = events.resetPlayerStateSignal.AddListener([this] { ClearServerMessages(); });
}

Task<> InboxMetaModel::CoLoad() {
  // Without a document the current values stay, which on a first load are the defaults from the
  // header.
  if (const auto config = co_await configs_.GetYendraConfig<InboxMetaConfig>(config::ConfigKeys::InboxMeta))
    config_ = *config;
  if (const auto types = co_await configs_.GetYendraConfig<InboxItemTypesConfig>(config::ConfigKeys::InboxItemTypes))
    types_ = *types;
}

InboxItemType InboxMetaModel::GetItemType(const InboxServerItem& item) const {
  // The subtype wins over the type, and a letter known by neither gets the generic title and text
  // keys, so callers always have something to show.
  const InboxItemType* type = types_.types.Find(item.subtypeId);
  if (!type) type = types_.types.Find(item.type);
  return type ? *type : InboxItemType{"INBOX/LETTER_TITLE", "INBOX/LETTER_TEXT"};
}

void InboxMetaModel::SetInboxServerMessages(InboxServerMessages messages) {
  messages_ = std::move(messages.inboxItems);
  changed_.Dispatch();
}

void InboxMetaModel::RemoveServerMessage(std::string_view id) {
  // The signal goes out even when no letter has this id.
  std::erase_if(messages_, [id](const InboxServerItem& item) { return item.id == id; });
  changed_.Dispatch();
}

void InboxMetaModel::MarkAllRead() {
  for (InboxServerItem& item : messages_) item.isRead = true;
}

std::vector<InboxServerItem> InboxMetaModel::ServerMessages() const {
  std::vector<InboxServerItem> items = messages_;
  std::erase_if(items, [this](const InboxServerItem& item) {
    // The expiry moment itself counts as expired: a letter that runs until 12:00:00 is gone at
    // 12:00:00. One without a date never expires.
    return item.expiryDate && *item.expiryDate <= time_.GetServerTime();
  });
  return items;
}

std::vector<InboxServerItem> InboxMetaModel::UnReadsServerMessages() const {
  std::vector<InboxServerItem> items = ServerMessages();
  // The data member serves as the predicate, so letters already read are dropped from a list that
  // has lost its expired ones before.
  std::erase_if(items, std::mem_fn(&InboxServerItem::isRead));
  return items;
}

}  // namespace velkor::social
