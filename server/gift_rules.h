#pragma once

#include "base/reflect/field_rules.h"
#include "server/players/player.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::server {

/// rules/Gifts.json
struct GiftRules {
  std::string giftId;  // the clients' "InboxGiftId"
  Decimal bets;        // usual ones of the recipient's level
};
inline void Describe(Fields& f, GiftRules& r) {
  f("GiftId", r.giftId, DefinesForAll<"gift">)("Bets", r.bets, Positive);
}

/// The player's area that knows from when on each friend can get the next gift.
inline constexpr std::string_view kSentGifts = "SentGifts";
using SentGifts = OrderedMap<std::string, DateTime>;  // by core user id

/// The player's area that lists the senders' sessions of the gifts that can be collected.
inline constexpr std::string_view kWaitingGifts = "WaitingGifts";

inline void AddWaitingGift(Player& recipient, std::string session) {
  auto waiting = recipient.Load<std::vector<std::string>>(kWaitingGifts);
  waiting.push_back(std::move(session));
  recipient.Store(kWaitingGifts, waiting);
}

}  // namespace velkor::server
