/*
 * Gives a player one prize a day from a list that repeats, and shows a week of such cards. The
 * preview stores the day and the bet that it has shown, and the claim pays just these, so that
 * midnight or a new level in between changes nothing. Both work on the PunchCards record of the
 * player, which they load, change and store as a whole. The time zone is set before the preview
 * asks for today.
 */
#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "server/prizes.h"
#include "server/world.h"

#include <utility>

namespace velkor::server {

namespace {

constexpr int kDaysShown = 7, kPastDaysShown = 3;

/// rules/PunchCards.json
struct PunchCardRules {
  struct Day {
    std::string look;
    Prize prize;
  };
  std::vector<Day> days;  // over and over, and anew after a long absence
  Prize consecutive;      // on top, after a claim on the day before
};
void Describe(Fields& f, PunchCardRules::Day& d) { f("Look", d.look, Names<"punch card">)("Prize", d.prize, Filled); }
void Describe(Fields& f, PunchCardRules& r) { f("Days", r.days)("Consecutive", r.consecutive); }

/// A card and the usual bet that its chips are worth.
struct ShownCard {
  int day = 0;
  Decimal bet;
};
void Describe(Fields& f, ShownCard& c) { f("Day", c.day)("Bet", c.bet); }

// A claim needs a later day than the last one and is added at the end, so "claimed" is in
// ascending order. IsAvailable and FirstDay rely on that when they look at its back alone.
struct PunchCards {
  // After a claim on day 100, day 100 and those before it are closed, also if a change of time
  // zone makes it day 99 again.
  bool IsAvailable(int day) const { return claimed.empty() || claimed.back() < day; }
  /// Whoever comes back after a long time begins with today.
  int FirstDay(int today) const {
    // With a last claim on day 100, day 103 still goes on with the old round, and day 104 starts a
    // new one. A claim sets firstDay together with "claimed", so it has a value here.
    return !claimed.empty() && claimed.back() >= today - kPastDaysShown ? *firstDay : today;
  }

  std::optional<int> firstDay;
  std::vector<int> claimed;               // the latest ones
  OrderedMap<std::string, Decimal> bets;  // the usual ones when these were claimed
  std::optional<ShownCard> shown;         // it can be claimed as it is until another is shown, also after midnight
};
void Describe(Fields& f, PunchCards& c) {
  f("FirstDay", c.firstDay)("Claimed", c.claimed)("Bets", c.bets)("Shown", c.shown);
}

// Reads the bets of a prize, not its chips, so it needs the prize as it was before AtBet. Amounts
// of zero are left out.
Json AwardsOf(const Decimal& usualBet, const Prize& prize) {
  Json awards = Json::Array();
  for (const auto& [type, value] : {std::pair("Chips", prize.bets * usualBet), {"Premium", prize.premium}}) {
    if (value > 0) awards.Append(Json::Object({{"AwardType", type}, {"Value", value}}));
  }
  return awards;
}

/// A new level between the preview and the claim changes nothing.
Prize AtBet(const Decimal& bet, Prize prize) {
  // Taking the bets out fixes the amount: 10 bets at 200 become 2000 chips, and no bets are left
  // to be valued at another bet.
  prize.chips += std::exchange(prize.bets, Decimal()) * bet;
  return prize;
}

// Days count from 1 January 1970. They are the player's own days, hence no kind.
std::string DateOf(int day) {
  return DateTime::FromUnix(std::chrono::days(day)).WithKind(DateTimeKind::Unspecified).ToIso();
}

const PunchCardRules::Day& RulesOfDay(const PunchCardRules& rules, int firstDay, int day) {
  const auto count = static_cast<int>(rules.days.size());
  if (count == 0) throw Refusal(404, "There are no punch cards.");
  // The remainder of a negative number is negative in C++, so the count is added once more. Of 5
  // cards, day 98 with a first day of 100 gives -2, then 3.
  return rules.days[((day - firstDay) % count + count) % count];
}

/// Gems of both become one amount, or the player would read two.
void JoinGems(Prize& prize, Prize& extra) {
  // 5 and 10 gems become 15 and 0. If the prize has none, the extra keeps its own.
  if (prize.premium > 0) prize.premium += std::exchange(extra.premium, Decimal());
}

void ReadTimeZone(Call& call) {
  if (!call.player->SetTimeZone(call.body["utcoffset"].AsText(""))) throw Refusal(400, "That is no time zone.");
}

Json InfoFor(const Player& player) {
  const bool isAvailable = player.Load<PunchCards>("PunchCards").IsAvailable(player.Today());
  return Json::Object({{"IsAwardAvailableToday", isAvailable}, {"HasUnclaimedAward", false}});
}

}  // namespace

void AddPunchCards(Routes& routes, World& world) {
  world.rulesTypes.Add<PunchCardRules>("PunchCards");
  world.startUpParts.emplace_back([](Player& player, Json& reply) { reply.Set("PunchCard", InfoFor(player)); });
  routes.On("POST punchcard/prepare", [](Call& call) {
    ReadTimeZone(call);
    return InfoFor(*call.player);
  });

  routes.On("POST punchcard/preview", [&world](Call& call) {
    const auto& rules = world.Rules<PunchCardRules>("PunchCards");
    ReadTimeZone(call);
    auto cards = call.player->Load<PunchCards>("PunchCards");
    // Once today's card is claimed, the latest claimed one is shown as today's.
    const int today = cards.IsAvailable(call.player->Today()) ? call.player->Today() : cards.claimed.back();
    // This may be a card that has been claimed already. The claim checks it again and then turns
    // to the current day.
    cards.shown = {today, call.player->UsualBet()};
    call.player->Store("PunchCards", cards);
    Prize extra = Contains(cards.claimed, today - 1) ? rules.consecutive : Prize();
    const auto card = [&](int day) {
      PunchCardRules::Day rule = RulesOfDay(rules, cards.FirstDay(today), day);
      // This empties the gems of "extra", so the card of today must be made once, and before the
      // consecutive awards are listed below.
      if (day == today) JoinGems(rule.prize, extra);
      // A claimed day shows what it paid then, the others what they would pay at the present bet.
      const Decimal* bet = cards.bets.Find(std::to_string(day));
      return Json::Object({{"Date", DateOf(day)},
                           {"Claimed", Contains(cards.claimed, day)},
                           {"Awards", AwardsOf(bet ? *bet : call.player->UsualBet(), rule.prize)},
                           {"AwardBundleId", rule.look}});
    };
    // If the round began long ago, day 100 shows 97 to 103. If it began on day 99, it shows 99 to
    // 105.
    const int first = std::max(today - kPastDaysShown, cards.FirstDay(today));  // nobody has missed the days before
    Json past = Json::Array(), future = Json::Array();
    for (int day = first; day < first + kDaysShown; ++day) {
      if (day != today) (day < today ? past : future).Append(card(day));
    }
    Json reply = Json::Object({{"ClaimedAwards", past}, {"TodayAwards", card(today)}, {"FutureAwards", future}});
    if (const Json awards = AwardsOf(call.player->UsualBet(), extra); awards.Size() > 0)
      reply.Set("ConsecutiveDayAwards", Json::Object({{"Awards", awards}}));
    return reply;
  });

  routes.On("POST punchcard/claim", [&world](Call& call) {
    Player& player = *call.player;
    const auto& rules = world.Rules<PunchCardRules>("PunchCards");
    auto cards = player.Load<PunchCards>("PunchCards");
    // If day 100 was shown and midnight has passed, this claims day 100. Day 101 is still open
    // afterwards.
    const bool isShown = cards.shown && cards.IsAvailable(cards.shown->day);
    const auto [day, bet] = isShown ? *cards.shown : ShownCard{player.Today(), player.UsualBet()};
    if (!cards.IsAvailable(day)) throw Refusal(409, "Today's card has been claimed.");
    // Has to come before "claimed" changes, since FirstDay looks at the last claim.
    cards.firstDay = cards.FirstDay(day);
    Prize prize = RulesOfDay(rules, *cards.firstDay, day).prize;
    Prize extra = Contains(cards.claimed, day - 1) ? rules.consecutive : Prize();
    JoinGems(prize, extra);
    // The bets are keyed by the claimed days, so both shrink together. A claim on day 100 keeps 97
    // and later, which is as far back as a preview looks.
    std::erase_if(cards.claimed, [&, first = day - kPastDaysShown](int claimed) {
      if (claimed >= first) return false;
      cards.bets.Remove(std::to_string(claimed));
      return true;
    });
    cards.claimed.push_back(day);
    cards.bets[std::to_string(day)] = bet;
    player.Store("PunchCards", cards);
    GivePrize(world, player, AtBet(bet, prize), "DailyBonus");
    GivePrize(world, player, AtBet(bet, extra), "DailyBonus");
    // AtBet has worked on copies, so both prizes still have the bets that AwardsOf needs.
    const Json awards = Json::Object({{"TodayAwards", AwardsOf(bet, prize)},
                                      {"ConsecutiveDayAwards", AwardsOf(bet, extra)},
                                      {"TodayAwardsDate", DateOf(day)}});
    return Json::Object({{"Awards", awards}, {"Common", player.Common()}});
  });
}

}  // namespace velkor::server
