#pragma once

#include <string_view>

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

inline constexpr std::string_view kCreateTriggerConsumableButton = "CreateTriggerConsumableButton";

/// The binding module "consumableinventory" and its sequence actions.
void AddConsumableInventory(FeatureRegistry& features);

}  // namespace velkor::meta
