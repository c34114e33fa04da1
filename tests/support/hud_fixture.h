#pragma once

#include "tests/support/slot_fixture.h"

#include <string>
#include <string_view>

namespace velkor {

/// The whole client at its home screen, for tests that read the HUD.
struct HudTest : SlotTest {
  void SetUp() override;

  std::string Chips() { return TextOf("ChipMeter/Text"); }
  /// Waits until the three meters show what the server answers when asked now.
  testing::AssertionResult MetersReachTheServersBalances(double seconds = 4);
  /// A call whose reply has balances and that nobody presents: some chips.
  void CollectHourlyBonus();
  /// As if a reply had carried this common block.
  void Receive(std::string_view commonBlock);
};

}  // namespace velkor
