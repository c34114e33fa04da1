#pragma once

#include "sequencer/forward.h"

#include <string>
#include <vector>

namespace velkor::sequencer {

/// Makes the top views of a context, and knows them by their names afterwards.
class IViewContainer {
 public:
  virtual ~IViewContainer() = default;

  /// Those that are still there, in the order in which they came.
  virtual std::vector<GameObject*> GetViews() = 0;
  virtual GameObject& InstantiatePrefab(const GameObject& prefab, GameObject& parent) = 0;
  virtual GameObject& InstantiateEmptyWithName(std::string name, GameObject& parent) = 0;
  /// Destroys it.
  virtual void RemoveView(GameObject& view) = 0;
};

}  // namespace velkor::sequencer
