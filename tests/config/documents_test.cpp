#include "base/workers.h"
#include "config/config_bindings.h"
#include "config/configs_map.h"
#include "config/documents/config_events.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_manifest_loader.h"
#include "config/documents/yendra_model.h"
#include "network/account/stored_credentials.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

using network::HttpReply;
using network::JsonReply;
using network::Request;
using testing::ElementsAre;
using testing::IsEmpty;

struct Card {
  std::string title;
  int price = 0;
};
void Describe(Fields& f, Card& c) { f("Title", c.title)("Price", c.price); }

/// A server that publishes documents, and a client that starts as often as the test likes.
struct DocumentsTest : network::NetworkTest {
  DocumentsTest() {
    server.answers["yendra/manifest"] = [this](auto&) {
      Json list = Json::Object();
      for (const auto& [id, document] : published) list.Set(id, Json::Parse(document.item));
      return JsonReply(Json::Object({{"YendraConfigUrl", "https://cdn.example/configs"},
                                     {"Manifest", Json::Object({{"ManifestList", list}, {"AbTests", "A7"}})}})
                           .ToText());
    };
    server.answers["configs/batch"] = [this](const Request& request) {
      Json reply = Json::Object();
      const Json asked = Json::Parse(Unescape(request.uri.substr(request.uri.find('=') + 1)));
      for (const auto& [id, item] : asked.Members()) {
        EXPECT_EQ(item.ToText(), published.at(std::string(id)).item);
        reply.Set(id, Json::Parse(published.at(std::string(id)).text));
      }
      return JsonReply(reply.ToText());
    };
    Get<network::StoredCredentials>().StoreAnonymousCredentials("1001", "password");
    StartAgain();
  }

  ~DocumentsTest() override {
    Quit();
    if (HasFailure())
      for (const auto& line : log.Take()) printf("%s: %s\n", line.logger.c_str(), line.text.c_str());
  }

  void AddModules(Context& root) override {
    root.AddValueBinding(workers);
    root.AddModule<ConfigBindings>();
  }
  /// Ends the program; what it writes is written then.
  void Quit() {
    context.reset();
    frames.Run(0);
  }
  void StartAgain() {
    Quit();
    server.requests.clear();
    StartContext();
    Load();
  }
  void Load() { Run(CoLoad()); }
  Task<> CoLoad() {
    co_await Get<YendraManifestLoader>().LoadManifest([this] { return ++refreshes, TaskHandle(); });
  }

  /// Publishes a document; `item` is what the manifest says of it.
  void Publish(const std::string& id, std::string text, std::string item = "[1]") {
    published[id] = {std::move(text), std::move(item)};
    std::string path = "configs/" + id;
    for (const Json& part : Json::Parse(published[id].item).Items()) path += "/" + part.ToText();
    server.answers[path] = [this, id](auto&) { return JsonReply(published[id].text); };
  }

  std::shared_ptr<const Card> Ask(std::string id) {
    std::shared_ptr<const Card> card;
    EXPECT_EQ(Run(CoAsk(std::move(id), card)), TaskOutcome::Finished);
    return card;
  }
  Task<> CoAsk(std::string id, std::shared_ptr<const Card>& card) {
    card = co_await Get<IYendraConfigLoader>().GetYendraConfig<Card>(std::move(id));
  }
  std::string TitleOf(std::string id) {
    const auto card = Ask(std::move(id));
    return card ? card->title : "none";
  }
  void Prepare(std::vector<std::string> ids) { Run(CoPrepare(std::move(ids))); }
  Task<> CoPrepare(std::vector<std::string> ids) {
    co_await Get<IYendraConfigLoader>().BatchLoadConfigs(std::move(ids));
  }

  /// Paths of the requests for documents.
  std::vector<std::string> Asked() const {
    std::vector<std::string> paths;
    for (const Request& request : server.requests) {
      const size_t path = request.uri.find("/configs/");
      if (path != request.uri.npos) paths.push_back(Unescape(request.uri.substr(path + 9)));
    }
    return paths;
  }
  static std::string Unescape(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
      plain += text[i] == '%' ? static_cast<char>(std::stoi(text.substr((i += 2) - 1, 2), nullptr, 16)) : text[i];
    }
    return plain;
  }

  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "yendra/cache", none))
      files.push_back(entry.path());
    return files;
  }

  struct Document {
    std::string text, item;
  };
  std::map<std::string, Document> published;
  Workers workers{2};
  int refreshes = 0;
};

TEST_F(DocumentsTest, AreFetchedOnceAndServedFromMemoryThenFromTheDevice) {
  Publish("Fox", R"({"Title": "Fox", "Price": 3})", "[12, 3, 7]");
  Load();
  const auto card = Ask("Fox");
  ASSERT_TRUE(card);
  EXPECT_EQ(card->price, 3);
  EXPECT_EQ(Ask("Fox"), card);
  EXPECT_THAT(Asked(), ElementsAre("Fox/12/3/7"));

  StartAgain();
  EXPECT_EQ(TitleOf("Fox"), "Fox");
  EXPECT_THAT(Asked(), IsEmpty());

  Publish("Fox", R"({"Title": "Red fox"})", "[13]");
  Load();
  EXPECT_EQ(TitleOf("Fox"), "Red fox");
  EXPECT_EQ(card->title, "Fox");
  EXPECT_THAT(Asked(), ElementsAre("Fox/13"));
  StartAgain();
  EXPECT_EQ(Files().size(), 1);

  server.answers.clear();  // the server is gone
  playerRetries = false;
  StartAgain();
  EXPECT_EQ(TitleOf("Fox"), "Red fox");
}

TEST_F(DocumentsTest, ComeTogetherInRequestsOfTen) {
  std::vector<std::string> ids;
  for (int i = 0; i < 25; ++i) {
    ids.push_back("Card" + std::to_string(i));
    Publish(ids.back(), R"({"Title": ")" + ids.back() + R"("})", i % 2 ? "[7,0,4]" : "[7,2]");
  }
  Load();
  ids.push_back("Unknown");
  Prepare(ids);
  EXPECT_EQ(Asked().size(), 3);
  for (int i = 0; i < 25; ++i) EXPECT_EQ(TitleOf(ids[i]), ids[i]);
  EXPECT_EQ(Asked().size(), 3);

  StartAgain();
  Prepare(ids);
  EXPECT_EQ(TitleOf("Card24"), "Card24");
  EXPECT_THAT(Asked(), IsEmpty());
}

}  // namespace velkor::config
