/*
 * Decides where a mistake about one machine is filed: under its GameConfigs entry in the manifest,
 * or under the first file of its document when no single part can be blamed. It also follows the
 * machine's Id to its jackpots and its document's id to the group's documents.
 */
#include "tools/content/checked_slot.h"

using namespace velkor;

void CheckedSlot::AddInManifest(std::string_view path, std::string message) const {
  const devtools::DocumentReport manifest(content.documents.At("GameManifest"), mistakes);
  manifest.Add(fmt::format("GameConfigs[{}].{}", game["Id"].AsText(""), path), std::move(message));
}

void CheckedSlot::AddMissing(std::string path, std::string message) const {
  mistakes.Add(content.documents.At(id).files[0].name, std::move(path), std::move(message));
}

const Json& CheckedSlot::ProgressiveGame() const {
  // Static, because the returned reference must outlive the call. An absent document, mapping or
  // jackpot all end in this value.
  static const Json kNone;
  const auto* meta = content.documents.Find("ProgressivesClientMeta");
  for (const Json& mapping : (meta ? meta->json["GameMappings"] : kNone).Items()) {
    if (mapping["GameId"] != game["Id"]) continue;
    for (const Json& progressive : meta->json["ProgressiveGames"].Items()) {
      if (progressive["ProgressiveGameId"] == mapping["ProgressiveGameId"]) return progressive;
    }
  }
  return kNone;
}

std::vector<const devtools::Content::Document*> CheckedSlot::Group() const {
  std::vector<const devtools::Content::Document*> documents;
  for (const std::string& member : content.GroupOf(id)) {
    if (const auto* document = content.documents.Find(member)) documents.push_back(document);
  }
  return documents;
}
