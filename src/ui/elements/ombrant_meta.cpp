/*
 * Reads which additional documents belong to each main document and answers lookups from that map;
 * an unknown id gives an empty list.
 */
#include "ui/elements/ombrant_meta.h"

#include "base/log/log.h"
#include "config/configs_map.h"
#include "sequencer/ombr_config.h"

#include <set>

namespace velkor::ui {

Task<> OmbrantMeta::CoLoad() {
  const auto document =
      co_await configs_.GetYendraConfig<sequencer::OmbrantMetaConfig>(config::ConfigKeys::OmbrantMeta);
  if (!document) co_return;
  // Cleared only once the document is there, so a failed load keeps the earlier entries.
  configIds_.Clear();
  for (const sequencer::OmbrantGroupConfig& group : document->configs) {
    if (group.mainConfigId.empty()) {
      log_.Error("OmbrantMeta has a group without a MainConfigId; it is ignored.");
    } else {
      // Groups with the same main id are merged: A, B followed by B, C gives A, B, C.
      std::vector<std::string>& ids = configIds_[group.mainConfigId];
      std::set<std::string> known(ids.begin(), ids.end());
      std::ranges::copy_if(group.configIds, std::back_inserter(ids),
                           [&known](const std::string& id) { return known.insert(id).second; });
    }
  }
}

std::vector<std::string> OmbrantMeta::GetOmbrantConfigs(std::string_view mainConfigId) const {
  const auto* ids = configIds_.Find(mainConfigId);
  return ids ? *ids : std::vector<std::string>();
}

}  // namespace velkor::ui
