#pragma once

#include "base/decimal.h"
#include "base/reflect/service_function.h"

#include <string_view>

namespace velkor::devtools {

class CheatPanel;

/// Adds a tab to the panel. Its file lists the services that it uses.
using CheatTab = ServiceFunction<void(CheatPanel&)>;

CheatTab GeneralTab();
/// The outcomes that the open games can force.
CheatTab SlotsTab();
CheatTab CurrencyTab();
CheatTab DialogTab();
CheatTab GachaTab();
CheatTab SocialTab();
CheatTab QuestTab();
CheatTab SagaTab();
CheatTab BoosterTab();
CheatTab CounterTab();
CheatTab LanguageTab();
/// Adds a tab for each group of cheats in `DeveloperCheat`.
CheatTab DeveloperTab();

// What a developer has typed. Both throw a `std::invalid_argument` for anything but a number.
int ToInteger(std::string_view text);
Decimal ToDecimal(std::string_view text);

}  // namespace velkor::devtools
