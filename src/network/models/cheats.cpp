/*
 * Gives the cheat calls' records their JSON form.
 */
#include "network/models/cheats.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, HourlyBonusCheat& c) { f("nextHourlyBonusAt", c.nextHourlyBonusAt); }

// The cheat's type becomes the key itself: `Value` with 250 gives {"Value": 250}.
Json VelkorCounterCheatRequest::ToJson() const { return Json::Object({{EnumName(cheatType), newValue}}); }

void Describe(Fields& f, VelkorCounterStatesModel& m) { f("VelkorCounterStates", m.velkorCounterStates); }

}  // namespace velkor::network
