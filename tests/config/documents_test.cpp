/*
 * Checks the way of configuration documents from the server through memory and the device's cache
 * to whoever asks. Publish changes what the server offers and Load makes the client read the
 * manifest, which says which version of each document is current. Ask then fetches one document
 * and Prepare several together. StartAgain gives a new client with empty memory but the old files,
 * so a request missing from Asked means that the device has served. Tests replace server answers
 * to play broken replies, outages and changes in between.
 */
#include "config/configs_map.h"
#include "config/documents/config_events.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_manifest_loader.h"
#include "config/documents/yendra_model.h"
#include "network/account/stored_credentials.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/recorded_events.h"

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
// Title is required, but a record without it can still be accepted, as
// MayLackWhatAuthorsShouldGive shows.
void Describe(Fields& f, Card& c) { f.Required("Title", c.title)("Price", c.price); }

/// A server that publishes documents, and a client that starts as often as the test likes.
struct DocumentsTest : network::NetworkTest {
  DocumentsTest() {
    // The manifest is put together when it is asked for, so Publish takes effect at the next Load.
    server.answers["yendra/manifest"] = [this](auto&) { return JsonReply(Manifest().ToText()); };
    server.answers["configs/batch"] = [this](const Request& request) {
      Json reply = Json::Object();
      // The query holds an object that maps ids to their manifest items. An id that isn't
      // published makes at() throw.
      const Json asked = Json::Parse(Unescape(request.uri.substr(request.uri.find('=') + 1)));
      for (const auto& [id, item] : asked.Members()) {
        EXPECT_EQ(item.ToText(), published.at(std::string(id)).item);
        reply.Set(id, Json::Parse(published.at(std::string(id)).text));
      }
      return JsonReply(reply.ToText());
    };
    // Stored before the restart, so that the client can sign in when it loads.
    Get<network::StoredCredentials>().StoreAnonymousCredentials("1001", "password");
    StartAgain();
  }

  ~DocumentsTest() override { Quit(); }

  void AddModules(Context& root) override {
    root.AddValueBinding<analytics::IEventTracker>(events);
    program.AddTo(root);
  }
  void StartAgain() {
    Quit();
    server.requests.clear();
    StartContext();
    Load();
  }
  void Load() { Run(CoLoad()); }
  Task<> CoLoad() {
    // Counts how often the loader calls for a refresh. The empty handle gives it nothing to wait
    // for.
    co_await Get<YendraManifestLoader>().LoadManifest([this] { return ++refreshes, TaskHandle(); });
  }

  Json Manifest() const {
    Json list = Json::Object();
    for (const auto& [id, document] : published) list.Set(id, Json::Parse(document.item));
    return Json::Object({{"YendraConfigUrl", "https://cdn.example/configs"},
                         {"Manifest", Json::Object({{"ManifestList", list}, {"AbTests", "A7"}})}});
  }
  /// Publishes a document; `item` is what the manifest says of it.
  void Publish(const std::string& id, std::string text, std::string item = "[1]") {
    published[id] = {std::move(text), std::move(item)};
    std::string path = "configs/" + id;
    // The numbers of the manifest item become the path: "Fox" with [12, 3, 7] is served at
    // "configs/Fox/12/3/7".
    for (const Json& part : Json::Parse(published[id].item).Items()) path += "/" + part.ToText();
    // The text is looked up at the time of the request, so an address published earlier gives the
    // newest text as well.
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
      // Skips the nine characters of "/configs/", which leaves "Fox/12/3/7" for a single document
      // or "batch?configs=..." for several.
      if (path != request.uri.npos) paths.push_back(Unescape(request.uri.substr(path + 9)));
    }
    return paths;
  }
  static std::string Unescape(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
      // For "%7B" the index moves on by two and the substring starts one before it, which gives
      // "7B" and thus "{". The loop then steps past the last digit. Two hex digits must follow a
      // percent sign, else stoi may throw.
      plain += text[i] == '%' ? static_cast<char>(std::stoi(text.substr((i += 2) - 1, 2), nullptr, 16)) : text[i];
    }
    return plain;
  }

  std::vector<std::filesystem::path> Files() const {
    std::vector<std::filesystem::path> files;
    // With an error code, a cache folder that doesn't exist yet counts as empty.
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "yendra/cache", none))
      files.push_back(entry.path());
    return files;
  }

  struct Document {
    // The text is the reply's body; the item is the JSON array that the manifest gives for it.
    std::string text, item;
  };
  std::map<std::string, Document> published;
  ConfigProgram program;
  analytics::RecordedEvents events;
  int refreshes = 0;
};

TEST_F(DocumentsTest, HaveAllTheServicesTheyNeed) { EXPECT_THAT(context->CheckBindings(), IsEmpty()); }

TEST_F(DocumentsTest, AreFetchedOnceAndServedFromMemoryThenFromTheDevice) {
  Publish("Fox", R"({"Title": "Fox", "Price": 3})", "[12, 3, 7]");
  Load();
  const auto card = Ask("Fox");
  ASSERT_TRUE(card);
  EXPECT_EQ(card->price, 3);
  // Compares pointers: the second request must get the very object from memory, not another
  // reading of it.
  EXPECT_EQ(Ask("Fox"), card);
  EXPECT_THAT(Asked(), ElementsAre("Fox/12/3/7"));

  StartAgain();
  EXPECT_EQ(TitleOf("Fox"), "Fox");
  EXPECT_THAT(Asked(), IsEmpty());

  Publish("Fox", R"({"Title": "Red fox"})", "[13]");
  Load();
  EXPECT_EQ(TitleOf("Fox"), "Red fox");
  // Whoever holds the old card keeps it unchanged; the new version is a separate object.
  EXPECT_EQ(card->title, "Fox");
  EXPECT_THAT(Asked(), ElementsAre("Fox/13"));
  StartAgain();
  // One file means that the old version's file went when the new one came.
  EXPECT_EQ(Files().size(), 1);

  // The manifest is out of reach too, so the device must supply it along with the document.
  server.answers.clear();  // the server is gone
  playerRetries = false;
  StartAgain();
  EXPECT_EQ(TitleOf("Fox"), "Red fox");
}

TEST_F(DocumentsTest, ComeTogetherInRequestsOfTen) {
  std::vector<std::string> ids;
  for (int i = 0; i < 25; ++i) {
    ids.push_back("Card" + std::to_string(i));
    // Items are written without blanks here because the batch answer compares them as text with
    // what ToText makes of the request.
    Publish(ids.back(), R"({"Title": ")" + ids.back() + R"("})", i % 2 ? "[7,0,4]" : "[7,2]");
  }
  Load();
  ids.push_back("Unknown");
  Prepare(ids);
  // 25 documents make batches of 10, 10 and 5. The unknown id isn't in the manifest and must
  // neither add a request nor spoil a batch.
  EXPECT_EQ(Asked().size(), 3);
  for (int i = 0; i < 25; ++i) EXPECT_EQ(TitleOf(ids[i]), ids[i]);
  EXPECT_EQ(Asked().size(), 3);

  StartAgain();
  Prepare(ids);
  EXPECT_EQ(TitleOf("Card24"), "Card24");
  EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(DocumentsTest, ThatAreBrokenAreAskedForAFewTimesAndNeverKept) {
  struct {
    std::string_view trouble, text;
    size_t requests;
  } cases[] = {
      {"no JSON", "<html>Sign in to this network</html>", 5},
      {"cut off", R"({"Title": "Fo)", 5},
      {"empty", "", 5},
      {"another record", R"({"Title": "Fox", "Price": "much"})", 2},
      {"the error of a proxy", R"({"error": "Sign in to this network"})", 2},
  };
  Publish("Fox", R"({"Title": "Fox"})");
  const auto answer = server.answers["configs/Fox/1"];
  for (const auto& one : cases) {
    SCOPED_TRACE(one.trouble);
    StartAgain();
    server.answers["configs/Fox/1"] = [&](auto&) { return JsonReply(std::string(one.text)); };
    EXPECT_EQ(TitleOf("Fox"), "none");
    EXPECT_EQ(Asked().size(), one.requests);
    Quit();
    // Looked at after Quit, when no client is left that could still write.
    EXPECT_THAT(Files(), IsEmpty());
  }
  StartAgain();
  int times = 0;
  server.answers["configs/Fox/1"] = [&](const Request& request) {
    // Replies one and two break off and the third is whole, so a single Ask must survive two
    // failures.
    return ++times < 3 ? JsonReply("{") : answer(request);
  };
  EXPECT_EQ(TitleOf("Fox"), "Fox");
}

TEST_F(DocumentsTest, MayLackWhatAuthorsShouldGive) {
  // Price alone is enough for a card. The proxy's error in the test above has none of the card's
  // fields and is refused.
  Publish("Fox", R"({"Price": 3})");
  Load();
  const auto card = Ask("Fox");
  ASSERT_TRUE(card);
  EXPECT_EQ(card->price, 3);
}

TEST_F(DocumentsTest, ThatTheDeviceHasLostOrDamagedAreFetchedAgain) {
  const std::string text = R"({"Title": "Fox", "Price": 3})";
  Publish("Fox", text);
  Load();
  Ask("Fox");
  Quit();
  ASSERT_EQ(Files().size(), 1);
  const std::filesystem::path file = Files()[0];
  for (const std::string& damaged : {text.substr(0, 10), std::string(), std::string(40, '\0')}) {
    WriteFile(file, damaged);
    // Looks like a temporary file beside the real one. It has to be gone in the end, as one file
    // is left.
    WriteFile(file.string() + ".Ab12Cd", "a write that the end of the program cut off");
    StartAgain();
    Prepare({"Fox"});
    EXPECT_EQ(TitleOf("Fox"), "Fox");
    EXPECT_THAT(Asked(), ElementsAre("Fox/1"));
    Quit();
    // The download must also repair the file, under the same name and with the exact text.
    EXPECT_EQ(ReadFile(file), text);
    EXPECT_EQ(Files().size(), 1);
  }
}

TEST_F(DocumentsTest, AreOnTheDeviceFromTheCallThatWritesThemToTheOneThatClearsThem) {
  auto& device = Get<YendraDeviceCache>();
  const std::string text(8 << 20, ' ');  // takes a while to write
  // The file has to be found as soon as Write returns, even if the 8 MiB aren't on the disk yet.
  device.Write("Fox", {.version = 1}, text);
  EXPECT_TRUE(device.FindFile("Fox", {.version = 1}));
  device.Write("Owl", {.version = 1}, text);
  // The same holds for clearing: the document is gone at once, while the write of the other may
  // still be under way.
  device.ClearSavedCache("Fox");
  EXPECT_FALSE(device.FindFile("Fox", {.version = 1}));
}

TEST_F(DocumentsTest, AreServedFromMemoryWhenTheDeviceCantKeepThem) {
  Quit();
  std::filesystem::remove_all(folder / "yendra");
  // A file in place of the folder keeps the cache from being created. This needs the Quit above,
  // so that no client is using the folder.
  WriteFile(folder / "yendra", "in the way");
  Publish("Fox", R"({"Title": "Fox"})");
  Publish("../../Fox", R"({"Title": "Outside"})");
  Publish("Fox*", R"({"Title": "Every fox"})");
  StartAgain();
  Prepare({"Fox", "../../Fox"});
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(TitleOf("Fox"), "Fox");
    EXPECT_EQ(TitleOf("../../Fox"), "Outside");
  }
  // One batch brought both documents, and the four readings after it came from memory.
  EXPECT_EQ(Asked().size(), 1);
  Quit();

  std::filesystem::remove(folder / "yendra");
  StartAgain();
  // With the folder usable again, the one document with a plain name is stored. The ids with "../"
  // and "*" are served but leave no file.
  Prepare({"Fox", "../../Fox", "Fox*"});
  Quit();
  EXPECT_EQ(Files().size(), 1);
  // From "yendra/cache", the id "../../Fox" would end up right here.
  for (const auto& entry : std::filesystem::directory_iterator(folder.Path()))
    EXPECT_FALSE(entry.path().filename().string().starts_with("Fox"));
}

TEST_F(DocumentsTest, AreFetchedOnceForAllWhoAskMeanwhile) {
  Publish("Fox", R"({"Title": "Fox"})");
  Publish("Owl", R"({"Title": "Owl"})");
  Load();
  std::shared_ptr<const Card> cards[4];
  auto& loader = Get<IYendraConfigLoader>();
  CoroutineRunner& runner = context->Runner();
  runner.Start(CoAsk("Fox", cards[0]));
  // Stopping one of two waiting tasks must not take the download away from the other.
  runner.Start(CoAsk("Fox", cards[1])).Stop();  // a screen that closes
  // "Fox" is already on its way by itself, so this batch asks for "Owl" alone, and the next one
  // finds nothing left to ask for.
  loader.BatchLoadConfigs({"Fox", "Owl"});
  loader.BatchLoadConfigs({"Owl", "Fox"});
  runner.Start(CoAsk("Owl", cards[2]));
  Run(CoAsk("Owl", cards[3]));
  EXPECT_EQ(cards[0]->title, "Fox");
  EXPECT_EQ(cards[2], cards[3]);
  EXPECT_THAT(Asked(), testing::UnorderedElementsAre("Fox/1", "batch?configs={\"Owl\":[1]}"));
}

TEST_F(DocumentsTest, FollowTheManifestWhileTheyAreOnTheirWay) {
  Publish("Fox", R"({"Title": "Fox"})");
  Publish("Owl", R"({"Title": "Owl"})");
  Load();
  // While the client waits for version 1, the manifest moves on to version 2, and only then does
  // the old reply arrive. It has to be dropped and the new version fetched. The reply carries both
  // shapes, a card of its own and one under "Fox", so it fits the single request and the batch.
  const auto change = [this](auto&) {
    Publish("Fox", R"({"Title": "New fox"})", "[2]");
    Publish("Owl", R"({"Title": "New owl"})", "[2]");
    Get<YendraModel>().SetManifest(YendraManifest::FromReply(Manifest()));
    return JsonReply(R"({"Title": "Old", "Fox": {"Title": "Old"}})");
  };
  server.answers["configs/Owl/1"] = change;
  EXPECT_EQ(TitleOf("Owl"), "New owl");

  // Takes the manifest back to version 1, so that the batch below starts from the old state once
  // more.
  published["Fox"].item = "[1]";
  Load();
  server.answers["configs/batch"] = change;
  Prepare({"Fox"});
  EXPECT_EQ(TitleOf("Fox"), "New fox");
}

TEST_F(DocumentsTest, AreLookedAtAfreshWhenTheManifestSaysSo) {
  Publish("Fox", R"({"Title": "Fox"})");
  // Its id begins with the other's. Replacing the files of "Fox" must leave this one alone, which
  // the last check confirms without a request.
  Publish("FoxCub", R"({"Title": "Cub"})");
  Load();
  Ask("Fox");
  Ask("FoxCub");
  Load();
  EXPECT_EQ(refreshes, 0) << "nothing has changed";

  for (std::string_view broken : {"", "{", "[]", "{}", R"({"YendraConfigUrl": "https://cdn.example/configs"})",
                                  R"({"YendraConfigUrl": "x", "Manifest": {"ManifestList": {"Fox": []}}})"}) {
    const auto answer =
        std::exchange(server.answers["yendra/manifest"], [&](auto&) { return JsonReply(std::string(broken)); });
    Load();
    // A manifest that can't be used leaves the previous one in force, and the player isn't told.
    EXPECT_EQ(TitleOf("Fox"), "Fox") << broken;
    server.answers["yendra/manifest"] = answer;
  }
  EXPECT_THAT(signals, IsEmpty());

  Publish("Fox", R"({"Title": "Red fox"})", "[1,3]");
  auto& loader = Get<YendraManifestLoader>();
  const auto refresh = [this] { return ++refreshes, TaskHandle(); };
  EXPECT_FALSE(loader.TryManualRefresh(refresh)) << "the last one was a moment ago";
  // Lets enough time pass since the last load for a manual refresh to be accepted.
  frames.Run(400);
  EXPECT_TRUE(loader.TryManualRefresh(refresh));
  EXPECT_FALSE(loader.TryManualRefresh(refresh)) << "one is on its way";
  // Lets the refresh finish; the callback has then run once, because the manifest has changed.
  frames.RunFor(1);
  EXPECT_EQ(refreshes, 1);
  EXPECT_EQ(TitleOf("Fox"), "Red fox");
  StartAgain();
  EXPECT_EQ(TitleOf("Fox") + TitleOf("FoxCub"), "Red foxCub");
  EXPECT_THAT(Asked(), IsEmpty());
}

TEST(YendraManifestTest, ReadsBothOfItsForms) {
  const YendraManifest manifest = YendraManifest::FromReply(Json::Parse(R"({"YendraConfigUrl": "u", "Manifest": {
    "ManifestList": {"A": [12], "B": [12, 0], "C": [12, 0, 0], "D": [12, 3, 7, 9]}, "yendraManifest": {"Old": [1]}}})"));
  // Four and not five: when ManifestList is there, the entries under yendraManifest are left out.
  EXPECT_EQ(manifest.manifestList.Size(), 4);
  EXPECT_EQ(manifest.manifestList.At("A"), YendraManifestItem{12});
  // A second number of 0 means the same as none, so [12, 0] equals [12]. A third number of 0 is
  // kept as a value, as "C" shows, and the fourth number of "D" is ignored.
  EXPECT_EQ(manifest.manifestList.At("B"), YendraManifestItem{12});
  EXPECT_EQ(manifest.manifestList.At("C"), (YendraManifestItem{12, {}, 0}));
  EXPECT_EQ(manifest.manifestList.At("D"), (YendraManifestItem{12, 3, 7}));

  // The older form has no ManifestList, so its entries come from yendraManifest and its segments
  // take the place of AbTests.
  const YendraManifest older = YendraManifest::FromReply(Json::Parse(
      R"({"YendraConfigUrl": "u", "Manifest": {"yendraManifest": {"Old": [1, 2]}, "activatedSegments": ["s"]}})"));
  EXPECT_EQ(older.manifestList.At("Old"), (YendraManifestItem{1, 2}));
  EXPECT_EQ(older.abTests, Json::Array({"s"}));
}

}  // namespace velkor::config
