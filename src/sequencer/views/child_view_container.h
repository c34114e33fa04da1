#pragma once

#include "engine/scene/game_object.h"
#include "sequencer/views/i_view_container.h"

#include <string>
#include <vector>

namespace velkor::sequencer {

/// For contexts that are a part of another one's view.
class ChildViewContainer final : public IViewContainer {
 public:
  /// One that was made elsewhere.
  GameObject& AddView(GameObject& view) { return *views_.emplace_back(view); }

  std::vector<GameObject*> GetViews() override;
  GameObject& InstantiatePrefab(const GameObject& prefab, GameObject& parent) override;
  GameObject& InstantiateEmptyWithName(std::string name, GameObject& parent) override;
  void RemoveView(GameObject& view) override { view.Destroy(); }

 private:
  std::vector<Ref<GameObject>> views_;
};

}  // namespace velkor::sequencer
