#pragma once

#include "base/decimal.h"

#include <string_view>

namespace velkor::devtools {

class CheatPanel;

// Each adds one tab to the panel.
void SetupGeneralCheat(CheatPanel& panel);
/// "Slots": the outcomes that the open games can force.
void SetViewSpecificCheats(CheatPanel& panel);
void SetupCurrencyCheat(CheatPanel& panel);
void SetupDialogCheat(CheatPanel& panel);
void SetupGachaCheat(CheatPanel& panel);
void SetupSocialCheat(CheatPanel& panel);
void SetupQuestCheat(CheatPanel& panel);
void SetupSagaCheat(CheatPanel& panel);
void SetupBoosterCheat(CheatPanel& panel);
void SetupCounterCheat(CheatPanel& panel);
void LanguageCheat(CheatPanel& panel);
/// One tab for each of `DeveloperCheat`'s.
void SetupDeveloperCheat(CheatPanel& panel);

// What a developer has typed. Both throw a `std::invalid_argument` for anything but a number.
int ToInteger(std::string_view text);
Decimal ToDecimal(std::string_view text);

}  // namespace velkor::devtools
