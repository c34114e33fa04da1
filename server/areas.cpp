/*
 * Reads rules and the asset manifest from their files, with a stand-by value where one is absent.
 */
#include "server/areas.h"

#include "base/files.h"
#include "base/text/text.h"

namespace velkor::server {

Json World::ReadRules(const std::string& name) const {
  for (std::string_view part : Split(name, '/')) {
    // Names can have folders, as in "Slots/x", so each part is checked by itself.
    if (!IsPlainFileName(part)) return {};
  }
  const auto text = ReadFile(content / "rules" / (name + ".json"));
  return text ? Json::Parse(*text) : Json();
}

Json World::ReadAssetManifest() const {
  const auto text = ReadFile(bundles / "AssetManifest.json");
  return Json::Parse(text.value_or(R"({"bundles": {}, "meta": {"_hash": "none"}})"));
}

}  // namespace velkor::server
