/*
 * Lets tests play as one player by handing requests straight to the server and looking into its
 * world for balances and bets. StartAnew must come before all else, which the constructor sees to:
 * it makes the server and the account, and Wait then opens the session whose headers Call sends.
 * Spin and FinishBonus build on Call, which also adds up the changes of chips in gains; these
 * outlast StartAnew until a test clears them.
 */
#pragma once

#include "server/players/player.h"
#include "tests/server/server_fixture.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::server {

/// A player whose calls need no connection.
struct EconomyTest : ServerTest {
  EconomyTest() { StartAnew(1); }

  void StartAnew(uint32_t seed) {
    server.emplace(GameServer::Options{.seed = seed}, clock);
    account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    accountId = account["QvaId"].AsText();
    Wait(TimeSpan(0));
  }
  void Wait(TimeSpan time) {
    clock.Advance(time);
    // The new session replaces all headers, so the edition has to be set again each time.
    headers = StartSession(account);
    headers.Set("X-Edition", "partner");
  }
  Json Call(std::string method, std::string path, const Json& body = {}) {
    const HttpReply reply = server->Answer({.method = std::move(method),
                                            .path = std::move(path),
                                            .query = {},
                                            .headers = headers,
                                            .body = body ? body.ToText() : ""});
    EXPECT_EQ(reply.status, 200) << reply.body;
    Json json = Json::Parse(reply.body);
    for (const Json& delta : json["Common"]["Balances"]["Deltas"].Items()) {
      // Amounts are measured by the usual bet after the call: 5000 chips at a usual bet of 1000
      // add 5.
      if (delta["CurrencyType"].AsText() == "Credits")
        gains[std::string(delta["Reason"].AsText())] += InBets(delta["Amount"]).ToDouble();
    }
    return json;
  }
  Player Me() { return {server->GetWorld(), *server->GetWorld().accounts.Find(accountId)}; }
  Decimal Chips() { return Me().Balance(Currency::Credits); }
  Decimal InBets(const Json& chips) { return chips.AsDecimal() / Me().UsualBet(); }

  Json DailyGift(std::string_view call) {
    return Call("POST", fmt::format("punchcard/{}", call), Json::Object({{"utcoffset", "00:00:00"}}));
  }
  /// The multiplier of the highest bet that the player has unlocked and doesn't find too high.
  std::optional<Decimal> ChooseBet(const Decimal& most) {
    std::optional<Decimal> chosen;
    for (const Decimal& multiplier : server->GetWorld().levels.BetMultipliersAt(Me().Level())) {
      // The last bet that fits wins, which relies on ascending multipliers. Of 1, 5 and 9 with 120
      // chips at most, 5 is chosen, since 9 would cost 180. Nothing is returned if even the first
      // costs too much.
      if (multiplier * 20 <= most) chosen = multiplier;
    }
    return chosen;
  }
  /// A paid spin with all that it leads to.
  void Spin(std::string_view game, const Decimal& multiplier) {
    const Json body = Json::Object({{"CLP", Json::Array({multiplier * 20, 20, multiplier})}});
    const std::string path = fmt::format("Velkor/{}/", game);
    Json reply;
    // The first reply is still empty, so this starts with a spin. Tumbles go on while the reels
    // have a state for them, then free spins follow, and a bonus game is finished before either.
    do {
      reply = Call("POST", path + (reply["TumblingReelState"] ? "tumble" : "spin"), body);
      if (reply["BonusGame"]) FinishBonus(game);
    } while (reply["TumblingReelState"] || reply["FreeSpinStates"][0]["NumRemainingFreeSpins"].AsInt(0) > 0);
  }
  void FinishBonus(std::string_view game) {
    const std::string path = fmt::format("Velkor/{}/bonus/BonusGame", game);
    Json bonus = Call("GET", path + "/state");
    while (true) {
      const Json& data = bonus["BonusData"];
      const Json& state = data["BonusGameState"];
      const Json& stage = data["Stages"][state["StagesPlayed"].AsInt()];
      // No stage is left at this index once all have been played.
      if (!stage) break;
      const int index = state["RoundsPlayed"].AsInt();
      const Json touched = Json(state["StageState"]).Append(index);
      const Json& round = stage["Rounds"][index];
      const Json choice = round["Choices"][round["SelectedChoiceIndices"][0].AsInt(0)]["ChoiceId"];
      bonus = Call("POST", path, Json::Object({{"ChoiceId", choice}, {"StageState", touched}}))["BonusGame"];
    }
    // Closes the game without a choice; until then the slot refuses further spins.
    Call("POST", path, Json::Object());
  }

  Json account;
  network::HttpHeaders headers;
  std::map<std::string, double> gains;  // by reason, in usual bets
};

}  // namespace velkor::server
