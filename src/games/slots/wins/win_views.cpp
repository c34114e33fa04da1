/*
 * Builds the win presentation's objects on two paths: top views go through the view container,
 * which anchors them, while children are put under an existing object at a local position. Amounts
 * are written afterwards into a label that already exists.
 */
#include "games/slots/wins/win_views.h"

#include "base/exceptions.h"
#include "config/localizer.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/views/view_container.h"
#include "ui/viewport/nine_point_anchor.h"

namespace velkor::slots {

WinViews::WinViews(config::IAssetBundleLoader& bundles, ui::ViewContainer& views, const sequencer::ViewLookup& lookup,
                   const config::Localizer& localizer)
    : bundles_(bundles), views_(views), lookup_(lookup), localizer_(localizer) {}

GameObject& WinViews::CreateView(const Template& prefab) {
  return views_.InstantiateAndAnchorPrefab(prefab, AnchorLocation::MiddleCenter, {});
}

GameObject& WinViews::CreateEmptyView(std::string name, AnchorLocation anchor, Vector3 offset) {
  // The object starts under the view anchors and only then gets its anchor and offset.
  GameObject& view = views_.InstantiateEmptyWithName(std::move(name), views_.ViewAnchors().Object());
  return views_.AnchorGameObject(view, anchor, offset);
}

GameObject& WinViews::CreateEmptyChild(std::string name, std::string_view parentPath, Vector3 localPosition) {
  GameObject* parent = lookup_.GetView(parentPath);
  if (!parent) throw ViewNotFoundException(fmt::format("Could not find '{}', the parent of '{}'.", parentPath, name));
  GameObject& child = views_.InstantiateEmptyWithName(std::move(name), *parent);
  child.SetLocalPosition(localPosition);
  return child;
}

GameObject& WinViews::CreateChild(const Template& prefab, GameObject& parent, Vector3 localPosition) {
  GameObject& child = parent.GetScene().Instantiate(prefab, &parent);
  // Gives the whole subtree the parent's layer, whatever layers the prefab came with.
  child.SetLayerRecursively(parent.Layer());
  child.SetLocalPosition(localPosition);
  return child;
}

void WinViews::SetAmount(GameObject& label, const Decimal& amount) const {
  auto* text = label.GetComponentInChildren<Text>(true);
  // A label prefab without a text is a configuration error, raised before anything is written.
  if (!text) throw ConfigException(fmt::format("The win amount '{}' has no text.", label.Name()));
  // Halves go away from zero: 2.5 is shown as 3, and 2.4 as 2.
  text->SetText(localizer_.GetFormattedNumber(amount.Round(0, Rounding::HalfAwayFromZero)));
}

}  // namespace velkor::slots
