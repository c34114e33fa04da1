#pragma once

#include "base/decimal.h"
#include "games/slots/model/basic_slots_signals.h"
#include "tests/support/program_fixture.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// Plays a slot machine in the whole client:
///
///   ASSERT_TRUE(OpenSlot());
///   Force({"BigWin"});
///   ASSERT_TRUE(Spin());
struct SlotTest : ProgramTest {
  using ProgramTest::ProgramTest;

  /// Starts the program if it isn't running, and returns when the game's screen is shown.
  testing::AssertionResult EnterSlot();
  /// The same, until it waits for the player.
  testing::AssertionResult OpenSlot();
  /// Taps the back button and waits for the lobby.
  testing::AssertionResult LeaveSlot();

  /// A service of the open slot.
  template <class T>
  T& InSlot() {
    return SlotContext()->Get<T>();
  }
  /// Null when no slot is shown.
  Context* SlotContext();
  bool IsIn(slots::SpinState state);
  testing::AssertionResult WaitFor(slots::SpinState state, double seconds = 60);

  /// The server's next spins; see `content/rules/SlotOutcomes.json`.
  void Force(std::initializer_list<std::string_view> outcomes);
  /// The objects of the bonus games that are open now, each with all it shows.
  std::vector<Ref<GameObject>> OpenBonusGames();
  /// Clicks every button that a bonus game offers now, if one is open. For tests that only need it to end.
  void TouchBonusGame();
  /// Taps the spin button and waits until the slot waits for the player again. Plays a bonus game that comes between.
  testing::AssertionResult Spin(double seconds = 60);

  /// Whether the reels show the latest reply.
  testing::AssertionResult ShowsReply();
  std::vector<std::string> ShownSymbols();
  /// Of the active object, as `FindActive` finds it.
  std::string TextOf(std::string_view names);
  Decimal ClientChips();
  /// The balance on the server, which a test may change.
  Decimal& ServerChips();
  server::Account& ServerAccount();
  /// Since the log was last read.
  bool HasLogged(std::string_view text);
  /// Logged since the last call.
  std::vector<std::string> TakeErrors();

  std::string game = "LanternMoor";
};

}  // namespace velkor
