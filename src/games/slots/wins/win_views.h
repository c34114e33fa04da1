#pragma once

#include "base/async/task.h"
#include "base/decimal.h"
#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "games/forward.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::slots {

/// Makes the scene objects of the win presentation: highlight boxes, amounts, decorations and the blocking panel.
class WinViews {
 public:
  INJECT(WinViews(config::IAssetBundleLoader& bundles, ui::ViewContainer& views, const sequencer::ViewLookup& lookup,
                  const config::Localizer& localizer));

  /// Null when the document names none, or when it can't be loaded; the loader logs that.
  template <class T>
  Task<Shared<T>> CoLoad(std::optional<config::AssetData> asset) {
    if (!asset) co_return Shared<T>();
    co_return co_await bundles_.GetAssetFromBundle<T>(*asset);
  }

  /// A top view of the slot, at the centre of the screen.
  GameObject& CreateView(const Template& prefab);
  GameObject& CreateEmptyView(std::string name, AnchorLocation anchor, Vector3 offset = {});
  /// Throws a `ViewNotFoundException` when there is no such parent.
  GameObject& CreateEmptyChild(std::string name, std::string_view parentPath, Vector3 localPosition);
  static GameObject& CreateChild(const Template& prefab, GameObject& parent, Vector3 localPosition);
  /// Writes a whole amount, as the player's language groups digits, into the label's text.
  void SetAmount(GameObject& label, const Decimal& amount) const;

 private:
  config::IAssetBundleLoader& bundles_;
  ui::ViewContainer& views_;
  const sequencer::ViewLookup& lookup_;
  const config::Localizer& localizer_;
};

}  // namespace velkor::slots
