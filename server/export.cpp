/*
 * Writes an edition's content to a folder as plain files. Export first checks the edition and its
 * documents, then publishes them through PublishedDocuments with the hash of the asset manifest,
 * and copies the bundles beside them.
 */
#include "server/export.h"

#include "base/files.h"
#include "server/documents.h"
#include "server/game_server.h"
#include "server/published_documents.h"

namespace velkor::server {
namespace {

namespace fs = std::filesystem;

/// Everybody may read what is published.
void AllowReading(const fs::path& folder) {
  const auto allow = [](const fs::path& path) {
    // A folder needs the execute bit to be entered; files don't get it here.
    const fs::perms search = fs::is_directory(path) ? fs::perms::group_exec | fs::perms::others_exec : fs::perms::none;
    fs::permissions(path, fs::perms::group_read | fs::perms::others_read | search, fs::perm_options::add);
  };
  // The iterator below doesn't yield the folder itself.
  allow(folder);
  for (const auto& entry : fs::recursive_directory_iterator(folder)) allow(entry);
}

}  // namespace

void Export(const ExportOptions& options, const fs::path& folder) {
  LoadEdition(options.content, options.edition);  // refuses an unknown one
  // Read just for its errors, so that a broken document stops the export before anything is
  // written.
  const auto errors = ContentDocuments::Read(options.content, options.edition).errors;
  if (!errors.empty()) throw std::runtime_error(fmt::format("{}: {}", errors[0].file.string(), errors[0].message));

  const fs::path bundles = options.bundles.empty() ? PackedBundles() : options.bundles;
  const auto assets = ReadFile(bundles / "AssetManifest.json");
  if (!assets) throw std::runtime_error(fmt::format("There are no asset bundles in {}.", bundles.string()));
  const std::string hash(Json::Parse(*assets)["meta"]["_hash"].AsText());
  const std::string regionSuffix = ReadEditions(options.content).at(options.edition).regionSuffix;
  PublishedDocuments documents(options.content, options.url, options.edition, regionSuffix);
  documents.Refresh(hash);

  for (const auto& [id, document] : documents.Current()) {
    // Parsed again only to indent the text.
    WriteFile(folder / "documents" / (id + ".json"), Json::Parse(document.text).ToText(2));
  }
  WriteFile(folder / "Manifest.json", documents.Manifest().ToText(2));
  fs::copy(bundles, folder / "assets", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  // Renaming doesn't create folders, so this one has to exist first.
  fs::create_directories(folder / "assets" / hash);
  fs::rename(folder / "assets/AssetManifest.json", folder / "assets" / hash / "AssetManifest.json");
  // Last, so that it covers everything written above.
  AllowReading(folder);
}

}  // namespace velkor::server
