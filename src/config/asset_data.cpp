/*
 * Ties an asset's bundle and path to their keys in documents.
 */
#include "config/asset_data.h"

#include "base/reflect/fields.h"

namespace velkor::config {

void Describe(Fields& f, AssetData& a) { f("Bundle", a.bundle)("Asset", a.asset); }

}  // namespace velkor::config
