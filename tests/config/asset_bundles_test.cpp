/*
 * Checks how bundles get from the server to the device and into memory, and when they leave again.
 * A typical test publishes bundles, calls StartAgain so that the client gets the manifest, asks
 * for content, and then compares the requests and files with what it expects. Publishing after
 * StartAgain changes nothing for the running client until it is given the new manifest. Tests that
 * start a coroutine without running frames look at what happens before the first frame, such as
 * queueing, cancelling or an immediate answer.
 */
#include "config/localizer.h"
#include "tests/config/asset_bundles_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(AssetBundlesTest, AreDownloadedOnceThenComeFromTheDevice) {
  Publish("fair/common", {{"Sign.txt", "Open"}});
  Publish("fair/fox", {{"Rules.txt", "Foxes first"}}, {"fair/common"});
  StartAgain();
  EXPECT_FALSE(Bundles().IsBundleCached("fair/fox"));
  // The id is asked for in other letter case than it was published, and the asset without its file
  // extension.
  EXPECT_EQ(TextOf("Fair/Fox", "Rules"), "Foxes first");
  EXPECT_EQ(TextOf("fair/common", "Sign"), "Open");
  EXPECT_THAT(Asked(), ElementsAre("fair/fox", "fair/common"));

  StartAgain();
  std::string text;
  // Start runs the task without turning a frame, so the text must be there by the time Start
  // returns. A bundle on the device thus has to load without waiting.
  context->Runner().Start(CoAsk({"fair/fox", "Rules"}, text));
  EXPECT_EQ(text, "Foxes first") << "without a frame between";
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"fair/fox", "fair/common"}));
  EXPECT_THAT(Asked(), IsEmpty());

  // New content means a new hash and file name. The dependency keeps its hash, so the server is
  // asked for one bundle only.
  Publish("fair/fox", {{"Rules.txt", "Owls first"}}, {"fair/common"});
  StartAgain();
  EXPECT_EQ(TextOf("fair/fox", "Rules"), "Owls first");
  EXPECT_THAT(Asked(), ElementsAre("fair/fox"));
  EXPECT_EQ(Files().size(), 2) << "the old one is gone";
}

TEST_F(AssetBundlesTest, AreFetchedAnewWhenDamaged) {
  auto& answer = Publish("fox", {{"Rules.txt", "Foxes first"}});
  const auto whole = answer;
  answer = [whole](auto& request) {
    auto reply = whole(request);
    // One flipped bit is enough to make the checksum differ from the one in the manifest.
    reply->body[45] ^= 1;
    return reply;
  };
  StartAgain();
  EXPECT_EQ(TextOf("fox", "Rules"), "none");
  EXPECT_THAT(Files(), IsEmpty());

  // There is no restart here: a failed download must not keep the next request in the same session
  // from trying again.
  answer = whole;
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first");
  ASSERT_EQ(Files().size(), 1);
  // Half a file stands for a write that was cut off. The next start has to notice and download the
  // bundle again.
  std::filesystem::resize_file(Files()[0], std::filesystem::file_size(Files()[0]) / 2);
  StartAgain();
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first");
  EXPECT_THAT(Asked(), ElementsAre("fox"));
}

TEST_F(AssetBundlesTest, FailWithTheirDependencyWhichIsTriedAgain) {
  auto& common = Publish("common", {{"A.txt", "common"}});
  // The exchange puts a 404 in place and keeps the good answer for later. The reference is used
  // again after another Publish, which relies on the server's answers staying where they are when
  // more are added.
  const auto whole = std::exchange(common, [](auto&) { return network::HttpReply{404}; });
  Publish("fox", {{"Rules.txt", "Foxes first"}}, {"common"});
  StartAgain();
  EXPECT_FALSE(Download({"fox"}));
  EXPECT_EQ(TextOf("fox", "Rules"), "none");
  common = whole;
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first");
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"common"}));
}

TEST_F(AssetBundlesTest, CanBeUsedWhenTheDiskIsFull) {
  Publish("fox", {{"Rules.txt", "Foxes first"}});
  StartAgain();
  // A plain file where the folder should be makes writing impossible. The download must then serve
  // the later request from memory, since the server may be asked only once.
  WriteFile(folder / "Bundles", "no room for a folder");
  EXPECT_TRUE(Download({"fox"}, {.loadAfterDownload = false}));
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first");
  EXPECT_THAT(Asked(), ElementsAre("fox"));
}

TEST_F(AssetBundlesTest, ComeInTheOrderOfTheirPriorities) {
  // These zips are empty and can share one hash; the id in the address tells them apart.
  for (const char* id : {"a", "b", "c", "d", "e"}) Publish(id, {});
  StartAgain();
  using enum AssetBundleLoadPriority;
  const auto ask = [this](std::string id, BundleOptions options) {
    EXPECT_TRUE(Bundles().DownloadBundlesIfRequired({std::move(id)}, options));
  };
  // The first request starts at once and the others queue up. "e" bypasses the queue and comes
  // second; "c" is raised to Startup by its second request and passes "d" with Dialog; "b" has the
  // default priority and comes last, though it was asked for second.
  ask("a", {});
  ask("b", {.loadAfterDownload = false});
  ask("c", {});
  ask("d", {.priority = Dialog});
  ask("c", {.priority = Startup});
  ask("e", {.bypassLoadQueue = true});
  EXPECT_TRUE(Bundles().AreBundlesDownloading({"b"}));
  EXPECT_TRUE(Download({"b"})) << "which is loaded, too, since somebody wants that now";
  EXPECT_THAT(Asked(), ElementsAre("a", "e", "c", "d", "b"));
}

TEST_F(AssetBundlesTest, ThatNeverArriveDontHoldUpOthers) {
  // An empty optional is a reply that doesn't come. The bundle asked for next must arrive all the
  // same.
  Publish("lost", {}) = [](auto&) { return std::nullopt; };
  Publish("fox", {{"Rules.txt", "Foxes first"}});
  StartAgain();
  std::vector<int> progress;
  Bundles().DownloadBundlesIfRequired({"lost"}, {});
  EXPECT_TRUE(Download({"fox"}, {.onProgress = [&](int percent) { progress.push_back(percent); }}));
  EXPECT_THAT(progress, ElementsAre(0, 100));
  EXPECT_FALSE(Bundles().AreBundlesDownloading({"lost"}));
  // One unknown id fails the whole request, even though the other bundle is there.
  EXPECT_FALSE(Download({"fox", "unknown"}));
}

TEST_F(AssetBundlesTest, CanBeCancelledWhileTheyWait) {
  for (const char* id : {"a", "b"}) Publish(id, {{"Rules.txt", id}});
  StartAgain();
  int reports = 0;
  const Subscription listening = Bundles().AssetBundleErrorSignal().AddListener([&](auto&...) { ++reports; });
  std::string a, b;
  context->Runner().Start(CoAsk({"a", "Rules"}, a));
  context->Runner().Start(CoAsk({"b", "Rules"}, b));
  // No frame has run yet, so "a" has begun and "b" still waits. Cancelling drops the one that
  // waits, and its task ends with a null asset instead of hanging.
  Bundles().CancelBundleDownloads();
  frames.RunFor(1);
  EXPECT_EQ(a, "a") << "had begun";
  EXPECT_EQ(b, "none");
  // Cancelling isn't an error and raises no signal, whereas the asset missing from a loaded bundle
  // below raises one.
  EXPECT_EQ(reports, 0);
  EXPECT_EQ(TextOf("b", "Rules"), "b");
  EXPECT_EQ(TextOf("b", "Missing"), "none");
  EXPECT_EQ(reports, 1);
}

TEST_F(AssetBundlesTest, NeverLeaveTheirFolder) {
  Publish("fox", {});
  for (const char* hash : {"../../../stolen", "a/b", "*", ""}) {
    // Route and file stay valid, so the hash alone has to make the download fail. As part of a
    // path, "../../../stolen" would climb out of the folder.
    manifest.bundles["fox"].hash = hash;
    StartAgain();
    EXPECT_FALSE(Download({"fox"})) << hash;
  }
  EXPECT_THAT(Asked(), IsEmpty());
}

/// Its file names the text that it shows.
struct Poster final : RefCounted {
  Shared<TextAsset> text;
};

TEST_F(AssetBundlesTest, ShareWhatTheyDependOnAndWhatTheProgramHas) {
  program.resources.AddFolder(folder / "resources");
  // The file's content is the name of a text, loaded through the same `from`. That makes the
  // poster's bundle decide where the search for the text begins.
  program.resources.AddType<Poster>([](Resources& from, std::string_view path) {
    const auto name = from.Read(path, {".poster"});
    if (!name) return Shared<Poster>();
    Shared poster(new Poster);
    poster->text = from.Load<TextAsset>(*name);
    return poster;
  });
  // "A" is in fox, common and the program, and fox wins; "B" is in common and the program, and the
  // dependency wins; "C" is in owl and the program, and the program wins, because fox doesn't
  // depend on owl.
  const std::map<std::string, std::string> posters{
      {"Own.poster", "A"}, {"Shared.poster", "B"}, {"Program.poster", "C"}};
  Publish("common", {{"A.txt", "common"}, {"B.txt", "common"}});
  auto files = posters;
  files["A.txt"] = "fox";
  Publish("fox", files, {"common"});
  Publish("owl", {{"C.txt", "owl"}});
  for (const char* name : {"A.txt", "B.txt", "C.txt"}) WriteFile(folder / "resources" / name, "program");
  StartAgain();
  ASSERT_TRUE(Download({"fox", "owl"}));

  const auto show = [this](std::string path) {
    std::string text;
    // The lambda captures nothing and gets what it needs as parameters, which live in the
    // coroutine's frame. The local text may be passed by reference because the loaded bundle lets
    // the task end within Start.
    static auto ask = [](IAssetBundleLoader& bundles, std::string path, std::string& text) -> Task<> {
      text = (co_await bundles.GetAssetFromBundle<Poster>({"fox", std::move(path)}))->text->text;
    };
    context->Runner().Start(ask(Bundles(), std::move(path), text));
    return text;
  };
  EXPECT_EQ(show("Own"), "fox");
  EXPECT_EQ(show("Shared"), "common");
  EXPECT_EQ(show("Program"), "program") << "the owl's bundle is none of its business";
}

TEST_F(AssetBundlesTest, SpeakThePlayersLanguage) {
  Publish("sign", {{"Text.txt", "Open"}});
  Publish("sign/_ja/default", {{"Text.txt", "営業中"}});
  StartAgain();
  auto& texts = Get<Localizer>();
  // There is no German variant, so the bundle without a language serves. For "ja" the variant
  // takes its place under the same name, without a restart.
  texts.SetCurrentLanguageCode("de");
  EXPECT_EQ(TextOf("sign", "Text"), "Open");
  texts.SetCurrentLanguageCode("ja");
  EXPECT_EQ(TextOf("sign", "Text"), "営業中");
}

TEST_F(AssetBundlesTest, ServeOnUntilTheirNextContentHasCome) {
  Publish("fox", {{"Rules.txt", "Foxes first"}});
  StartAgain();
  EXPECT_TRUE(Download({"fox"}, {.persistent = true}));
  auto& answer = Publish("fox", {{"Rules.txt", "Owls first"}});
  const auto whole = std::exchange(answer, [](auto&) { return network::HttpReply{503}; });
  // The running client gets the new manifest without a restart, so the old content is still in
  // memory while the new one fails to arrive.
  Get<AssetManifestModel>().UpdateAssetManifestFromCdn(manifest);
  EXPECT_FALSE(Download({"fox"}));
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first");
  answer = whole;
  EXPECT_TRUE(Download({"fox"}));
  EXPECT_EQ(TextOf("fox", "Rules"), "Owls first");
  // The later downloads didn't ask for persistence; it has to carry over from the first one to the
  // new content.
  Bundles().UnloadUnusedBundles({}, false);
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"fox"})) << "still persistent";
}

TEST_F(AssetBundlesTest, MayBeAskedForByTwoNames) {
  for (const char* id : {"fox", "sign/_ja/default", "owl"}) Publish(id, {});
  StartAgain();
  Get<Localizer>().SetCurrentLanguageCode("ja");
  Bundles().DownloadBundlesIfRequired({"fox", "sign"}, {});
  // With "ja" set, "sign" stands for this very bundle. The second request must find the one in the
  // queue instead of adding another download.
  Bundles().DownloadBundlesIfRequired({"sign/_ja/default"}, {.priority = AssetBundleLoadPriority::Dialog});
  EXPECT_TRUE(Download({"owl"}));
  EXPECT_THAT(Asked(), ElementsAre("fox", "sign/_ja/default", "owl"));
}

TEST_F(AssetBundlesTest, StayWhileAScreenUsesThem) {
  Publish("common", {});
  Publish("card", {}, {"common"});
  for (const char* id : {"fox", "hud"}) Publish(id, {});
  StartAgain();
  Download({"card", "fox"});
  Download({"hud"}, {.persistent = true});
  // "card" is named, "common" stays as its dependency and "hud" because it is persistent; "fox"
  // has nothing to hold it. Passing true below releases persistent bundles as well, but leaves
  // their files on the device.
  Bundles().UnloadUnusedBundles({"card"}, false);
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"card", "common", "hud"}));
  EXPECT_FALSE(Bundles().AreBundlesLoaded({"fox"}));
  Bundles().UnloadUnusedBundles({"card"}, true);
  EXPECT_FALSE(Bundles().AreBundlesLoaded({"hud"}));
  EXPECT_TRUE(Bundles().IsBundleCached("hud"));
}

TEST_F(AssetBundlesTest, MayBeUnloadedWhileSomebodyWaitsForMore) {
  for (const char* id : {"fox", "hud"}) Publish(id, {});
  StartAgain();
  Download({"fox"});
  bool areThere = false;
  context->Runner().Start(CoDownload({"fox", "hud"}, {}, areThere));
  // The waiting task has "fox" already and still lacks "hud". Unloading in between must not leave
  // it with half of what it asked for.
  Bundles().UnloadUnusedBundles({}, false);
  frames.RunFor(1);
  EXPECT_TRUE(areThere);
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"fox", "hud"}));
}

TEST_F(AssetBundlesTest, MayComeWithTheProgram) {
  program.resources.AddFolder(folder / "resources");
  WriteFile(folder / "resources/Bundles/fox/Rules.txt", "Foxes first");
  WriteFile(folder / "resources/Bundles/Small/owl.zip", MakeZip({{"Rules.txt", "Owls first"}}));
  WriteFile(folder / "resources/Bundles/fox/_en/default/Greeting.txt", "Hello");
  // A "Resource" bundle is a folder among the program's resources, an "included" one a zip there.
  // The zip's name differs in case from the file on disk and must be found nevertheless.
  for (const char* id : {"fox", "fox/_en/default"}) manifest.bundles[id] = {.type = "Resource"};
  manifest.bundles["owl"] = {.type = "included", .route = "Small/", .file = "Owl.zip"};
  StartAgain();
  EXPECT_TRUE(Bundles().AreBundlesLoaded({"fox"}));
  EXPECT_EQ(TextOf("fox", "Greeting"), "Hello");
  EXPECT_EQ(TextOf("fox", "Rules"), "Foxes first") << "which is the same in each language";
  EXPECT_EQ(TextOf("owl", "Rules"), "Owls first");
  EXPECT_THAT(Asked(), IsEmpty());
}

}  // namespace velkor::config
