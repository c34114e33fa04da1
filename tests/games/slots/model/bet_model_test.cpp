/*
 * Opens a slot against prepared server state and documents, then checks which bets can be reached,
 * chosen and paid for. The state and the tier documents have to be in place before Open, while
 * level, balance and payer status may change afterwards and count from the next question to the
 * model. Bets are addressed by their index among the valid tiers; BasicSlotsBetTierState holds the
 * tier and multiplier that the choice leads to.
 */
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/bets/initial_bet_calculator.h"
#include "games/slots/model/bets/slots_chip_spender.h"
#include "games/slots/model/free_spins_model.h"
#include "tests/games/slots/model/slot_context_fixture.h"

namespace velkor::slots::test {
namespace {

using games::ValidBettingTier;
using testing::ElementsAre;
using testing::Field;

struct BetModelTest : SlotContextTest {
  games::IBetModel& Bets() { return Slot<games::IBetModel>(); }
  /// The total bets that pressing one button leads through.
  std::vector<Decimal> Press(int (games::IBetModel::*button)() const) {
    std::vector<Decimal> totals;
    // A button only names its target index, so the loop makes the move itself. It ends when the
    // target is the current index, which is how a button shows that it has reached its limit; the
    // cap of 10 stops two bets that lead to each other from looping forever.
    while ((Bets().*button)() != Bets().CurrentBetIndex() && totals.size() < 10) {
      Bets().SetBetlineIndex((Bets().*button)());
      totals.push_back(Bets().TotalBet());
    }
    return totals;
  }
};

// Compares the tier number alone. It is not the index: with tiers 0, 1, 3 and 4, index 2 is tier
// 3.
auto Tier(int number) { return Field(&ValidBettingTier::bettingTier, number); }

TEST_F(BetModelTest, TheButtonsStepThroughTheValidTiersThatTheLevelAllows) {
  ASSERT_TRUE(Open());
  EXPECT_THAT(Bets().GetValidBetTiers(), ElementsAre(Tier(0), Tier(1), Tier(3), Tier(4)));

  Player().UpdateUserLevel(4);
  EXPECT_EQ(Bets().GetMaxBetIndexByLevel(false), 1);
  EXPECT_EQ(Bets().GetMaxBetIndexByLevel(true), 2);
  EXPECT_EQ(Bets().GetBetTierIndexForCurrentLevel(), 2);
  EXPECT_EQ(Bets().GetNextBetIncreaseLevel(), 5);
  EXPECT_FALSE(Bets().IsMaxBet());
  // Index 3 lies above what level 4 opens, so the model lowers it to 1 instead of refusing it. The
  // presses below start from that bet of 60.
  Bets().SetBetlineIndex(3);
  EXPECT_EQ(Bets().CurrentBetIndex(), 1);
  EXPECT_TRUE(Bets().IsMaxBet());

  Player().UpdateUserLevel(20);
  EXPECT_EQ(Bets().GetNextBetIncreaseLevel(), 0);
  EXPECT_EQ(Bets().GetMinBetIndexByLevel(false), 1) << "the lowest tier is retired";
  EXPECT_THAT(Press(&games::IBetModel::GetAddBetIndexByLevel), ElementsAre(150, 300));
  EXPECT_THAT(Press(&games::IBetModel::GetMinusBetIndexByLevel), ElementsAre(150, 60));
}

TEST_F(BetModelTest, APayingPlayerMayHaveAllTiers) {
  Give("ClientMeta", R"({"UnlockBetTiersForMonetizers": true})");
  ASSERT_TRUE(Open());
  // The document has no effect by itself: without the payer flag the level still ends the steps at
  // 60.
  EXPECT_THAT(Press(&games::IBetModel::GetAddBetIndexByLevel), ElementsAre(60));
  Player().SetMonetizer(true);
  EXPECT_THAT(Press(&games::IBetModel::GetAddBetIndexByLevel), ElementsAre(150, 300));
  EXPECT_THAT(Press(&games::IBetModel::GetMinusBetIndexByLevel), ElementsAre(150, 60, 30));
}

TEST_F(BetModelTest, ABetIsChosenByWagerOrByChipsAndEveryChoiceIsSignalled) {
  ASSERT_TRUE(Open());
  Player().UpdateUserLevel(10);
  std::vector<std::pair<int, int>> changes;
  // Declared after the vector that the listener captures by reference, so it is destroyed before
  // it.
  const Subscription listening =
      Get<SharedSlotSignals>().betChangedSignal.AddListener([&](int from, int to) { changes.emplace_back(from, to); });
  // A wager of 0 fits no bet, so nothing is chosen and no change is signalled; the first recorded
  // pair comes from the next call.
  EXPECT_FALSE(Bets().SetClosestBetTier(0));
  // The multipliers here are 1, 2, 5 and 10. A wager of 9 takes 5, the highest that doesn't exceed
  // it, although 10 is nearer and open at this level.
  EXPECT_TRUE(Bets().SetClosestBetTier(9));
  EXPECT_EQ(Get<games::BasicSlotsBetTierState>().currentBetMultiplier, 5);
  EXPECT_TRUE(Bets().CanReduceBet());
  Player().SetCreditsBalance(60);
  Bets().SetBetToChipMax();
  Bets().SetBetToChipAmount(1);
  Bets().SetBetlineIndex(-1);
  EXPECT_FALSE(Bets().CanReduceBet());
  // 60 chips afford index 1 at most, a single chip affords no bet and falls back to index 0, and
  // -1 is raised to 0. That last call changes nothing but is signalled all the same, as {0, 0}.
  EXPECT_EQ(changes, (std::vector<std::pair<int, int>>{{0, 2}, {2, 1}, {1, 0}, {0, 0}}));
}

TEST_F(BetModelTest, AHigherBetIsForWhoeverCouldGoOnPlayingAtIt) {
  ASSERT_TRUE(Open());
  Player().UpdateUserLevel(10);
  // The limit is inclusive: 14,999 chips are refused and 15,000 are enough.
  Player().SetCreditsBalance(50 * 300 - 1);
  EXPECT_FALSE(Bets().CanRaiseBet());
  Player().SetCreditsBalance(50 * 300);
  EXPECT_TRUE(Bets().CanRaiseBet());
  Bets().SetBetlineIndex(Bets().GetMaxBetIndexByLevel(false));
  EXPECT_EQ(Bets().TotalBet(), 300);
  EXPECT_FALSE(Bets().CanRaiseBet());
}

TEST_F(BetModelTest, APaidSpinTakesItsCostAndAFreeOneNothing) {
  api.state.Set("FreeSpinState", Json::Parse(R"({"NumRemainingFreeSpins": 1})"));
  ASSERT_TRUE(Open());
  ISlotsChipSpender& spender = Slot<ISlotsChipSpender>();
  Player().SetCreditsBalance(50);
  EXPECT_TRUE(spender.TryToSpendChips());
  // The first spin cost 30 of the 50 chips. The remaining 20 don't cover another, and the refused
  // attempt takes nothing.
  EXPECT_FALSE(spender.TryToSpendChips());
  // The free spin from the server state doesn't count until this call makes it current, which is
  // why the first spin was paid for.
  Slot<FreeSpinsModel>().UpdateState();
  EXPECT_TRUE(spender.TryToSpendChips());
  EXPECT_EQ(Player().CreditsBalance(), 20);
}

TEST_F(BetModelTest, OtherKindsOfStateGiveTheirOwnTiers) {
  api.state = Json::Parse(R"({"ResultCode": 1, "ValidPaylineWagers": [3, 5]})");
  ASSERT_TRUE(Open(MakeConfig({1}, R"("Payline": {"Lines": [[0], [0], [0], [0]]})")));
  EXPECT_EQ(Bets().TotalBet(), 12) << "the line bet times the lines";

  rule = WinRule::Ways;
  api.state = Json::Parse(R"({"ResultCode": 1, "CostToPlay": 50, "ValidBetMultipliers": [1, 5]})");
  ASSERT_TRUE(Open());
  EXPECT_THAT(Bets().GetValidBetTiers(), ElementsAre(Tier(2)));
  // Index 0 is tier 2 here because the multiplier 1 has no valid tier; the bet is 50 times 5.
  Bets().SetBetlineIndex(0);
  EXPECT_EQ(Get<games::BasicSlotsBetTierState>().currentBetTier, 2) << "jackpots have a value for each tier";
  EXPECT_EQ(Bets().TotalBet(), 250);

  configs.documents.erase("BettingTiers");
  configs.documents.erase("FeaturesUnlock");
  ASSERT_TRUE(Open());
  EXPECT_EQ(Bets().TotalBet(), 50) << "playable without documents";
}

TEST_F(BetModelTest, TheFirstBetSuitsTheBalanceAndLaterOnesAreRemembered) {
  Give("InitialBet", R"({"InitialBetSettings": [{"BalanceGreaterThan": 100000, "BetAsRatioOfBalance": 0.002},
                                                {"BalanceGreaterThan": 0, "BetAsRatioOfBalance": 0.001}]})");
  ASSERT_TRUE(Open());
  const auto firstBet = [&] { return Wait(Slot<InitialBetCalculator>().CoGetInitialBetIndex()); };
  // The bets are 30, 60, 150 and 300.
  const std::tuple<int, int, int> kCases[] = {{10, 0, 0},       {10, 60'000, 0}, {10, 100'000, 1}, {10, 100'001, 2},
                                              {10, 900'000, 3}, {1, 900'000, 1}, {20, 0, 1}};
  // The balance times the ratio gives a target, and the chosen bet lies below it: 60,000 chips
  // give 60 and so the bet of 30, while 100,001 give just over 200 and so 150. BalanceGreaterThan
  // is strict, so exactly 100,000 still uses 0.001. The level then limits the result from both
  // sides.
  for (const auto& [level, chips, index] : kCases) {
    Player().UpdateUserLevel(level);
    Player().SetCreditsBalance(chips);
    EXPECT_EQ(firstBet(), index) << chips << " chips at level " << level;
  }
  Player().SetCreditsBalance(900'000);
  // Takes effect without opening the slot again, so the document is looked up when the first bet
  // is asked for.
  configs.documents.erase("InitialBet");
  EXPECT_EQ(firstBet(), 1) << "the lowest available tier";
  // A remembered tier comes before the document and the balance, and is returned unchanged.
  Get<games::BasicSlotsBetTierState>().lastBetTier = 7;
  EXPECT_EQ(firstBet(), 7);
}

}  // namespace
}  // namespace velkor::slots::test
