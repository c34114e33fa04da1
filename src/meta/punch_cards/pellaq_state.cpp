/*
 * Maps the punch cards' JSON fields to their types and turns the server's preview into the row
 * that the dialog shows. The row is the sorted past, trimmed or lengthened, then today, then the
 * future days. Its indices are taken from the length of the finished past, so all changes to the
 * past come first.
 */
#include "meta/punch_cards/pellaq_state.h"

#include "base/containers/stable_sort.h"
#include "base/log/log.h"
#include "base/random.h"
#include "base/reflect/field_rules.h"

namespace velkor::meta {

void Describe(Fields& f, PellaqAward& a) {
  f("AwardType", a.awardType)("Value", a.value)("ConsumableId", a.consumableId);
}

void Describe(Fields& f, AwardDayInfo& d) {
  f("Date", d.date)("Claimed", d.claimed)("Awards", d.awards)("AwardBundleId", d.awardBundleId);
}

void Describe(Fields& f, PellaqStateModel& s) {
  f("ClaimedAwards", s.claimedAwards)("TodayAwards", s.todayAwards)("FutureAwards", s.futureAwards);
  f("ConsecutiveDayAwards", s.consecutiveDayAwards)("NeedPrepare", s.needPrepare);
}

void Describe(Fields& f, ClaimAwardsInfo& c) {
  f("TodayAwards", c.todayAwards)("ConsecutiveDayAwards", c.consecutiveDayAwards)("TodayAwardsDate", c.todayAwardsDate);
}

void Describe(Fields& f, PellaqClaimResopnse& r) { f("Awards", r.awards)("Common", r.common); }

void Describe(Fields& f, PellaqCardInfo& c) { f("AwardId", c.awardId)("Prefab", c.prefab)("CardWidth", c.cardWidth); }

void Describe(Fields& f, PellaqDebugData& d) {
  f("TodayIndex", d.todayIndex)("LastDayIndex", d.lastDayIndex)("ChipWin", d.chipWin)("PremiumWin", d.premiumWin);
  f("PremiumSilverWin", d.premiumSilverWin)("PremiumGoldWin", d.premiumGoldWin)("BoosterWin", d.boosterWin);
  f("ExtraWinAmount", d.extraWinAmount)("ExtraWinType", d.extraWinType)("IsReopened", d.isReopened);
}

void Describe(Fields& f, PellaqClientConfig& c) {
  f("FutureAwardsDays", c.futureAwardsDays)("MaxMissedDays", c.maxMissedDays)("FakeCardCount", c.fakeCardCount);
  f("CardsMetaData", c.cardsMetaData, DefinesForAll<"punch card", "AwardId">)("AwardAssets", c.awardAssets)("Debug",
                                                                                                            c.debug);
}

Decimal TotalOf(const std::vector<PellaqAward>& awards, PellaqAwardType type) {
  Decimal total;
  for (const PellaqAward& award : awards) {
    if (award.awardType == type) total += award.value;
  }
  return total;
}

PellaqStateModelClient PellaqStateModelClient::FromServerData(PellaqStateModel state, int maxMissedDays,
                                                              int fakeCardCount, Random& random) {
  // Positions in the row: the last claimed day goes to 2 at most, missed days start at 3, and
  // copies are drawn from 3 to 9.
  constexpr int kLastDay = 2, kFirstMissedDay = 3, kLastFiller = 9;
  std::vector<AwardDayInfo>& past = state.claimedAwards;
  // The search for the last claimed day runs from the end and relies on this order.
  StableSortBy(past, &AwardDayInfo::date);
  StableSortBy(state.futureAwards, &AwardDayInfo::date);

  // Points just past the last claimed day, or to the beginning if none was claimed, in which case
  // nothing is trimmed.
  const auto afterLastClaimed = std::find_if(past.rbegin(), past.rend(), std::mem_fn(&AwardDayInfo::claimed)).base();
  // With the last claimed day at 6 this is 7 - 3 = 4 cards erased, which moves that day to 2.
  if (afterLastClaimed - past.begin() > kFirstMissedDay) past.erase(past.begin(), afterLastClaimed - kFirstMissedDay);

  // Eight past days make 5 missed. With maxMissedDays 4 and fakeCardCount 3, the loop runs for 5
  // and 6 and adds two copies, for 7 in all. Being above 0 guarantees that there is a card at 3 to
  // copy.
  if (const int missed = static_cast<int>(past.size()) - kFirstMissedDay; missed > 0 && missed >= maxMissedDays) {
    for (int i = missed; i < maxMissedDays + fakeCardCount; ++i) {
      // A copy, not a reference, because the insertion moves the elements.
      const AwardDayInfo filler =
          past[random.Between(kFirstMissedDay, std::min(kLastFiller, static_cast<int>(past.size()) - 1))];
      // Copies go in front of the real missed days, which therefore stay next to today.
      past.insert(past.begin() + kFirstMissedDay, filler);
    }
  }

  PellaqStateModelClient row;
  row.todayIndex = static_cast<int>(past.size());
  // One past day gives 0, and none gives -1.
  row.lastDayIndex = std::min(kLastDay, row.todayIndex - 1);
  row.currentCards = std::move(past);
  row.currentCards.push_back(std::move(state.todayAwards));
  std::ranges::move(state.futureAwards, std::back_inserter(row.currentCards));
  // Only the first award for consecutive days reaches the row.
  if (state.consecutiveDayAwards && !state.consecutiveDayAwards->awards.empty())
    row.extraAward = state.consecutiveDayAwards->awards.front();
  return row;
}

config::AssetData PellaqClientConfig::GetAwardPrefab(PellaqAwardType type) const {
  // Without any asset table, or for None, the result is empty and nothing is logged.
  if (!awardAssets || type == PellaqAwardType::None) return {};
  // The table's keys have to be spelled like the enumerators.
  if (const config::AssetData* asset = awardAssets->Find(EnumName(type))) return *asset;
  Logger::Get("LUNET").Error("Missing award asset : {}", EnumName(type));
  return {};
}

}  // namespace velkor::meta
