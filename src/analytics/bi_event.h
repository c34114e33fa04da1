#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>
#include <string_view>

namespace velkor::analytics {

/// What the attribution service counts. Its settings have a token for each.
enum class AdjustToken : uint8_t {
  None,
  AppLoadStart,
  FirstSpin,
  FirstTimeMaxBet,
  FirstTimeAutoSpin,
  FirstTimeDailyBonus,
  BuyButton,
  IAPStart,
  IAPCancel,
  IAPComplete,
};
ENUM_NAMES(AdjustToken, None, AppLoadStart, FirstSpin, FirstTimeMaxBet, FirstTimeAutoSpin, FirstTimeDailyBonus,
           BuyButton, IAPStart, IAPCancel, IAPComplete)

/// What is sent to the push service, so that campaigns can choose their players.
struct PushEvent {
  std::string_view type, label;
};
struct PushTag {
  std::string_view name, value, type;
};

/// What happened. Each logger takes the parts that it understands. Features take theirs from `BIEventsList`.
struct BIEvent {
  std::string_view awsEventGroup = {}, awsEventName = {};  // for the data stream; empty when it isn't meant
  AdjustToken adjustToken = AdjustToken::None;
  PushTag olTag = {};
  PushEvent olEvent = {};

  constexpr bool UsesAws() const { return !awsEventGroup.empty() && !awsEventName.empty(); }
};

}  // namespace velkor::analytics
