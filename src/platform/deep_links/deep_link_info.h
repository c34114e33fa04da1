#pragma once

#include "base/reflect/enum_names.h"
#include "platform/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::platform {

enum class DeeplinkType : int32_t { None, Coupon, Dialog, Game, Wallet, Rewards, SagaMap };
ENUM_NAMES(DeeplinkType, None, Coupon, Dialog, Game, Wallet, Rewards, SagaMap)

/// A parsed link: "dunmarrow://open?deeplink=Game&systemtype=BasicSlots&actionid=LanternMoor&source=mail".
/// What precedes the query is ignored and may be missing. Values are not percent-decoded.
struct DeepLinkInfo {
  /// Empty for a malformed link: control characters, a repeated key, an unknown type, or no "actionid" where the type
  /// needs one. A link without the key "deeplink" has the type `None`; it only opens the app.
  static std::optional<DeepLinkInfo> Parse(std::string_view url);

  /// Without checks. Throws a `ConfigException` when the edition lacks the type's preset.
  sequencer::EventAction ToEventAction(const sequencer::PresetEventActionLoader& presets) const;

  DeeplinkType type = DeeplinkType::None;
  std::string systemType, actionId, source;
};

}  // namespace velkor::platform
