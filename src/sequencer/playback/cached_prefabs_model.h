#pragma once

#include "base/async/task_loop.h"
#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "sequencer/forward.h"
#include "sequencer/playback/event_sequence.h"

#include <map>
#include <set>

namespace velkor::sequencer {

/// The templates that items name, their variables filled in. Names that only an event can tell are left out.
std::set<config::AssetData> GetReferencedPrefabs(const EventSequences& sequences,
                                                 const IConfigVariableReplacer& variables);

/// Loads the templates of a context's sequences beforehand, so that making views from them takes no time.
class CachedPrefabsModel {
 public:
  INJECT(CachedPrefabsModel(CoroutineRunner& runner, config::IAssetBundleLoader& bundles,
                            const IConfigVariableReplacer& variables));
  ~CachedPrefabsModel();

  /// All at the same time. An empty handle when none has to be waited for.
  TaskHandle CachePrefabs(const EventSequences& sequences);
  /// Null when it hasn't been loaded.
  Shared<Template> GetPrefab(const config::AssetData& prefab) const;

 private:
  Task<> CoLoad(config::AssetData prefab);

  config::IAssetBundleLoader& bundles_;
  const IConfigVariableReplacer& variables_;
  std::map<config::AssetData, Shared<Template>> prefabs_;
  CoroutineRunner& runner_;
  TaskScope tasks_;
};

}  // namespace velkor::sequencer
