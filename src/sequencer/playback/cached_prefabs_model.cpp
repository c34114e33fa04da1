/*
 * Collects the prefabs that sequences name, loads them side by side and keeps them for GetPrefab.
 * CachePrefabs starts one CoLoad for each distinct prefab, and each stores its own result when it
 * arrives. Until then GetPrefab gives null.
 */
#include "sequencer/playback/cached_prefabs_model.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/templates/templates.h"
#include "sequencer/params/expressions.h"

namespace velkor::sequencer {

std::set<config::AssetData> GetReferencedPrefabs(const EventSequences& sequences,
                                                 const IConfigVariableReplacer& variables) {
  std::set<config::AssetData> prefabs;
  for (const auto& [event, sequence] : sequences) {
    for (const auto& [id, item] : sequence.items) {
      const Json& prefab = item.methodParams.Values()["Prefab"];
      const config::AssetData asset{variables.ReplaceVariableIfValid(prefab["Bundle"].AsText("")),
                                    variables.ReplaceVariableIfValid(prefab["Asset"].AsText(""))};
      // An '@' that is left after the replacement marks a name that depends on the event: bundle
      // "cards" with asset "@name" is skipped. Joining both texts tests them in one search.
      const bool isKnown = (asset.bundle + asset.asset).find('@') == std::string::npos;
      if (!asset.bundle.empty() && !asset.asset.empty() && isKnown) prefabs.insert(asset);
    }
  }
  return prefabs;
}

CachedPrefabsModel::CachedPrefabsModel(CoroutineRunner& runner, config::IAssetBundleLoader& bundles,
                                       const IConfigVariableReplacer& variables)
    : bundles_(bundles), variables_(variables), runner_(runner), tasks_(runner) {}

// Members go in reverse order, so tasks_ is destroyed while the map that CoLoad writes to still
// exists.
CachedPrefabsModel::~CachedPrefabsModel() = default;

TaskHandle CachedPrefabsModel::CachePrefabs(const EventSequences& sequences) {
  std::vector<TaskHandle> loading;
  for (const config::AssetData& prefab : GetReferencedPrefabs(sequences, variables_)) {
    const TaskHandle task = tasks_.Start(CoLoad(prefab));
    // A load may be finished when Start returns; of three prefabs with one done at once, two are
    // waited for.
    if (task.IsRunning()) loading.push_back(task);
  }
  return runner_.RunInParallel(std::move(loading));
}

Shared<Template> CachedPrefabsModel::GetPrefab(const config::AssetData& prefab) const {
  const auto found = prefabs_.find(prefab);
  return found == prefabs_.end() ? Shared<Template>() : found->second;
}

// Taken by value, because the set that CachePrefabs walks is gone before a waiting load resumes.
Task<> CachedPrefabsModel::CoLoad(config::AssetData prefab) {
  const Shared<Template> loaded = co_await bundles_.GetAssetFromBundle<Template>(prefab);
  // A failed load leaves no entry, so GetPrefab stays null for it.
  if (loaded) prefabs_[prefab] = loaded;
}

}  // namespace velkor::sequencer
