#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "server/areas.h"

namespace velkor::server {

namespace {

/// The configuration documents of the edition, one file each: HudMeta.json is the document HudMeta, and Intro.lua the
/// script Intro. A changed file gets a new version, so that clients fetch it again.
class Documents {
 public:
  explicit Documents(const World& world) : world_(world), folder_(world.content / "documents") {}

  struct Document {
    std::filesystem::file_time_type changed;
    int32_t version = 0;
    std::string text;
  };

  /// Reads what has changed. A broken file leaves the document as it was.
  void Refresh() {
    OrderedMap<std::string, Document> documents;
    std::vector<std::filesystem::path> files;
    if (std::filesystem::is_directory(folder_)) {
      for (const auto& entry : std::filesystem::directory_iterator(folder_)) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    std::string assetHash(world_.ReadAssetManifest()["meta"]["_hash"].AsText(""));
    const bool hasNewAssets = assetHash != assetHash_;
    assetHash_ = std::move(assetHash);
    for (const std::filesystem::path& file : files) {
      const std::string id = file.stem().string();
      const auto changed = std::filesystem::last_write_time(file);
      const Document* old = documents_.Find(id);
      if (old) documents[id] = *old;
      if (old && old->changed == changed && !hasNewAssets) continue;
      try {
        documents[id] = Load(file, changed);
      } catch (const std::exception& error) {
        Logger::Get("SERVER").Error(error, "Can't read {}.", file.string());
        if (!old) documents.Remove(id);
      }
    }
    if (!documents.Contains(kMap)) documents[kMap] = MakeMap(documents);
    documents_ = std::move(documents);
  }

  const OrderedMap<std::string, Document>& All() {
    if (documents_.IsEmpty()) Refresh();
    return documents_;
  }

 private:
  static constexpr std::string_view kMap = "ConfigsMap";

  Document Load(const std::filesystem::path& file, std::filesystem::file_time_type changed) const {
    std::string text = ReadFile(file).value_or("");
    if (file.extension() == ".lua") {
      text = Json(Json::Object({{"Lua", text}}).ToText()).ToText();
    } else {
      // Documents name the server's own files without knowing its port, and the assets without knowing their content.
      Replace(text, "{ServerUrl}", world_.url);
      Replace(text, "{AssetHash}", assetHash_);
      text = Json::Parse(text).ToText();
    }
    return {changed, VersionOf(text), std::move(text)};
  }

  /// Each document can be asked for by a key that is its name, unless the edition has a map of its own.
  static Document MakeMap(const OrderedMap<std::string, Document>& documents) {
    Json configs = Json::Array();
    for (const auto& [id, document] : documents) configs.Append(Json::Object({{"ConfigId", id}, {"ConfigKey", id}}));
    std::string text = Json::Object({{"Configs", configs}}).ToText();
    return {{}, VersionOf(text), std::move(text)};
  }

  static int32_t VersionOf(std::string_view text) {
    uint32_t hash = 2166136261;  // FNV-1a
    for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
    return static_cast<int32_t>(hash >> 1);
  }

  static void Replace(std::string& text, std::string_view word, const std::string& meaning) {
    for (size_t at = 0; (at = text.find(word, at)) != text.npos;) text.replace(at, word.size(), meaning);
  }

  const World& world_;
  const std::filesystem::path folder_;
  std::string assetHash_;
  OrderedMap<std::string, Document> documents_;
};

}  // namespace

void AddConfiguration(Routes& routes, World& world) {
  const auto documents = std::make_shared<Documents>(world);

  routes.On("POST yendra/manifest", [&world, documents](Call&) {
    documents->Refresh();
    Json versions = Json::Object();
    for (const auto& [id, document] : documents->All()) versions.Set(id, Json::Array({document.version}));
    return Json::Object({{"YendraConfigUrl", world.url + "yendraconfig"},
                         {"Manifest", Json::Object({{"ManifestList", versions}, {"AbTests", Json::Object()}})},
                         {"AssetRootUrl", world.url + "assets/"},
                         {"AssetManifestUrl", ""}});
  });

  routes.OnOpen("GET yendraconfig/*/**", [documents](Call& call) {
    const auto* document = documents->All().Find(call.arguments[0]);
    if (!document) throw Refusal(404, fmt::format("There is no document {}.", call.arguments[0]));
    call.reply.body = document->text;
    return Json();
  });

  routes.OnOpen("GET yendraconfig/batch", [documents](Call& call) {
    std::string& body = call.reply.body = "{";
    for (const auto& [id, versions] : Json::Parse(call.query["configs"]).Members()) {
      const auto* document = documents->All().Find(id);
      if (document)
        body.append(body.size() > 1 ? "," : "").append(Json(id).ToText()).append(":").append(document->text);
    }
    body += '}';
    return Json();
  });
}

}  // namespace velkor::server
