#include "base/log/log.h"
#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/areas.h"
#include "server/documents.h"

#include <set>

namespace velkor::server {

namespace {

/// The edition's documents as they are sent. A changed document gets a new version, so that clients fetch it again.
class Documents {
 public:
  Documents(const World& world, std::string edition, std::string regionSuffix)
      : world_(world), edition_(std::move(edition)), regionSuffix_(std::move(regionSuffix)) {}

  struct Document {
    int32_t version = 0;
    std::string text;
  };

  /// Reads the content folder again if anything has changed. A broken file leaves its document as it was.
  void Refresh() {
    Sources sources{.assetHash = std::string(world_.ReadAssetManifest()["meta"]["_hash"].AsText("")), .files = {}};
    for (const auto& file : ContentDocuments::Files(world_.content)) sources.files[file] = last_write_time(file);
    if (sources == sources_) return;
    sources_ = std::move(sources);

    const ContentDocuments content = ContentDocuments::Read(world_.content, edition_);
    OrderedMap<std::string, Document> documents;
    for (const auto& [id, document] : content.byId) documents[id] = Publish(document.json);
    for (const auto& [file, message] : content.errors) {
      Logger::Get("SERVER").Error("Can't read {}: {}", file.string(), message);
      const std::string id = ContentDocuments::IdOfFile(file);
      if (const Document* old = documents_.Find(id)) documents[id] = *old;
    }
    if (!documents.Contains(kMap)) documents[kMap] = MakeMap(documents);
    if (!regionSuffix_.empty()) AddRegionalNames(documents);
    documents_ = std::move(documents);
    for (const auto& [id, document] : documents_) published_[{id, document.version}] = document.text;
  }

  const OrderedMap<std::string, Document>& Current() const { return documents_; }

  /// Any version that this run has published, since a client may still have an older manifest. Null for others.
  const std::string* Find(std::string_view id, int32_t version) {
    if (published_.empty()) Refresh();
    const auto text = published_.find({std::string(id), version});
    return text == published_.end() ? nullptr : &text->second;
  }

 private:
  static constexpr std::string_view kMap = "ConfigsMap";

  struct Sources {
    std::string assetHash;
    std::map<std::filesystem::path, std::filesystem::file_time_type> files;
    bool operator==(const Sources&) const = default;
  };

  Document Publish(const Json& json) const {
    std::string text = json.ToText();
    // Documents name the server's own files without knowing its port, and the assets without knowing their content.
    Replace(text, "{ServerUrl}", world_.url);
    Replace(text, "{AssetHash}", sources_->assetHash);
    return {VersionOf(text), std::move(text)};
  }

  /// Each document can be asked for by a key that is its name, unless the edition has a map of its own.
  static Document MakeMap(const OrderedMap<std::string, Document>& documents) {
    std::set<std::string> ids;  // sorted, so that the version depends only on which documents there are
    for (const auto& [id, document] : documents) ids.insert(id);
    std::string text = ContentDocuments::MakeMap(ids).ToText();
    return {VersionOf(text), std::move(text)};
  }

  /// A regional client asks for the map and the texts under these.
  void AddRegionalNames(OrderedMap<std::string, Document>& documents) const {
    for (const auto& [id, document] : OrderedMap(documents)) {
      for (const std::string_view start : {kMap, std::string_view("Localization")}) {
        if (id.starts_with(start)) documents[std::string(id).insert(start.size(), regionSuffix_)] = document;
      }
    }
  }

  static int32_t VersionOf(std::string_view text) { return static_cast<int32_t>(Fnv1a(text) >> 1); }

  static void Replace(std::string& text, std::string_view word, const std::string& meaning) {
    for (size_t at = 0; (at = text.find(word, at)) != text.npos;) text.replace(at, word.size(), meaning);
  }

  const World& world_;
  const std::string edition_, regionSuffix_;
  std::optional<Sources> sources_;
  OrderedMap<std::string, Document> documents_;
  std::map<std::pair<std::string, int32_t>, std::string> published_;
};

class Editions {
 public:
  explicit Editions(const World& world) : world_(world) {}

  Documents& Of(const Call& call) {
    const auto& [name, traits] = world_.EditionOf(call);
    return documents_.try_emplace(name, world_, name, traits.regionSuffix).first->second;
  }

  /// A version identifies the text in any edition, so downloads need no header.
  const std::string* Find(const Call& call, std::string_view id, int32_t version) {
    for (auto& [edition, documents] : documents_) {
      if (const std::string* text = documents.Find(id, version)) return text;
    }
    return Of(call).Find(id, version);
  }

 private:
  const World& world_;
  std::map<std::string, Documents> documents_;
};

}  // namespace

void AddConfiguration(Routes& routes, World& world) {
  const auto editions = std::make_shared<Editions>(world);

  routes.On("POST yendra/manifest", [&world, editions](Call& call) {
    Documents& documents = editions->Of(call);
    documents.Refresh();
    Json versions = Json::Object();
    for (const auto& [id, document] : documents.Current()) versions.Set(id, Json::Array({document.version}));
    return Json::Object({{"YendraConfigUrl", world.url + "yendraconfig"},
                         {"Manifest", Json::Object({{"ManifestList", versions}, {"AbTests", Json::Object()}})},
                         {"AssetRootUrl", world.url + "assets/"},
                         {"AssetManifestUrl", ""}});
  });

  routes.OnOpen("GET yendraconfig/*/**", [editions](Call& call) {
    const std::string_view version = Split(call.arguments[1], '/').front();  // overlays follow
    const std::string* text = editions->Find(call, call.arguments[0], ParseInteger<int32_t>(version).value_or(-1));
    if (!text) throw Refusal(404, fmt::format("There is no document {} of version {}.", call.arguments[0], version));
    call.reply.body = *text;
    return Json();
  });

  routes.OnOpen("GET yendraconfig/batch", [editions](Call& call) {
    std::string& body = call.reply.body = "{";
    for (const auto& [id, versions] : Json::Parse(call.query["configs"]).Members()) {
      const std::string* text = editions->Find(call, id, versions[0].AsInt(-1));
      if (text) body.append(body.size() > 1 ? "," : "").append(Json(id).ToText()).append(":").append(*text);
    }
    body += '}';
    return Json();
  });
}

}  // namespace velkor::server
