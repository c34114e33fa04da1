/*
 * Opens a game that is played for gems and puts the test between client and server. The
 * interceptor records each play request, may refuse it, and hands the reply to onPlayed before the
 * client gets it. Open() sets account, which ServerGems() dereferences, so a test has to call it
 * first.
 */
#pragma once

#include "player/player_progress_manager.h"
#include "tests/support/slot_fixture.h"
#include "ui/view_locker_manager.h"

#include <gmock/gmock.h>

#include <chrono>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::casual {

/// A player with gems enough, in the dice game or the capsule draw.
struct PremiumGameTest : SlotTest {
  static constexpr int kGems = 100;

  PremiumGameTest() {
    frameTime = std::chrono::milliseconds(100);
    interceptor = [this](const server::HttpRequest& request) {
      if (!request.path.ends_with("/roll") && !request.path.ends_with("/draw") && !request.path.ends_with("/cheat")) {
        return server.Answer(request);
      }
      plays.push_back(request.path);
      // A refused play never reaches the server, so its world stays as it was.
      server::HttpReply reply = refusesPlays ? server::HttpReply{.status = 400} : server.Answer(request);
      if (onPlayed) onPlayed(reply);
      return reply;
    };
  }

  testing::AssertionResult Open(std::string_view gameId, std::string_view playButton) {
    StartProgram();
    if (!ArriveHome()) return testing::AssertionFailure() << "No lobby.";
    // The first run gives the server an account to change, and the second starts with the new
    // level and gems.
    account = server.GetWorld().accounts.Find(Get<player::PlayerProgressManager>().AccountId());
    account->level = gameId == "Gacha" ? 6 : 3;  // which unlocks it
    ServerGems() = kGems;
    StopProgram();
    StartProgram();
    if (!ArriveHome()) return testing::AssertionFailure() << "No lobby.";
    if (testing::AssertionResult tapped = TapCard(gameId); !tapped) return tapped;
    // The button can be active while the views are still locked, so both are awaited.
    return testing::AssertionResult(RunUntil([&] { return FindActive(playButton) && !IsLocked(); }));
  }

  bool IsLocked() { return Get<ui::ViewLockerManager>().IsLocked(); }
  Decimal ClientGems() { return Get<player::PlayerProgressManager>().PremiumBalance(); }
  Decimal& ServerGems() { return account->balances["Premium"]; }

  server::Account* account = nullptr;
  std::vector<std::string> plays;  // the paths of their requests
  bool refusesPlays = false;
  std::function<void(server::HttpReply&)> onPlayed;
};

}  // namespace velkor::casual
