#pragma once

#include "meta/forward.h"

#include <string_view>

namespace velkor::meta {

inline constexpr std::string_view kCreateTriggerConsumableButton = "CreateTriggerConsumableButton";

/// The binding module "consumableinventory" and its sequence actions.
void AddConsumableInventory(FeatureRegistry& features);

}  // namespace velkor::meta
