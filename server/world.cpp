/*
 * Looks up rules, editions and the asset manifest for the server. ReadRules and the Rules template
 * both go through FindRules, so they share its check of names and its null for a missing file.
 */
#include "server/world.h"

#include "base/files.h"
#include "base/text/text.h"

namespace velkor::server {

Json World::ReadRules(const std::string& name) const {
  const JsonFiles::File* file = FindRules(name);
  return file ? file->json : Json();
}

JsonFiles::File* World::FindRules(const std::string& name) const {
  // Each part between slashes has to pass before the name becomes a path under rules/.
  for (std::string_view part : Split(name, '/')) {
    if (!IsPlainFileName(part)) return nullptr;
  }
  try {
    return files.Find(content / "rules" / (name + ".json"));
  } catch (const JsonError& error) {
    throw MistakeInRules(name, error);
  }
}

const TraitsByEdition::value_type& World::EditionOf(const Call& call) const {
  // Needs the default edition in the map, for its iterator is dereferenced.
  const auto named = editions.find(call.request.headers["X-Edition"]);
  return *(named == editions.end() ? editions.find(kDefaultEdition) : named);
}

Json World::ReadAssetManifest() const {
  const JsonFiles::File* manifest = files.Find(bundles / "AssetManifest.json");
  return manifest ? manifest->json : Json::Parse(R"({"bundles": {}, "meta": {"_hash": "none"}})");
}

}  // namespace velkor::server
