/*
 * Plays bonus games through the server's requests and checks which advances it accepts and what
 * they pay. Spin asks for a given outcome at 20 times 50 chips, and where that leaves a game open,
 * Advance sends the next choice with all the options touched so far. An advance that doesn't fit
 * gets status 409, while a spin during an open game is refused by the ResultCode of its reply.
 */
#include "tests/server/server_fixture.h"
#include "tests/support/test_content.h"

namespace velkor::server {
namespace {

struct BonusGamesTest : ServerTest {
  Json Spin(std::string_view outcome) {
    return Ask(Request::Post("Velkor/LanternMoor/cheat",
                             Json::Object({{"CLP", Json::Parse("[1000, 20, 50]")}, {"CHEAT", outcome}}), player));
  }
  Json Advance(std::string_view body, int status = 200, std::string_view requestId = "") {
    Request request = Request::Post("Velkor/LanternMoor/bonus/BonusGame", Json::Parse(body), player);
    if (!requestId.empty()) request.headers.Set("X-Request-ID", requestId);
    return Ask(request, status);
  }
  Json SlotState() { return Ask(Request::Get("Velkor/LanternMoor/state", player)); }
  Decimal Credits() { return Ask(Request::Get("balances", player))["Credits"].AsDecimal(); }

  network::HttpHeaders player = Join();
};

TEST_F(BonusGamesTest, OnlyTheNextAdvanceIsAcceptedAndPaidOnce) {
  Advance(R"({"ChoiceId": 1, "StageState": [0]})", 409);
  Spin("FoxHollowHalfWay");  // options 0 and 1 are picked; the prizes 5 and 11 follow
  const Decimal before = Credits();
  // Each differs from the right advance, prize 5 with [0, 1] and one untouched option: the later
  // prize, no new option, two new ones, another order, an option touched twice, no options at all,
  // and the call that closes a game.
  for (const char* wrong :
       {R"({"ChoiceId": 11, "StageState": [0, 1, 2]})", R"({"ChoiceId": 5, "StageState": [0, 1]})",
        R"({"ChoiceId": 5, "StageState": [0, 1, 2, 3]})", R"({"ChoiceId": 5, "StageState": [1, 0, 2]})",
        R"({"ChoiceId": 5, "StageState": [0, 1, 1]})", R"({"ChoiceId": 5})", R"({"ChoiceId": null})"}) {
    SCOPED_TRACE(wrong);
    Advance(wrong, 409);
  }
  EXPECT_EQ(Credits(), before);

  const Json rules = server->GetWorld().ReadRules("Slots/LanternMoor")["Mechanisms"]["BonusGames"]["FoxHollow"];
  const auto prize = [&](size_t id) { return rules["Stages"][0]["Prizes"][id - 1]["Chips"][0].AsInt() * 50; };
  // The balance read above already holds the first two picks, and total counts them again, so the
  // last check takes them off. If the picks are worth 300, prize 5 is 300 and the multiplier 2,
  // total is 1200 and the balance ends 900 above before.
  const int picked = prize(1) + prize(8),
            total = (picked + prize(5)) * rules["Stages"][1]["Prizes"][0]["Multiplier"].AsInt();
  // The second attempt repeats the request ID, so it succeeds as well but pays nothing more.
  for (int attempt = 0; attempt < 2; ++attempt) Advance(R"({"ChoiceId": 5, "StageState": [0, 1, 7]})", 200, "one");
  EXPECT_EQ(Credits(), before + prize(5));
  const Json last = Advance(R"({"ChoiceId": 11, "StageState": [0, 1, 7, 0]})");
  EXPECT_EQ(last["BonusGame"]["BonusAwardsTotal"][0]["Value"].AsDecimal(), total);
  EXPECT_EQ(Credits(), before - picked + total);
}

TEST_F(BonusGamesTest, TheSlotNamesTheGameAndRefusesSpinsUntilItIsClosed) {
  Spin("FoxHollowFinished");
  const Decimal before = Credits();
  EXPECT_EQ(SlotState()["BonusId"].AsText(), "FoxHollow");
  EXPECT_EQ(Spin("NoWin")["ResultCode"].AsInt(), 2);
  Advance(R"({"ChoiceId": null})");
  EXPECT_EQ(Credits(), before);
  EXPECT_TRUE(SlotState()["BonusId"].IsMissing());
  EXPECT_EQ(Spin("NoWin")["ResultCode"].AsInt(), 1);
}

TEST_F(BonusGamesTest, AGameThatTwoMachinesHaveIsOpenInTheOneThatWonIt) {
  const TestContent content;
  server.emplace(GameServer::Options{.content = content.Folder(), .seed = 1}, clock);
  player = Join();
  const auto call = [&](std::string_view machine, std::string_view path, const Json& body, int status) {
    return Ask(Request::Post(fmt::format("Velkor/{}/{}", machine, path), body, player), status);
  };
  const Json spin = Json::Object({{"CLP", Json::Parse("[1000, 20, 50]")}, {"CHEAT", "NightMail"}});
  EXPECT_EQ(call("BorrowedGames", "cheat", spin, 200)["BonusId"].AsText(), "NightMail");
  const Json game = Ask(Request::Get("Velkor/BorrowedGames/bonus/BonusGame/state", player));
  const Json round = game["BonusData"]["Stages"][0]["Rounds"][0];
  const Json advance =
      Json::Object({{"ChoiceId", round["Choices"][round["SelectedChoiceIndices"][0].AsInt()]["ChoiceId"]},
                    {"StageState", Write(std::vector{0})}});
  // This comes first, while the same body is still the right advance for the other machine, so
  // only the machine can be why it's refused.
  call("OwlHours", "bonus/BonusGame", advance, 409);
  call("BorrowedGames", "bonus/BonusGame", advance, 200);
}

}  // namespace

}  // namespace velkor::server
