/*
 * Sets up a UI host for element tests and drives it by hand. The constructor writes a template to
 * a temporary folder, adds the Note action, and then builds the host with bindings to the test's
 * own recorders; Start runs an element under stage, and RunFrames moves time on. Results come back
 * through notes, outcomes, the log and the responder.
 */
#include "tests/ui/elements/element_fixture.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "engine/draw/drawing.h"
#include "engine/input/input.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "ui/elements/initialized_signal.h"
#include "ui/viewport/camera_manager.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::ui {

// A slow download waits a frame before it is recorded. A list that fails because it contains
// "broken" is recorded as well.
Task<bool> TestBundles::CoDownloadBundles(std::vector<std::string> bundleIds, config::BundleOptions) {
  if (isSlow) co_await NextFrame();
  AddRangeDistinct(downloaded, bundleIds);
  co_return !Contains(bundleIds, "broken");
}

Task<Shared<RefCounted>> TestBundles::CoGetAsset(TypeKey type, config::AssetData asset, config::AssetOptions options) {
  if (isSlow) co_await NextFrame();
  co_return co_await LocalAssetBundleLoader::CoGetAsset(type, std::move(asset), options);
}

ElementTest::ElementTest() {
  WriteFile(files / "Test" / "Box.template", R"({
    "Components": {"Sprite": {"Sprite": "Common/Dot"}, "BoxCollider": {"Size": [100, 100, 0]}},
    "Children": [{"Name": "Inner", "Components": {"Sprite": {"Sprite": "Common/Dot"}}}]})");
  engine.resources.AddFolder(files.Path());
  engine.features.Table<sequencer::CommonActions>().Add([](sequencer::EventSequencerActionMap& actions) {
    actions.AddInstant("Note", [](const sequencer::ActionParams& params, ElementTest& test) {
      test.notes.emplace_back(params.Values()["Text"].AsText());
    });
  });
  // The host is declared after the bundles, the responder and the notes, so it is destroyed before
  // them and the objects bound here outlive it.
  host.emplace(engine, workers, [this](TestModule& module) {
    module.Bind<ElementTest>().To(*this).CrossContext();
    module.Rebind<config::IAssetBundleLoader>().To(bundles).CrossContext();
    module.Rebind<sequencer::IActionResponder>()
        .To(responder)
        .ToName(sequencer::EventActionSystem::Coupon)
        .CrossContext();
  });
  stage = engine.scene.Create("Stage", host->Get<ViewportManager>().GetDepthAnchor("ViewAnchor"));
}

Ref<Element> ElementTest::Start(std::string id, sequencer::InitData initData) {
  const sequencer::EventAction action(sequencer::EventActionSystem::None, "", std::move(id));
  return Start(action.WithInitData(std::make_shared<sequencer::InitData>(std::move(initData))));
}

Ref<Element> ElementTest::Start(sequencer::EventAction action) {
  const Ref<Element> element = host->Create(std::move(action), stage.Get());
  // The listener is added between Create and Start, so that a report made inside Start is caught
  // too.
  listening += element->Initialized().AddListener([this](bool success) { outcomes.push_back(success); });
  element->Start();
  return element;
}

void ElementTest::RunFrames(int count) {
  while (count-- > 0) engine.frames.Run(0.05);
}

void ElementTest::Tap(const GameObject& object) {
  auto& input = engine.scene.System<Input>();
  RunFrames(1);
  // The press and the lift get a frame each, so that they don't fall into the same one.
  input.PressFinger(0, host->Get<CameraManager>().MainCamera().WorldToScreen(object.Position()).XY());
  RunFrames(1);
  input.LiftFinger(0);
  RunFrames(1);
}

std::vector<std::string> ElementTest::TakeErrors() {
  std::vector<std::string> errors;
  // Take empties the log, so lines below Error are dropped as well and the next call returns only
  // later errors.
  for (const LogCapture::Line& line : log.Take()) {
    if (line.level >= LogLevel::Error) errors.push_back(line.text);
  }
  return errors;
}

std::string ElementTest::Noting(std::string_view event, std::string_view text, int delayMs, std::string_view next) {
  // Doubled braces come out as single ones. With an empty next, NextItems is [] and the note is
  // the sole item; otherwise it is ["next"] and the item's JSON follows after a comma. The text
  // goes in unescaped, so it has to fit a JSON string.
  return fmt::format(R"({{"Id": "{}", "Root": "note", "Items": [
    {{"Id": "note", "DelayMS": {}, "Method": "Note", "MethodParams": {{"Text": "{}"}}, "NextItems": [{}]}}{}{}]}})",
                     event, delayMs, text, next.empty() ? "" : "\"next\"", next.empty() ? "" : ",", next);
}

}  // namespace velkor::ui
