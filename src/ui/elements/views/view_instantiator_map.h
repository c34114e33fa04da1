#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "sequencer/init_data.h"
#include "ui/forward.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <variant>

namespace velkor::ui {

/// What the views of a context can be made from, by id: decorations, child elements, and what code provides.
class ViewInstantiatorMap {
 public:
  /// Makes an inactive view below `parent`. A child element is not started.
  using Instantiator = std::function<GameObject&(GameObject& parent)>;

  INJECT(ViewInstantiatorMap(ContextView& root, config::IAssetBundleLoader& bundles, Lazy<ElementFactory> elements,
                             const sequencer::IConfigVariableReplacer& variables))
      : root_(root), bundles_(bundles), elements_(elements), variables_(variables) {}

  // These throw for an id that is taken.
  void Add(const sequencer::InstantiatableConfig& decoration);
  void Add(const sequencer::InstantiatableElement& element);
  void AddInstantiator(const std::string& id, Instantiator instantiator) { Add(id, std::move(instantiator)); }

  /// Loads its template or documents. Empty when they can't be loaded. Throws for an unknown id, and for an element
  /// that contains itself.
  Task<Instantiator> CoGetInstantiator(std::string instantiatableId);

  config::AssetData WithVariables(const config::AssetData& asset) const;

 private:
  using Instantiatable = std::variant<sequencer::InstantiatableConfig, sequencer::InstantiatableElement, Instantiator>;

  void Add(const std::string& id, Instantiatable instantiatable);
  Task<Instantiator> CoLoadDecoration(std::optional<config::AssetData> prefab);
  Task<Instantiator> CoLoadElement(sequencer::InstantiatableElement element);
  void CheckNotInside(const sequencer::EventAction& action) const;

  ContextView& root_;
  config::IAssetBundleLoader& bundles_;
  Lazy<ElementFactory> elements_;
  const sequencer::IConfigVariableReplacer& variables_;
  OrderedMap<std::string, Instantiatable> instantiatables_;
};

}  // namespace velkor::ui
