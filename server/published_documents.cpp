/*
 * Turns the content folder into texts for clients, each with a version computed from the text
 * itself. Refresh does all the changing: it reads the files, rescues documents from broken ones,
 * fills in the placeholders, adds the map and regional names, and records the results. Manifest
 * then announces the current versions, and Find serves these and earlier ones.
 */
#include "server/published_documents.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/text/hash.h"
#include "server/documents.h"

#include <set>

namespace velkor::server {
namespace {

using Document = PublishedDocuments::Document;

constexpr std::string_view kMap = "ConfigsMap";

// The shift keeps a 32-bit hash from turning negative: 0xFFFFFFFF becomes 0x7FFFFFFF. Equal texts
// get equal versions.
int32_t VersionOf(std::string_view text) { return static_cast<int32_t>(Fnv1a(text) >> 1); }

// The search resumes where the replacement begins, so `meaning` must not contain `word`, or the
// loop wouldn't end.
void Replace(std::string& text, std::string_view word, const std::string& meaning) {
  for (size_t at = 0; (at = text.find(word, at)) != text.npos;) text.replace(at, word.size(), meaning);
}

/// Each document can be asked for by a key that is its name, unless the edition has a map of its own.
Document MakeMap(const OrderedMap<std::string, Document>& documents) {
  std::set<std::string> ids;  // sorted, so that the version depends only on which documents there are
  for (const auto& [id, document] : documents) ids.insert(id);
  std::string text = ContentDocuments::MakeMap(ids).ToText();
  return {VersionOf(text), std::move(text)};
}

}  // namespace

void PublishedDocuments::Refresh(std::string_view assetHash) {
  Sources sources{.assetHash = std::string(assetHash), .files = {}};
  for (const auto& file : ContentDocuments::Files(content_)) sources.files[file] = last_write_time(file);
  if (sources == sources_) return;
  // Must come before Publish, which takes the asset hash from here. A broken file isn't read again
  // until some file or the hash changes.
  sources_ = std::move(sources);

  ContentDocuments content = ContentDocuments::Read(content_, edition_);
  for (const auto& [file, message] : content.errors)
    Logger::Get("SERVER").Error("Can't read {}: {}", file.string(), message);
  for (const auto& [id, old] : read_.byId) {
    const auto* now = content.byId.Find(id);
    const auto isMissing = [now](const std::filesystem::path& file) { return !now || !Contains(now->files, file); };
    // If a document came from two files and one is now broken, the whole old document replaces the
    // half that was read. While there are errors, documents of deleted files stay as well, and
    // without errors they go.
    if (!content.errors.empty() && std::ranges::any_of(old.files, isMissing)) content.byId[id] = old;
  }
  read_ = std::move(content);

  OrderedMap<std::string, Document> documents;
  for (const auto& [id, document] : read_.byId) documents[id] = Publish(document.json);
  // The map comes after the other documents, because it lists them, and before the regional names,
  // which stay out of it but include a copy of it.
  if (!documents.Contains(kMap)) documents[kMap] = MakeMap(documents);
  if (!regionSuffix_.empty()) AddRegionalNames(documents);
  documents_ = std::move(documents);
  for (const auto& [id, document] : documents_) published_[{id, document.version}] = document.text;
}

Json PublishedDocuments::Manifest() const {
  Json versions = Json::Object();
  for (const auto& [id, document] : documents_) versions.Set(id, Json::Array({document.version}));
  return Json::Object({{"YendraConfigUrl", url_ + "yendraconfig"},
                       {"Manifest", Json::Object({{"ManifestList", versions}, {"AbTests", Json::Object()}})},
                       {"AssetRootUrl", url_ + "assets/"},
                       {"AssetManifestUrl", ""}});
}

const std::string* PublishedDocuments::Find(std::string_view id, int32_t version) const {
  const auto text = published_.find({std::string(id), version});
  return text == published_.end() ? nullptr : &text->second;
}

PublishedDocuments::Document PublishedDocuments::Publish(const Json& json) const {
  // Placeholders are replaced in the finished JSON text, so the values must need no escaping
  // there. The version is computed afterwards, so a new asset hash changes it just for documents
  // that mention the hash.
  std::string text = json.ToText();
  Replace(text, "{ServerUrl}", url_);
  Replace(text, "{AssetHash}", sources_->assetHash);
  return {VersionOf(text), std::move(text)};
}

/// A regional client asks for the map and the texts under these.
void PublishedDocuments::AddRegionalNames(OrderedMap<std::string, Document>& documents) const {
  // Loops over a copy, since the body adds to `documents`. With the suffix "Asia",
  // "LocalizationEn" is also offered as "LocalizationAsiaEn", with the same version and text.
  for (const auto& [id, document] : OrderedMap(documents)) {
    for (const std::string_view start : {kMap, std::string_view("Localization")}) {
      if (id.starts_with(start)) documents[std::string(id).insert(start.size(), regionSuffix_)] = document;
    }
  }
}

}  // namespace velkor::server
