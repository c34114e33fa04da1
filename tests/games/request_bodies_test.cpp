/*
 * Builds the bodies of spin, tumble, dice, draw and bonus requests and compares each with its
 * exact JSON text. A change to a key, its place or the way a number is written shows up here.
 */
#include "games/bonus/engine/bonus_game_api_controller.h"
#include "games/casual/dice/basic_dice_api_controller.h"
#include "games/slots/model/server/slots_requests.h"
#include "meta/draws/basic_gacha_api_controller.h"

#include <gtest/gtest.h>

namespace velkor::games {
namespace {

using namespace literals;

TEST(RequestBodiesTest, KeysComeInTheServersOrderAndAbsentOnesAreLeftOutExceptInAdvances) {
  // 50.0 keeps its decimal place in the text, and 20 has none.
  const slots::BetTriple bet{50.0_dec, 20, 2.5_dec};
  const std::pair<Json, const char*> kCases[] = {
      {slots::SpinRequest{bet}.ToJson(), R"({"CLP":[50.0,20,2.5]})"},
      {slots::SpinRequest{bet, "a", "b", "c"}.ToJson(),
       R"({"CLP":[50.0,20,2.5],"CHEAT":"a","JACKPOT_CHEAT":"b","CID":"c"})"},
      {slots::TumbleRequest{bet, "a", "c"}.ToJson(), R"({"CLP":[50.0,20,2.5],"CHEAT":"a","CID":"c"})"},
      {RollRequest{500, network::DeltaCurrencyType::Credits, 2}.ToJson(),
       R"({"Amount":500,"CurrencyType":"Credits","DiceCostTier":2})"},
      {meta::DrawRequest{"one"}.ToJson(), R"({"CostTierId":"one"})"},
      {meta::DrawRequest{"one", meta::GachaCheat{{{"Collectible", "owl"}}}}.ToJson(),
       R"({"CostTierId":"one","CheatedAwards":[{"Type":"Collectible","CollectibleId":"owl"}]})"},
      {bonus::BonusGameAdvanceRequest{}.ToJson(), R"({"ChoiceId":null,"ChoiceIds":null,"StageState":[]})"},
      {bonus::BonusGameAdvanceRequest{.choiceId = 3, .stageState = std::nullopt}.ToJson(),
       R"({"ChoiceId":3,"ChoiceIds":null,"StageState":null})"},
      {bonus::BonusGameAdvanceRequest{.choiceId = 3, .stageState = std::vector{1, 0}}.ToJson(),
       R"({"ChoiceId":3,"ChoiceIds":null,"StageState":[1,0]})"},
  };
  // Compares texts rather than `Json` values, so that the order of the keys counts.
  for (const auto& [body, text] : kCases) EXPECT_EQ(body.ToText(), text);
}

}  // namespace
}  // namespace velkor::games
