/*
 * Maps ids to recipes for views and turns a recipe into a function that makes one. Loading happens
 * up front in `CoGetInstantiator`; for decorations and elements, the function it returns only
 * creates an object below the parent it is given. Both come out inactive, so that the caller can
 * position them before they show. A load that yields nothing gives an empty function, which
 * callers have to test for.
 */
#include "ui/elements/views/view_instantiator_map.h"

#include "base/exceptions.h"
#include "engine/templates/templates.h"
#include "framework/context_view.h"
#include "sequencer/params/expressions.h"
#include "ui/elements/element.h"

namespace velkor::ui {

using sequencer::InstantiatableConfig;
using sequencer::InstantiatableElement;

void ViewInstantiatorMap::Add(const InstantiatableConfig& decoration) { Add(decoration.id, decoration); }
void ViewInstantiatorMap::Add(const InstantiatableElement& element) { Add(element.id, element); }

// The id is checked before anything is stored, so a duplicate leaves the first entry as it was.
void ViewInstantiatorMap::Add(const std::string& id, Instantiatable instantiatable) {
  if (instantiatables_.Contains(id)) throw std::invalid_argument(fmt::format("Duplicate Instantiator Id '{}'.", id));
  instantiatables_[id] = std::move(instantiatable);
}

config::AssetData ViewInstantiatorMap::WithVariables(const config::AssetData& asset) const {
  return {variables_.ReplaceVariableIfValid(asset.bundle), variables_.ReplaceVariableIfValid(asset.asset)};
}

Task<ViewInstantiatorMap::Instantiator> ViewInstantiatorMap::CoGetInstantiator(std::string instantiatableId) {
  const Instantiatable* found = instantiatables_.Find(instantiatableId);
  if (!found) throw std::invalid_argument(fmt::format("Could not find Instantiator '{}'.", instantiatableId));
  if (const auto* instantiator = std::get_if<Instantiator>(found)) co_return *instantiator;
  if (const auto* element = std::get_if<InstantiatableElement>(found)) co_return co_await CoLoadElement(*element);
  co_return co_await CoLoadDecoration(std::get<InstantiatableConfig>(*found).prefab);
}

Task<ViewInstantiatorMap::Instantiator> ViewInstantiatorMap::CoLoadDecoration(std::optional<config::AssetData> prefab) {
  Shared<Template> original;
  // Without a prefab nothing is loaded and the view is a plain new object; a prefab that loads as
  // null gives no instantiator at all.
  if (prefab) {
    original = co_await bundles_.GetAssetFromBundle<Template>(WithVariables(*prefab));
    if (!original) co_return nullptr;
  }
  // Holding `original` in the function keeps the template alive for at least as long as the
  // function exists.
  co_return [original, services = root_.Object().GetServices()](GameObject& parent) -> GameObject& {
    Scene& scene = parent.GetScene();
    GameObject& view = original ? scene.InstantiateInactive(*original, &parent, services)
                                : scene.Create("Decoration", &parent, services);
    view.SetActive(false);
    return view;
  };
}

Task<ViewInstantiatorMap::Instantiator> ViewInstantiatorMap::CoLoadElement(InstantiatableElement element) {
  sequencer::EventAction action;
  // Variables are replaced first, so that `CheckNotInside` compares the final ids, and it does so
  // before any document is loaded.
  action.actionId = variables_.ReplaceVariableIfValid(element.configId);
  action.modelId = variables_.ReplaceVariableIfValid(element.modelId);
  action.bindingModules = std::move(element.bindingModules);
  action.initData = std::move(element.initData);
  CheckNotInside(action);

  ElementBindingInfo info = co_await elements_->CoLoad(std::move(action));
  if (!info.config) co_return nullptr;
  co_return [info = std::move(info), &elements = *elements_](GameObject& parent) -> GameObject& {
    GameObject& view = elements.Create(info, "Element", &parent).Object();
    view.SetActive(false);
    return view;
  };
}

/// The same document with the same model and init data would contain itself without end.
void ViewInstantiatorMap::CheckNotInside(const sequencer::EventAction& action) const {
  // The walk starts at the context's own object and goes up through its parents. Element `A` with
  // model `m` throws below another `A` with `m` and equal init data, but is accepted with model
  // `n`.
  for (const GameObject* object = &root_.Object(); object; object = object->Parent()) {
    const auto* element = object->GetComponent<Element>();
    if (!element) continue;
    const sequencer::EventAction& outer = element->Info().action;
    if (outer.actionId == action.actionId && outer.modelId == action.modelId && outer.initData == action.initData) {
      throw ConfigException(fmt::format("The element '{}' contains itself.", action.actionId));
    }
  }
}

}  // namespace velkor::ui
