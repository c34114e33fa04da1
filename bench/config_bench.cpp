/*
 * Measures how long a start spends on reading cached config documents and asset bundles from the
 * device. A fixture writes both into a temporary folder and registers matching manifests, so the
 * real loaders find them there. Two benchmarks run the loaders' coroutines after clearing what the
 * previous iteration loaded, and compare a count of results with the expected number. A third
 * reads and parses the same documents directly, as the lower bound.
 */
#include "base/async/workers.h"
#include "base/files.h"
#include "config/assets/asset_bundle_loader.h"
#include "config/config_bindings.h"
#include "config/config_loader.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_model.h"
#include "config/yendra_settings.h"
#include "engine/device/device.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/framework_bindings.h"
#include "framework/prefs/player_prefs.h"
#include "network/network_bindings.h"
#include "tests/support/make_zip.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"

#include <benchmark/benchmark.h>

namespace velkor::config {
namespace {

// Sample content for the documents. The field order matters, as WriteDocuments fills it by
// position and leaves isBlocking at its default.
struct Action {
  std::string method, target, when;
  int delay = 0;
  double alpha = 1;
  bool isBlocking = false;
};
// Maps the fields to their JSON names, for writing the sample text and for reading it back through
// the loader.
void Describe(Fields& f, Action& a) {
  f("Method", a.method)("Target", a.target)("When", a.when)("DelayMS", a.delay)("Alpha", a.alpha);
  f("IsBlocking", a.isBlocking);
}

struct Sequences {
  OrderedMap<std::string, std::vector<Action>> sequences;
};
void Describe(Fields& f, Sequences& s) { f("EventSequences", s.sequences); }

/// A start of the program whose 60 documents, together 4 MB, and 20 asset bundles are on the device.
struct Start {
  static constexpr int kDocuments = 60, kBundles = 20;

  Start() {
    context->AddValueBinding(frames);
    context->AddValueBinding(device);
    context->AddValueBinding(prefs);
    context->AddValueBinding(config);
    context->AddValueBinding(workers);
    context->AddValueBinding(resources);
    context->AddModule<FrameworkBindings>();
    context->AddModule<network::NetworkBindings>();
    context->AddModule<ConfigBindings>();
    // The qualifier is needed because inside this struct plain Start means the struct itself. The
    // documents and bundles are written afterwards, since that takes models from the started
    // context.
    velkor::Start(*context,
                  [](TestModule& m) { m.Rebind<IAssetBundleLoader>().To<AssetBundleLoader>().CrossContext(); });
    WriteDocuments();
    WriteBundles();
  }

  void WriteDocuments() {
    Sequences sequences;
    // Makes 70 sequences of 7 actions, 490 in all. For i = 3 and k = 2, "ShowBigWin3" gets an
    // action with delay 27 and alpha 0.25.
    for (int i = 0; i < 70; ++i) {
      for (int k = 0; k < 7; ++k)
        sequences.sequences["ShowBigWin" + std::to_string(i)].push_back(
            {"PlayAnimation", "Reels/Symbols/Highlight" + std::to_string(k), "{TotalWin} > 0", i * 9, k * 0.125});
    }
    const std::string& environment = context->Get<YendraSettings>().cacheFileEnvironmentName;
    const std::string text = Write(sequences).ToText();
    // Every document has the same text, so one size times the number of documents gives the bytes
    // of an iteration.
    bytes = text.size() * kDocuments;
    YendraManifest manifest{.yendraConfigUrl = "https://config.example/", .manifestList = {}, .abTests = {}};
    for (int i = 0; i < kDocuments; ++i) {
      ids.push_back("Game" + std::to_string(i));
      manifest.manifestList[ids.back()] = {.version = i};
      // The name joins id, environment and version, and must agree with the manifest entry above:
      // document 5 is "Game5", version 5, in a file ending in "-5.json". Otherwise the loader
      // wouldn't find it on the device.
      files.push_back(folder / fmt::format("yendra/cache/{}-{}-{}.json", ids.back(), environment, i));
      WriteFile(files.back(), text);
    }
    context->Get<YendraModel>().SetManifest(std::move(manifest));
  }

  void WriteBundles() {
    // One large entry of 500,000 bytes and 50 small ones of 2,000 make 600,000 bytes of content
    // per archive.
    std::map<std::string, std::string> content{{"Art-0.png", std::string(500'000, 'x')}};
    for (int i = 0; i < 50; ++i) content[fmt::format("Parts/Part{}.txt", i)] = std::string(2000, 'x');
    const std::string archive = MakeZip(content);
    AssetManifest manifest;
    for (int i = 0; i < kBundles; ++i) {
      bundles.push_back(fmt::format("games/game{}", i));
      manifest.bundles[bundles.back()] = {.type = "exported", .file = "1.zip", .crc = 1, .hash = "1"};
      // The path repeats the bundle's id and the file name from its manifest entry.
      WriteFile(folder / fmt::format("Bundles/{}/1.zip", bundles.back()), archive);
    }
    context->Get<AssetManifestModel>().UpdateAssetManifestFromCdn(std::move(manifest));
  }

  /// Loads all bundles, and an asset of each.
  Task<> CoLoadBundles() {
    auto& loader = context->Get<IAssetBundleLoader>();
    co_await loader.CoDownloadBundles(bundles, {});
    for (const std::string& id : bundles) {
      // Adds 1 for an asset that came back and 0 for a null one, so the caller can tell whether
      // something is missing.
      read += bool(co_await loader.GetAssetFromBundle<TextAsset>({id, "Parts/Part7"}));
    }
  }

  Task<> CoReadAll() {
    auto& loader = context->Get<IYendraConfigLoader>();
    // The whole batch is asked for first, so the loads can be under way before the loop waits for
    // the documents one by one.
    loader.BatchLoadConfigs(ids);
    for (const std::string& id : ids) read += bool(co_await loader.GetYendraConfig<Sequences>(id));
  }

  // Members are initialised in this order and destroyed in reverse: folder and frames must precede
  // the prefs, config and device built from them, and the context must follow everything bound to
  // it.
  TemporaryFolder folder;
  FrameLoop frames;
  PlayerPrefs prefs{frames.Tasks()};
  ConfigManager config{folder.Path(), prefs};
  Device device{frames, folder.Path()};
  Workers workers;
  Resources resources;
  Context::Pointer context = Context::Create(frames.Tasks());
  std::vector<std::string> ids, bundles;
  std::vector<std::filesystem::path> files;
  size_t bytes = 0;
  // Grows over all iterations and is never reset, so it is compared with iterations times the
  // count per iteration.
  int read = 0;
};

/// What can be reached at the least, on one thread.
void ReadAndParseFiles(benchmark::State& state) {
  const Start start;
  for (auto _ : state) {
    std::vector<Json> documents;
    for (const auto& file : start.files) documents.push_back(Json::Parse(*ReadFile(file)));
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * start.bytes));
}
BENCHMARK(ReadAndParseFiles)->Unit(benchmark::kMillisecond)->UseRealTime();

void DocumentsFromDevice(benchmark::State& state) {
  Start start;
  for (auto _ : state) {
    // Without clearing, later iterations would be answered from memory and not from the files.
    start.context->Get<YendraActiveCache>().ClearAll();
    start.context->Runner().Start(start.CoReadAll());
  }
  // Also catches a coroutine that hasn't finished: two iterations must have read 120 documents.
  if (start.read != state.iterations() * Start::kDocuments) state.SkipWithError("documents are missing");
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * start.bytes));
}
// Real time is used because work on other threads would be missing from this thread's processor
// time.
BENCHMARK(DocumentsFromDevice)->Unit(benchmark::kMillisecond)->UseRealTime();

void BundlesFromDevice(benchmark::State& state) {
  Start start;
  for (auto _ : state) {
    // Bundles still loaded from the last iteration would make the next one too cheap.
    start.context->Get<IAssetBundleLoader>().UnloadAllBundles();
    start.context->Runner().Start(start.CoLoadBundles());
  }
  if (start.read != state.iterations() * Start::kBundles) state.SkipWithError("assets are missing");
}
BENCHMARK(BundlesFromDevice)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace velkor::config
