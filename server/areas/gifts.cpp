/*
 * Lets players send a gift to friends and collect those they got. Sending notes for each friend
 * when the next gift may follow, and leaves the session in the waiting list of a friend who has an
 * account. Collecting takes a session out of that list and pays chips; the single, bulk and cheat
 * routes all do so through `Collect`. The reset route clears the sender's notes.
 */
#include "base/time/device_clock.h"
#include "server/gift_rules.h"
#include "server/players/people.h"
#include "server/world.h"

namespace velkor::server {
namespace {

/// Returns the chips; 0 when there is no such gift.
Decimal Collect(Player& player, const GiftRules& rules, std::string_view giftId, std::string_view session) {
  // The list may hold a session twice, and then it can be collected twice, since one entry is
  // erased at a time.
  auto waiting = player.Load<std::vector<std::string>>(kWaitingGifts);
  const auto found = std::ranges::find(waiting, session);
  if (giftId != rules.giftId || found == waiting.end()) return 0;
  waiting.erase(found);
  // The shortened list is stored before the chips are added, so the same entry can't pay again.
  player.Store(kWaitingGifts, waiting);
  // Worth follows the usual bet of the player who collects, at that moment: 3 bets at a usual bet
  // of 500 give 1500 chips.
  const Decimal credits = rules.bets * player.UsualBet();
  player.Add(Currency::Credits, credits, "Gift");
  return credits;
}

bool IsRestricted(const World& world, const SentGifts& sent, const Friend& recipient) {
  // The stored time is the end of the restriction. A friend without an entry has none, and at
  // exactly that time a gift is allowed again.
  const DateTime* next = sent.Find(recipient.externalId);
  return next && *next > world.clock.UtcNow();
}

}  // namespace

/// Gifts between friends. The sign-in provider carries the app request; the game server says what it is worth.
void AddGifts(Routes& routes, World& world) {
  world.rulesTypes.Add<GiftRules>("Gifts");
  routes.On("GET gifts/restrictions", [&world](Call& call) {
    Json ids = Json::Array();
    for (const Friend& recipient : FriendsOf(world, *call.player)) {
      if (IsRestricted(world, call.player->Load<SentGifts>(kSentGifts), recipient))
        ids.Append(recipient.person->coreUserId);
    }
    return Json::Object(
        {{"RestrictedExternalPlayerIdsByGift", Json::Object({{world.Rules<GiftRules>("Gifts").giftId, ids}})}});
  });

  routes.On("PUT gifts/*/*", [&world](Call& call) {
    // The path holds the session first and the gift second.
    if (call.arguments[1] != world.Rules<GiftRules>("Gifts").giftId) return Json::Object({{"Code", "GiftNotValid"}});
    const auto wanted = Read<std::vector<int64_t>>(call.body["Recipients"]);
    auto sent = call.player->Load<SentGifts>(kSentGifts);
    Json recipients = Json::Object();
    for (const Friend& recipient : FriendsOf(world, *call.player)) {
      // Goes through the friends rather than the wanted ids, so strangers are passed over and an
      // id given twice counts once. Those left out are missing from Recipients, while the code
      // stays Added.
      if (std::ranges::count(wanted, recipient.person->coreUserId) == 0 || IsRestricted(world, sent, recipient))
        continue;
      // Set before the account is looked at: a friend without one still counts as sent to, though
      // nothing waits for them.
      sent[recipient.externalId] = call.player->NextMidnight();
      recipients.Set(recipient.externalId, Json::Object({{"State", "Sent"}}));
      if (!recipient.account) continue;
      Player player(world, *recipient.account);
      AddWaitingGift(player, call.arguments[0]);
    }
    call.player->Store(kSentGifts, sent);
    return Json::Object({{"SessionId", call.arguments[0]},
                         {"GiftConfigId", call.arguments[1]},
                         {"Code", "Added"},
                         // Then the sender can give the next one. Friends can still collect this one.
                         {"ExpireDate", call.player->NextMidnight().ToIso()},
                         {"Recipients", recipients}});
  });

  // `Collect` tells an unknown gift from a collected one by the amount, so 0 chips are reported as
  // not found.
  const auto collect = [&world](Player& player, std::string_view giftId, std::string_view session) {
    const auto& rules = world.Rules<GiftRules>("Gifts");
    const Decimal credits = Collect(player, rules, giftId, session);
    if (credits == 0) return Json::Object({{"Code", "GiftNotFound"}});
    return Json::Object({{"Code", "Collected"}, {"AwardCurrencyType", "Credits"}, {"AmountCollected", credits}});
  };
  routes.On("POST gifts/*/*",
            [collect](Call& call) { return collect(*call.player, call.arguments[1], call.arguments[0]); });
  // The cheat panel names no session, and gets the oldest gift.
  routes.On("POST gifts/*", [collect](Call& call) {
    const auto waiting = call.player->Load<std::vector<std::string>>(kWaitingGifts);
    return collect(*call.player, call.arguments[0], waiting.empty() ? "" : waiting.front());
  });

  routes.On("POST gifts", [&world](Call& call) {
    const auto& rules = world.Rules<GiftRules>("Gifts");
    Decimal credits;
    for (const auto& [giftId, sessions] : Read<OrderedMap<std::string, std::vector<std::string>>>(call.body["Gifts"])) {
      // Sessions that aren't waiting, or belong to another gift, add 0 and don't stop the rest.
      for (const std::string& session : sessions) credits += Collect(*call.player, rules, giftId, session);
    }
    return Json::Object({{"Awards", Json::Object({{"Credits", credits}})}});
  });

  routes.On("POST gifts/cheats/reset", [](Call& call) {
    // Frees the player to send again; gifts already waiting with friends stay there.
    call.player->Store(kSentGifts, SentGifts());
    return Json::Object();
  });
}

}  // namespace velkor::server
