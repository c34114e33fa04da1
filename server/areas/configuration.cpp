/*
 * Serves the published configuration, with one set of documents per edition. Asking for the
 * manifest refreshes the caller's edition; the downloads then look texts up by id and version,
 * singly or as a batch. The sets are made on first use and shared by the handlers.
 */
#include "base/text/text.h"
#include "server/published_documents.h"
#include "server/world.h"

namespace velkor::server {

namespace {

class Editions {
 public:
  explicit Editions(const World& world) : world_(world) {}

  PublishedDocuments& Of(const Call& call) {
    const auto& [name, traits] = world_.EditionOf(call);
    // Builds the documents only if the edition has none yet. References into a std::map stay valid
    // when other editions are added.
    return documents_.try_emplace(name, world_.content, world_.url, name, traits.regionSuffix).first->second;
  }
  PublishedDocuments& Refresh(const Call& call) {
    PublishedDocuments& documents = Of(call);
    documents.Refresh(world_.ReadAssetManifest()["meta"]["_hash"].AsText(""));
    return documents;
  }

  /// A version identifies the text in any edition, so downloads need no header.
  const std::string* Find(const Call& call, std::string_view id, int32_t version) {
    for (auto& [edition, documents] : documents_) {
      if (const std::string* text = documents.Find(id, version)) return text;
    }
    // A download can come before any manifest call. Then the caller's edition is still empty, so
    // it is filled and searched once more; otherwise the version is unknown.
    return Of(call).Current().IsEmpty() ? Refresh(call).Find(id, version) : nullptr;
  }

 private:
  const World& world_;
  std::map<std::string, PublishedDocuments> documents_;
};

}  // namespace

void AddConfiguration(Routes& routes, World& world) {
  const auto editions = std::make_shared<Editions>(world);

  routes.On("POST yendra/manifest", [editions](Call& call) { return editions->Refresh(call).Manifest(); });

  routes.OnOpen("GET yendraconfig/*/**", [editions](Call& call) {
    // From "12/a" this takes "12"; text that is no number is looked up as version -1.
    const std::string_view version = Split(call.arguments[1], '/').front();  // overlays follow
    const std::string* text = editions->Find(call, call.arguments[0], ParseInteger<int32_t>(version).value_or(-1));
    if (!text) throw Refusal(404, fmt::format("There is no document {} of version {}.", call.arguments[0], version));
    call.reply.body = *text;
    return Json();
  });

  routes.OnOpen("GET yendraconfig/batch", [editions](Call& call) {
    // The documents are JSON text already, so they are joined as they are. A size above 1 means
    // that one follows the brace and a comma is due; documents that aren't found are left out.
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
