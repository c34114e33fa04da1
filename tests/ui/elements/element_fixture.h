#pragma once

#include "base/async/workers.h"
#include "base/log/log_capture.h"
#include "sequencer/init_data.h"
#include "sequencer/routing/i_action_responder.h"
#include "tests/support/element_host.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

/// Takes a frame for each download when `isSlow`. The bundle "broken" can't be loaded.
class TestBundles final : public config::LocalAssetBundleLoader {
 public:
  using LocalAssetBundleLoader::LocalAssetBundleLoader;
  Task<bool> CoDownloadBundles(std::vector<std::string> bundleIds, config::BundleOptions options) override;

  bool isSlow = false;
  std::vector<std::string> downloaded;

 private:
  Task<Shared<RefCounted>> CoGetAsset(TypeKey type, config::AssetData asset, config::AssetOptions options) override;
};

struct RecordingResponder final : sequencer::IActionResponder {
  TaskHandle StartAction(const sequencer::EventAction& action) override {
    actions.push_back(action);
    return {};
  }
  std::vector<sequencer::EventAction> actions;
};

/// Documents can use the template "Test/Box" (a sprite and a collider, with the child "Inner"), the sequence action
/// "Note", which appends its "Text" to `notes`, and the action system "Coupon", which `responder` records.
struct ElementTest : testing::Test {
  ElementTest();

  void Give(const std::string& id, std::string_view json) { host->configs.documents[id] = Json::Parse(json); }
  /// Gives a document and loads the service that reads it.
  template <class Loadable>
  Loadable& Load(const std::string& id, std::string_view json) {
    Give("ConfigsMap", fmt::format(R"({{"Configs": [{{"ConfigKey": "{0}", "ConfigId": "{0}"}}]}})", id));
    Give(id, json);
    host->Root().Runner().Start(host->Get<Loadable>().CoLoad());
    return host->Get<Loadable>();
  }
  /// Starts the element of that document; its reports go to `outcomes`.
  Ref<Element> Start(std::string id, sequencer::InitData initData = {});
  Ref<Element> Start(sequencer::EventAction action);
  void RunFrames(int count);
  void Tap(const GameObject& object);

  std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }
  std::vector<std::string> TakeErrors();
  /// A sequence that waits, notes the text, and then runs the item `next`, whose id is "next".
  static std::string Noting(std::string_view event, std::string_view text, int delayMs = 0, std::string_view next = "");

  LogCapture log;
  Workers workers{0};
  TemporaryFolder files;
  startup::Engine engine{workers, nullptr};
  TestBundles bundles{engine.resources, Logger::Get("ASSETBUNDLES")};
  RecordingResponder responder;
  std::vector<std::string> notes;
  std::vector<bool> outcomes;
  std::optional<ElementHost> host;
  Ref<GameObject> stage;  // the parent of the elements
  Subscriptions listening;
};

}  // namespace velkor::ui
