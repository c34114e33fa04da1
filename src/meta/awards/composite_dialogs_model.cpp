/*
 * Loads the dialogs document and looks up which element shows an award. Every getter goes through
 * Get, which finds the dialog by the name of its enum value; the page for items then depends on
 * the type of the first item.
 */
#include "meta/awards/composite_dialogs_model.h"

#include "base/exceptions.h"
#include "base/reflect/field_rules.h"
#include "config/configs_map.h"

namespace velkor::meta {

void Describe(Fields& f, CompositeAwardDialogConfig& c) {
  f("ConfigId", c.configId)("ContainerConfigId", c.containerConfigId)("ItemTypeConfigIds", c.itemTypeConfigIds,
                                                                      Names<"document">);
}

void Describe(Fields& f, CompositeDialogsConfig& c) { f("AwardDialogs", c.awardDialogs, KeysName<"award dialog">); }

Task<> CompositeDialogsModel::CoLoad() {
  // Without a document config_ stays as it was. If nothing was ever loaded it is empty, and every
  // lookup throws.
  if (const auto config =
          co_await configs_.GetYendraConfig<CompositeDialogsConfig>(config::ConfigKeys::CompositeDialogs))
    config_ = *config;
}

const CompositeAwardDialogConfig& CompositeDialogsModel::Get(ui::AwardDialogType type) const {
  if (const auto* dialog = config_.awardDialogs.Find(EnumName(type))) return *dialog;
  throw ConfigException(fmt::format("Could not get AwardDialog with undefined type '{}'.", EnumName(type)));
}

const std::string& CompositeDialogsModel::GetAwardItemsConfigId(ui::AwardDialogType type,
                                                                std::span<const network::AwardItemInfo> items) const {
  // Has to come before front(), which is undefined for an empty span.
  if (items.empty()) throw std::invalid_argument("Could not get Award Item config for no awards.");
  // Only the first item's type counts, so a mixed list gets the page of its first item.
  if (const std::string* id = Get(type).itemTypeConfigIds.Find(items.front().type)) return *id;
  throw ConfigException(fmt::format("Could not find Award Item config for type '{}'.", items.front().type));
}

}  // namespace velkor::meta
