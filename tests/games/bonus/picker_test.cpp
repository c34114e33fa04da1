/*
 * Plays picker games in the whole client, from the forced spin to the return to the slot. The
 * tests tap options, wait for the advance that each pick sends, and compare the awards on screen
 * with the server's rules and balance. Others restart in the middle, spoil or delay replies, or
 * edit documents to see what the picker tolerates. Expected amounts are computed from the rules by
 * prize id, so they follow a change of the prizes.
 */
#include "base/text/number_format.h"
#include "tests/games/bonus/bonus_game_fixture.h"
#include "tests/support/edited_documents.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::bonus {
namespace {

constexpr const char* kExtraPick = "FoxHollowExtraPick";

struct PickerTest : BonusGameTest {
  // What the outcome draws, beside another pick.
  int first = ChipsOf("FoxHollow", 1), second = ChipsOf("FoxHollow", 8), third = ChipsOf("FoxHollow", 5);
  // Uses the members above, so it must stay below them. The chest's prize multiplies the sum of
  // the three chip prizes.
  int picked = first + second + third, chest = MultiplierOf("FoxHollow", 12);
};

TEST_F(PickerTest, TwoStagesRevealThePicksAndWhatWasMissedAndPayTheTotalShown) {
  ASSERT_TRUE(Win(kExtraPick));
  ASSERT_TRUE(Pick("Lantern7"));
  EXPECT_TRUE(Shows("Lantern7/Award/Text", FormatNumber(first)));
  EXPECT_EQ(TextOf("Picks/Amount"), "2") << "the extra pick is still hidden";
  ASSERT_TRUE(Pick("Lantern0"));
  EXPECT_TRUE(Shows("Lantern0/Award/Text", "+1 pick"));
  // The pick costs one and the prize gives one back, so the number stays at 2.
  EXPECT_EQ(TextOf("Picks/Amount"), "2");
  ASSERT_TRUE(Pick("Lantern4"));
  ASSERT_TRUE(Pick("Lantern5"));
  // These are the ten lanterns without the four that were picked.
  for (const int missed : {1, 2, 3, 6, 8, 9}) {
    EXPECT_TRUE(RunUntil([&] { return FindActive(fmt::format("Lantern{}/Missed", missed)); }, 5)) << missed;
  }
  EXPECT_EQ(TextOf("Board/Win/Amount"), FormatNumber(picked));

  ASSERT_TRUE(Pick("Chest1"));
  EXPECT_TRUE(Shows("Chest1/Award/Text", fmt::format("×{}", chest)));
  EXPECT_TRUE(Shows("BigWin/Amount/Text", FormatNumber(picked * chest)));
  ExpectToEndWith(picked * chest);
  // Lists the touched options of both stages in order, with the chest last.
  EXPECT_EQ(advances.back()["StageState"].ToText(), "[7,0,4,5,1]");
  EXPECT_TRUE(RunUntil([&] { return !FindActive("Board"); }, 2));
}

TEST_F(PickerTest, ARestartAfterEveryPickRestoresThePicksOnTheirOptions) {
  ASSERT_TRUE(Win(kExtraPick));
  const std::pair<std::string, std::string> picks[] = {
      {"Lantern9", FormatNumber(first)}, {"Lantern2", "+1 pick"}, {"Lantern6", FormatNumber(second)}};
  // After each restart all picks made so far are checked, not just the latest, and each award must
  // be on the option that was tapped.
  for (size_t made = 1; made <= std::size(picks); ++made) {
    ASSERT_TRUE(Pick(picks[made - 1].first));
    ASSERT_TRUE(Restart());
    for (const auto& [option, award] : std::span(picks).first(made)) EXPECT_TRUE(Shows(option + "/Award/Text", award));
  }
  ASSERT_TRUE(Pick("Lantern0"));
  ASSERT_TRUE(Restart());
  EXPECT_TRUE(Shows("Board/Win/Amount", FormatNumber(picked)));
  ASSERT_TRUE(Pick("Chest2"));
  // The last pick has reached the server, but the closing advance hasn't been sent yet, so the
  // restarted client has to send it.
  ASSERT_TRUE(Restart());
  ExpectToEndWith(picked * chest);
  EXPECT_TRUE(advances.back()["StageState"].IsNull()) << "a finished game is closed without being shown";
}

TEST_F(PickerTest, SimultaneousTapsSendOneAdvanceAndNothingIsShownBeforeItsReply) {
  ASSERT_TRUE(Win(kExtraPick));
  // Click doesn't wait for the button as Pick does, so the test must wait until it is enabled.
  ASSERT_TRUE(RunUntil(
      [&] { return FindActive("Lantern1") && FindActive("Lantern1")->Require<ui::BaseButton>().IsButtonEnabled(); }));
  server.Misbehave({.path = "Velkor/LanternMoor/bonus", .trouble = server::Trouble::Delay, .seconds = 3});
  // No frame runs between the three clicks, so they compete for the same pick. The first one wins.
  for (const char* option : {"Lantern1", "Lantern1", "Lantern2"}) FindActive(option)->Require<ui::BaseButton>().Click();
  // The reply takes 3 s, so after 2 s nothing may be revealed.
  RunFor(2);
  EXPECT_FALSE(FindActive("Award"));
  EXPECT_TRUE(Shows("Lantern1/Award/Text", FormatNumber(first)));
  EXPECT_EQ(advances.size(), 1);
}

TEST_F(PickerTest, AFailedOrUnusableAdvanceRevealsNothingAndTheGameIsResumed) {
  ASSERT_TRUE(Win(kExtraPick));
  // The message with the Ok button has to stay open, since the test looks for it.
  dismissesMessages = false;
  for (const int status : {409, 200}) {
    // The fixture calls this after the server has answered, so the server has counted the pick
    // although the client gets a refusal, or a success with an empty document.
    onReply = [&](const server::HttpRequest& request, server::HttpReply& reply) {
      if (!request.path.ends_with("bonus/BonusGame")) return;
      reply.status = status;
      reply.body = "{}";
    };
    // The second round needs another option, because the server has already recorded Lantern4.
    const std::string option = status == 200 ? "Lantern3" : "Lantern4";
    ASSERT_TRUE(Pick(option));
    ASSERT_TRUE(RunUntil([&] { return FindActive("Ok"); }));
    RunFor(2);
    EXPECT_FALSE(FindActive(option + "/Award"));
    // Lets the restart get true replies, and drops the function before the status that it refers
    // to goes out of scope.
    onReply = nullptr;
    ASSERT_TRUE(Restart());
    EXPECT_TRUE(RunUntil([&] { return FindActive(option + "/Award"); }, 10)) << "the server has taken the pick";
  }
}

TEST_F(PickerTest, TheReplyThatClosesTheGameMayBeEmpty) {
  ASSERT_TRUE(Resume("FoxHollow", R"({"Stages": [{"Key": "Lanterns", "Prizes": [{"Id": 1, "Chips": [10]}]}]})", {1}));
  onReply = [this](const server::HttpRequest& request, server::HttpReply& reply) {
    // The request is recorded before this runs, so the last advance is the one being answered. The
    // closing one has no choice.
    if (request.path.ends_with("bonus/BonusGame") && advances.back()["ChoiceId"].IsNull()) reply.body = "{}";
  };
  ASSERT_TRUE(Pick("Lantern0"));
  ExpectToEndWith(10 * kBet);
}

TEST_F(PickerTest, AStageThatPlaysItselfSendsOneAdvanceAndALaterStageReusesTheLastOptions) {
  ASSERT_TRUE(Resume("FoxHollow", R"({"Stages": [
      {"Key": "Lanterns", "Rounds": 2, "AutoPlay": true, "Prizes": [{"Id": 1, "Chips": [10]}, {"Id": 2, "Chips": [30]}]},
      {"Key": "Chests", "Prizes": [{"Id": 11, "Multiplier": 2}]},
      {"Key": "Chests", "Rounds": 2, "Prizes": [{"Id": 12, "Multiplier": 3}, {"Id": 13, "Multiplier": 5}]}]})",
                     {1, 2, 11, 12}));
  // One tap starts the stage. The second tap, whose result is ignored, must not add an advance.
  ASSERT_TRUE(Tap("Lantern8"));
  RunFor(1);
  Tap("Lantern8", 0.2);
  // The second prize, 30 × 50, appears on a lantern that nobody has tapped.
  EXPECT_TRUE(Shows("Lantern1/Award/Text", "1,500"));
  // The rounds are shown first, and a single advance then reports the whole stage.
  EXPECT_THAT(advances, testing::IsEmpty());
  ASSERT_TRUE(RunUntil([&] { return advances.size() == 1; }));

  ASSERT_TRUE(Pick("Chest0"));
  ASSERT_TRUE(Pick("Chest2"));
  // The third stage uses the chests of the second again, so the award from Chest0 must be gone and
  // the chest free to be picked.
  EXPECT_FALSE(FindActive("Chest0/Award"));
  ASSERT_TRUE(Restart());
  EXPECT_TRUE(Shows("Chest2/Award/Text", "×3"));
  ASSERT_TRUE(Pick("Chest0"));
  // The four fixed prizes leave 13 for the last round: (10 + 30) × 50 × 2 × 3 × 5.
  ExpectToEndWith(60'000);
}

TEST_F(PickerTest, TheInteractivePickerShowsItsAwardsAndPaysTheOneThatIsChosen) {
  // The amounts in the fixture were read from the first slot's rules, so this test looks up its
  // own.
  game = "MoonWheel";
  ASSERT_TRUE(Win("HaresOffer"));
  ASSERT_TRUE(Shows("Hat/Amount", "? ? ?"));
  const int purse = ChipsOf("HaresOffer", 1);
  EXPECT_EQ(TextOf("Purse/Amount"), FormatNumber(purse));
  ASSERT_TRUE(Pick("Purse/Offer"));
  ExpectToEndWith(purse);

  const Decimal gems = Get<player::PlayerProgressManager>().PremiumBalance();
  Force({"HaresOffer"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(slots::SpinState::Pause));
  // This second game starts from the open slot without Win, so the balance has to be noted here.
  chipsBefore = ServerChips();
  ASSERT_TRUE(Pick("Gems/Offer"));
  const Json won = FindPrize("HaresOffer", 3)["Premium"];
  EXPECT_TRUE(Shows("Banner/Amount", won.ToText()));
  // The gems raise the premium balance and leave the chips as they were.
  ExpectToEndWith(0);
  EXPECT_EQ(Get<player::PlayerProgressManager>().PremiumBalance(), gems + won.AsDecimal());
}

TEST_F(PickerTest, AnOptionWhoseArtHasNoButtonCanBePicked) {
  EditedDocuments documents(*this);
  // Replaces the lantern's art by a badge that brings no button of its own.
  documents.EditText("FoxHollow", "dunmarrow/foxhollow\",\"Asset\":\"FoxHollow/Lantern",
                     "dunmarrow/quests\",\"Asset\":\"Quests/Badges/Gate");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(kExtraPick));
  EXPECT_TRUE(Pick("Lantern7"));
  StopProgram();
}

TEST_F(PickerTest, APrizeWithoutALookOfItsOwnCountsAtOnce) {
  EditedDocuments documents(*this);
  // Renames the key of the chips' look, so chip prizes find none. The amount must still reach the
  // total.
  documents.EditText("FoxHollow", R"({"ChoiceKey":"Chips","TextKey")", R"({"ChoiceKey":"Gone","TextKey")");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Win(kExtraPick));
  ASSERT_TRUE(Pick("Lantern7"));
  EXPECT_TRUE(Shows("Board/Win/Amount", FormatNumber(first)));
  StopProgram();
}

TEST_F(PickerTest, OnAScreenOfItsOwnItReturnsToTheSlot) {
  EditedDocuments documents(*this);
  // Gives the bonus game an event action of its own, which opens it as a separate game instead of
  // inside the slot.
  documents.edited["GameManifest"] = Json::Parse(R"({"GameConfigs": [{"Id": "LanternMoor", "ServerId": "LanternMoor",
      "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "LanternMoor"},
      "BonusGames": [{"Id": "FoxHollow",
                      "EventAction": {"System": "Game", "SystemType": "BasicPicker", "ActionId": "FoxHollow",
                                      "BindingModules": ["VelkorBasicPicker"]}}]}]})");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());
  TakeErrors();  // the lobby misses the other games
  Force({"FoxHollowHalfWay"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(Shows("Lantern1/Award/Text", FormatNumber(second)));
  // The outcome starts with two picks already made and paid, so they are taken off to get the
  // balance before the game.
  chipsBefore = ServerChips() - first - second;
  // The slot has been left altogether, and there is no way back before the bonus game ends.
  EXPECT_FALSE(SlotContext());
  EXPECT_FALSE(FindActive("BackButton"));
  ASSERT_TRUE(Pick("Lantern5"));
  ASSERT_TRUE(Pick("Chest0"));
  const int total = picked * MultiplierOf("FoxHollow", 11);
  ExpectToEndWith(total);
  // The slot is built anew on return and must still show what the bonus game won.
  EXPECT_EQ(TextOf("Popsicle/Win/Amount"), FormatNumber(total));
  StopProgram();
}

}  // namespace

}  // namespace velkor::bonus
