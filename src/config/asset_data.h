#pragma once

#include "config/forward.h"

#include <compare>
#include <string>

namespace velkor::config {

/// An asset in a bundle, as documents name it: { "Bundle": "dunmarrow/common", "Asset": "Dialogs/Gift" }.
struct AssetData {
  std::string bundle;
  std::string asset;  // a path without extension
  auto operator<=>(const AssetData&) const = default;
};
void Describe(Fields& f, AssetData& a);

}  // namespace velkor::config
