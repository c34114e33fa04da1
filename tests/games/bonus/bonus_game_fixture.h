#pragma once

#include "engine/scene/game_object.h"
#include "framework/context.h"
#include "framework/context_view.h"
#include "player/player_progress_manager.h"
#include "server/bonus/bonus_game.h"
#include "tests/support/slot_fixture.h"

#include <chrono>
#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::bonus {

/// Plays bonus games in the whole client, and records their advances.
struct BonusGameTest : SlotTest {
  static constexpr int kBet = 50;  // the multiplier with which a new player begins

  BonusGameTest() {
    frameTime = std::chrono::milliseconds(100);
    interceptor = [this](const server::HttpRequest& request) {
      if (request.path.ends_with("bonus/BonusGame")) advances.push_back(Json::Parse(request.body));
      server::HttpReply reply = server.Answer(request);
      if (onReply) onReply(request, reply);
      return reply;
    };
  }

  /// Spins into the bonus game of that forced outcome, and notes the balance before its first advance.
  testing::AssertionResult Win(std::string_view outcome) {
    if (testing::AssertionResult opened = OpenSlot(); !opened) return opened;
    Force({outcome});
    if (testing::AssertionResult tapped = Tap("SpinButton"); !tapped) return tapped;
    const testing::AssertionResult paused = WaitFor(slots::SpinState::Pause);
    chipsBefore = ServerChips();
    return paused;
  }

  /// Gives the player an open game that the edition's rules don't have, and restarts into it.
  testing::AssertionResult Resume(const std::string& id, const char* rules, std::vector<int> prizes) {
    if (testing::AssertionResult won = Win(id); !won) return won;
    Random random(1);
    server::BonusGame open = server::BonusGame::Draw(Read<server::BonusRules>(Json::Parse(rules)), random, prizes);
    open.id = id;
    open.betMultiplier = kBet;
    Json& saved = server.GetWorld()
                      .accounts.Find(Get<player::PlayerProgressManager>().AccountId())
                      ->areas["SlotMachines/" + game];
    saved.Set("Machine", Json(saved["Machine"]).Set("BonusGames", Write(open)));
    return Restart();
  }

  testing::AssertionResult Restart() {
    StopProgram();
    return EnterSlot();
  }

  /// Taps an option as soon as it takes taps, and waits for the advance.
  testing::AssertionResult Pick(std::string_view option) {
    const size_t sent = advances.size();
    for (int attempt = 0; attempt < 60 && advances.size() == sent; ++attempt) {
      if (!Tap(option, 0.2)) continue;
      RunFor(0.3);
    }
    return testing::AssertionResult(advances.size() > sent)
           << option << " sends no advance. " << testing::PrintToString(TakeErrors());
  }

  void RefuseAdvances() {
    onReply = [](const server::HttpRequest& request, server::HttpReply& reply) {
      if (request.path.ends_with("bonus/BonusGame")) reply = {409, {}, "{}"};
    };
  }

  /// A service of the open bonus game.
  template <class T>
  T& InBonusGame() {
    return FindActive("Board")->GetComponentInParent<ContextView>()->GetContext().Get<T>();
  }

  /// What that prize pays, as the machine's rules have it.
  int ChipsOf(std::string_view bonusGame, int prize) { return FindPrize(bonusGame, prize)["Chips"][0].AsInt() * kBet; }
  int MultiplierOf(std::string_view bonusGame, int prize) { return FindPrize(bonusGame, prize)["Multiplier"].AsInt(); }
  Json FindPrize(std::string_view bonusGame, int prize) {
    const Json rules = server.GetWorld().ReadRules("Slots/" + game);
    for (const Json& stage : rules["Mechanisms"]["BonusGames"][bonusGame]["Stages"].Items()) {
      for (const Json& known : stage["Prizes"].Items()) {
        if (known["Id"] == prize) return known;
      }
    }
    return {};
  }

  bool Shows(std::string_view names, std::string_view text) {
    return RunUntil([&] { return TextOf(names) == text; }, 20);
  }

  /// The slot is back, with this much more than before the bonus game.
  void ExpectToEndWith(int chips) {
    ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
    EXPECT_EQ(ServerChips(), chipsBefore + chips);
    EXPECT_EQ(ClientChips(), ServerChips());
    ASSERT_FALSE(advances.empty());
    EXPECT_TRUE(advances.back()["ChoiceId"].IsNull());
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }

  std::function<void(const server::HttpRequest&, server::HttpReply&)> onReply;
  std::vector<Json> advances;
  Decimal chipsBefore;
};

}  // namespace velkor::bonus
