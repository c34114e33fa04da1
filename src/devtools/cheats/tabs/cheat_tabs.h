#pragma once

#include "base/decimal.h"
#include "devtools/cheats/cheat_panel_services.h"

#include <string_view>

namespace velkor::devtools {

class CheatPanel;

// Each adds one tab to the panel.
void SetupGeneralCheat(GeneralTabServices services, CheatPanel& panel);
/// "Slots": the outcomes that the open games can force.
void SetViewSpecificCheats(SlotsTabServices services, CheatPanel& panel);
void SetupCurrencyCheat(CurrencyTabServices services, CheatPanel& panel);
void SetupDialogCheat(DialogTabServices services, CheatPanel& panel);
void SetupGachaCheat(GachaTabServices services, CheatPanel& panel);
void SetupSocialCheat(SocialTabServices services, CheatPanel& panel);
void SetupQuestCheat(QuestTabServices services, CheatPanel& panel);
void SetupSagaCheat(SagaTabServices services, CheatPanel& panel);
void SetupBoosterCheat(BoosterTabServices services, CheatPanel& panel);
void SetupCounterCheat(CounterTabServices services, CheatPanel& panel);
void LanguageCheat(LanguageTabServices services, CheatPanel& panel);
/// One tab for each of `DeveloperCheat`'s.
void SetupDeveloperCheat(DeveloperTabServices services, CheatPanel& panel);

// What a developer has typed. Both throw a `std::invalid_argument` for anything but a number.
int ToInteger(std::string_view text);
Decimal ToDecimal(std::string_view text);

}  // namespace velkor::devtools
