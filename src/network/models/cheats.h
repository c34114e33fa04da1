#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"
#include "network/forward.h"

#include <cstdint>
#include <optional>
#include <string>

// Requests and replies of the developers' cheat calls.
namespace velkor::network {

/// The reply to making the hourly bonus ready.
struct HourlyBonusCheat {
  std::optional<DateTime> nextHourlyBonusAt;
};
void Describe(Fields& f, HourlyBonusCheat& c);

enum class VelkorCounterCheatType : uint8_t { None, Delta, Value };
ENUM_NAMES(VelkorCounterCheatType, None, Delta, Value)

/// Changes one of a slot's counters by a number, or sets it.
struct VelkorCounterCheatRequest {
  /// {"Delta": 5}
  Json ToJson() const;

  VelkorCounterCheatType cheatType = VelkorCounterCheatType::None;
  Decimal newValue;
};

struct VelkorCounterStatesModel {
  OrderedMap<std::string, Decimal> velkorCounterStates;  // by counter id
};
void Describe(Fields& f, VelkorCounterStatesModel& m);

}  // namespace velkor::network
