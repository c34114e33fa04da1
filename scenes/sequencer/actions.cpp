/*
 * Shows a gallery with one tile for each entry of a table of sequencer actions, and plays them all
 * at once. A tile's action name serves as the name of its object, as the event that plays it and
 * as the start of the paths in its parameters. `ReadSequence` turns an entry into a sequence of
 * two items, the action and then the colouring of a star, so the star tells that the action has
 * ended. `Gallery` makes the services that the actions need, with scripted answers for the web,
 * and its context must exist before tiles are added. The scene at the end also fails for a basic
 * or extra action that has no tile.
 */
#include "sequencer/actions/actions.h"

#include "config/assets/asset_manifest_model.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "config/localizer.h"
#include "config/www_image_get.h"
#include "framework/config_manager.h"
#include "framework/context_view.h"
#include "framework/prefs/player_prefs.h"
#include "network/transport/downloader.h"
#include "network/transport/network_manager.h"
#include "scenes/stage.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/sequencer_bindings.h"
#include "sequencer/views/i_view_container.h"
#include "sequencer/views/view_lookup.h"
#include "tests/network/network_fixture.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {

using namespace sequencer;

namespace {

// One action with the figure it acts on. The name must be unique, since it is the key of the
// sequence and the root of the tile's paths.
struct Tile {
  const char* action;
  const char* figure;  // one of the templates in Samples/Actions
  const char* params;  // ~ stands for the tile
};

// The order here is the order on the screen, eight to a row. Parameters are the inside of a JSON
// object without its braces, so an empty text is valid and stands for no parameters.
constexpr Tile kTiles[] = {
    // Place
    {"TransformTo", "Lamp", R"("Target": "~/Figure", "Duration": 800, "Alpha": "0.5", "PositionProperty": {
      "TargetValue": {"x": 60}, "EaseType": "BackOut"}, "RotationProperty": {"TargetValue": {"z": 40}})"},
    {"TransformFrom", "Lamp", R"("Target": "~/Figure", "Duration": 800, "PositionProperty": {"TargetValue": {"x": -70},
      "Spline": {"ControlPoints": [{"Parameter": 0.5, "Offset": {"y": 60}}]}}, "ScaleProperty": {"TargetValue": {}})"},
    {"Shake", "Lamp", R"("Target": "~/Figure", "Duration": 800, "ShakeProperty": {"Amplitude": {"x": 12, "y": 4},
      "Rotation": {"z": 12}, "Frequency": 6, "Randomness": 2, "Damping": "Linear"})"},
    {"SetParent", "Lamp", R"("Target": "~/Figure/Star", "Parent": "~")"},
    // Look
    {"AlphaTo", "Lamp", R"("Target": "~/Figure", "Duration": 800, "Alpha": "0.2")"},
    {"AlphaToRecursively", "Lamp", R"("Target": "~/Figure", "Duration": 800, "Alpha": "0.2")"},
    {"ColorTo", "Lamp", R"("Target": "~/Figure", "Duration": 800, "ColorProperty": {"TargetValue": "#80A0FFFF"})"},
    {"ColorFrom", "Lamp", R"("Target": "~/Figure", "Duration": 800, "ColorProperty": {"TargetValue": "#000000FF"})"},
    {"SetSpriteColor", "Lamp", R"("Target": "~/Figure", "Color": "#FF8080FF")"},
    {"SetMaterialProperty", "Lamp", R"("Target": "~/Figure", "MaterialProperties": [
      {"Name": "_TintColor", "Type": "Color", "Value": "#80FF80FF"}])"},
    {"EditParticleSystem", "Lantern", R"("Target": "~/Figure/Sparks", "ParticleSystemProperty": {"EmissionRate": 200,
      "StartDelay": [0, 0.1]})"},
    {"SetSkeletonAnimatorInitialSkin", "Lantern", R"("Target": "~/Figure/Cord", "InitialSkinName": "Lake")"},
    {"SetImage", "Lamp", R"("Target": "~/Figure", "Url": "Moon.png", "Scale": {"x": 1, "y": 1, "z": 1})"},
    // Order
    {"SetLayer", "Lamp", R"("Target": "~/Figure", "Layer": "Menu")"},
    {"SetLayerRecursively", "Lamp", R"("Target": "~/Figure", "Layer": "Menu")"},
    {"SetSortingLayer", "Lamp", R"("Target": "~/Figure", "SortingLayer": "HUD")"},
    {"SetSortingLayerRecursively", "Lamp", R"("Target": "~/Figure", "SortingLayer": "HUD", "SortingOrder": "3")"},
    {"SetCanvasSortingLayer", "Canvas", R"("Target": "~/Figure", "SortingLayer": "Dialog")"},
    {"SetCanvasSortingLayerRecursively", "Canvas", R"("Target": "~/Figure", "SortingLayer": "Dialog")"},
    // Texts
    {"SetText", "Number", R"("Target": "~/Figure", "Args": ["3"], "Texts": [{"Key": "One", "Text": "1 lamp"},
      {"Key": "Many", "Text": "{0} lamps"}])"},
    {"TweenTextValue", "Number", R"("Target": "~/Figure", "Duration": 800, "IsRelative": true, "EndValue": 9999)"},
    {"SetExpressionText", "Number", R"("Target": "~/Figure", "Duration": 800, "Operator": "*", "Args": ["12", "12"])"},
    {"CountDown", "Number", R"("Target": "~/Figure")"},
    // Views
    {"CreateView", "Lamp", R"("GameObjectName": "New", "Parent": "~", "Offset": {"x": 70}, "Alpha": "0.7",
      "Prefab": {"Bundle": "samples", "Asset": "Samples/Actions/Lamp"})"},
    {"CreatePooledView", "Lamp", R"("GameObjectName": "New", "Parent": "~", "Offset": {"x": 70},
      "Prefab": {"Bundle": "samples", "Asset": "Samples/Actions/Lamp"})"},
    {"CloneView", "Lamp", R"("Target": "~/Figure/Star", "GameObjectName": "New", "Parent": "~/Figure")"},
    {"RemoveView", "Lamp", R"("Target": "~/Figure/Star")"},
    {"RemoveChildren", "Lamp", R"("Target": "~/Figure")"},
    {"SetActive", "Lamp", R"("Target": "~/Figure", "Active": false)"},
    // Animators
    {"MecanimSetBool", "Lantern", R"("Target": "~/Figure", "Mecanim": {"Id": "IsLit", "Value": "true",
      "CompleteState": "Lit"})"},
    {"MecanimSetTrigger", "Lantern", R"("Target": "~/Figure", "Mecanim": {"Id": "Celebrate"})"},
    {"MecanimSetFloat", "Lantern", R"("Target": "~/Figure", "Mecanim": {"Id": "IsLit", "Value": "1"})"},
    {"MecanimSetInteger", "Lantern", R"("Target": "~/Figure", "Mecanim": {"Id": "IsLit", "Value": "1"})"},
    {"MecanimSetSpeed", "Lantern", R"("Target": "~/Figure", "Speed": 3)"},
    {"MecanimSetEnabled", "Lantern", R"("Target": "~/Figure")"},
    {"MecanimRebind", "Lantern", R"("Target": "~/Figure")"},
    {"AdRotate", "Adverts",
     R"("Targets": ["~/Figure/Fox", "~/Figure/Owl"], "Id": "Ads", "Loop": true, "Interval": 500)"},
    // Flow
    {"Wait", "Lamp", R"("DurationRangeMin": 300, "DurationRangeMax": 800)"},
    {"WaitForTap", "Lamp", R"("Target": "~/Figure", "Duration": -1)"},
    {"DoEventOnContext", "Context", R"("Target": "~/Figure", "EventName": "Greet", "Args": ["Hello!"])"},
    {"StopManagedCoroutine", "Lamp", R"("Id": "Nobody")"},
    {"Log", "Lamp", R"("Text": "The fair opens.")"},
    {"Break", "Lamp", ""}};

// The marks $ and % stand for the action and its parameters, and ~ for the tile. "done" is the
// next item of "act", so the star gets its colour only when the action has ended.
constexpr std::string_view kSequence = R"({"Root": "act", "Items": [
  {"Id": "act", "Method": "$", "NextItems": ["done"], "MethodParams": {%}},
  {"Id": "done", "Method": "SetSpriteColor", "MethodParams": {"Target": "~/Done", "Color": "#F8C04EFF"}}]})";

// Replaces the marks in the text before it is parsed. For RemoveView, "~/Figure/Star" becomes
// "RemoveView/Figure/Star", and the star is "RemoveView/Done".
EventSequence ReadSequence(const Tile& tile) {
  std::string json(kSequence);
  json.replace(json.find('$'), 1, tile.action);
  json.replace(json.find('%'), 1, tile.params);
  // This comes after the parameters are put in, because they contain the mark too. The loop ends
  // because no action's name contains ~.
  for (size_t at; (at = json.find('~')) != json.npos;) json.replace(at, 1, tile.action);
  return Read<EventSequence>(Json::Parse(json));
}

/// As a PNG file.
std::string DrawMoon() {
  constexpr int kSide = 100;
  constexpr std::array<uint8_t, 4> kGold{248, 214, 140, 255}, kNothing{};
  Image image(kSide, kSide);
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      // The centre is (50, 50) and the edge is left out: the pixel (0, 50) is 50 away and stays
      // transparent, while (1, 50) is 49 away and is gold.
      const bool isMoon = std::hypot(x - kSide / 2, y - kSide / 2) < kSide / 2;
      std::ranges::copy(isMoon ? kGold : kNothing, image.At(x, y));
    }
  }
  // The image takes a way through a file because `SavePng` writes to a path. The returned string
  // is complete before the folder object is destroyed.
  const TemporaryFolder folder;
  SavePng(image, folder / "Moon.png");
  return *ReadFile(folder / "Moon.png");
}

class Gallery {
 public:
  explicit Gallery(Stage& stage);

  void Play();
  // The path begins with a tile's name, as in "WaitForTap/Figure". The view has to exist, since
  // the result is dereferenced at once.
  GameObject& Find(std::string_view path) const { return *Get<ViewLookup>().GetView(path); }
  // From the gallery's own context, not the root's. It can be used only when `view_` is set.
  template <class T>
  T& Get() const {
    return view_->GetContext().Get<T>();
  }

 private:
  ContextView& AddContext(std::string name, GameObject* parent, Context& above);
  void AddTile(const Tile& tile, Vector3 place);
  /// It writes what it is greeted with.
  void AddGreeter(GameObject& tile);

  // The order of the members matters, as they are constructed in it: the web server needs the
  // stage, the downloader needs the server and the root context, and the images need the
  // downloader and the network.
  Stage& stage_;
  Context& root_;
  config::Localizer texts_;
  config::LocalAssetBundleLoader bundles_;
  network::ScriptedServer web_{stage_.Frames()};
  network::Downloader downloader_{web_, root_.Runner()};
  ConfigManager app_{{}, root_.Get<PlayerPrefs>()};
  network::NetworkManager network_{web_, app_, root_.Get<Device>(), root_.Runner(), Logger::Get("NETWORK")};
  config::WWWImageGet images_{downloader_, network_, stage_.GetEngine().textures, Logger::Get("NETWORK")};
  config::AssetManifestModel assets_{stage_.GetResources(), texts_, Logger::Get("ASSETBUNDLES")};
  // It stands after the services because `AddContext`, which makes it, binds `texts_`, `bundles_`,
  // `images_` and `assets_`.
  ContextView* view_;
  // Filled by `AddTile` under the action's name, shared with the library of the gallery's context,
  // and walked by `Play`.
  std::shared_ptr<EventSequences> sequences_ = std::make_shared<EventSequences>();
};

Gallery::Gallery(Stage& stage)
    : stage_(stage),
      root_(stage.StartRootContext()),
      texts_(root_.Get<PlayerPrefs>(), stage.GetResources(), Logger::Get("LOC")),
      bundles_(stage.GetResources(), Logger::Get("ASSETBUNDLES")),
      view_(&AddContext("Gallery", root_.Get<ui::ViewportManager>().GetDepthAnchor("ViewAnchor"), root_)) {
  assets_.UpdateAssetRootUrl("https://assets.example/");
  // Answers the request of the SetImage tile, whose Url is the same name. The picture is drawn
  // once and kept in the lambda, and each reply gets a copy.
  web_.answers["Moon.png"] = [moon = DrawMoon()](auto&) { return network::HttpReply{.status = 200, .body = moon}; };
  constexpr int kColumns = 8;
  int count = 0;
  for (const Tile& tile : kTiles) {
    // The division is one of integers, so the row is whole before it becomes a float. The eleventh
    // tile has count 10, thus column 2 and row 1, and is placed at (-354, 267). Six rows, or 48
    // tiles, are centred on the origin; more would go on below.
    const float column = count % kColumns, row = count / kColumns;
    AddTile(tile, {(column - 3.5f) * 236, (2.5f - row) * 178});
    ++count;
  }
  // Added when all the tiles have put their sequences in.
  Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences_, EventSequenceSource::Events);
}

// Makes a context below `above`, with sequencer services of its own, and a view that takes it
// over. The modules and bindings are given before or with the start. The first call comes from the
// initializer of `view_`, so only members declared before that one may be used here.
ContextView& Gallery::AddContext(std::string name, GameObject* parent, Context& above) {
  Context::Pointer context = Context::Create(above);
  context->AddModule<SharedSequencerBindings>();
  context->AddModule<SequencerBindings>();
  Start(*context, [this](TestModule& module) {
    module.Bind<Scene>().To(stage_.GetScene());
    module.Bind<config::Localizer>().To(texts_);
    module.Bind<config::IAssetBundleLoader>().To(bundles_);
    module.Bind<config::WWWImageGet>().To(images_);
    module.Bind<config::AssetManifestModel>().To(assets_);
    module.Bind<CountDownUtil>().ToSelf();
  });
  return ContextView::Create(stage_.GetScene(), std::move(name), parent, std::move(context));
}

void Gallery::AddTile(const Tile& tile, Vector3 place) {
  const auto load = [this](std::string_view name) {
    return stage_.GetResources().Load<Template>(fmt::format("Samples/Actions/{}", name));
  };
  GameObject& object = Get<IViewContainer>().InstantiatePrefab(*load("Tile"), view_->Object());
  // The sequence finds its targets by this name, and likewise the child below by the name
  // "Figure".
  object.SetName(tile.action);
  object.SetLocalPosition(place);
  auto& name = *object.Find("Name")->GetComponent<Text>();
  name.SetText(tile.action);
  // Shrinks long names to fit and never enlarges short ones: a measured width of 250 gives size
  // 16, while 160 would give 25 and is held at 20.
  name.SetSize(std::min(20.f, 20 * 200 / name.TextSize().x));
  // A figure without a template, as "Context" is meant to be, gets a context that can be greeted
  // instead.
  if (const Shared<Template> figure = load(tile.figure)) {
    stage_.GetScene().Instantiate(*figure, &object).SetName("Figure");
  } else {
    AddGreeter(object);
  }
  (*sequences_)[tile.action] = ReadSequence(tile);
}

// The context's view is called "Figure", so the tile's usual target path leads to it. Its views
// and events are its own: the target "Words" needs no tile in front, and "Greet" is found in the
// library added here. The tile passes "Hello!" as the first argument, which becomes the text.
void Gallery::AddGreeter(GameObject& tile) {
  ContextView& view = AddContext("Figure", &tile, view_->GetContext());
  const auto words = stage_.GetResources().Load<Template>("Samples/Actions/Number");
  view.GetContext().Get<IViewContainer>().InstantiatePrefab(*words, view.Object()).SetName("Words");
  auto sequences = std::make_shared<EventSequences>();
  (*sequences)["Greet"] = Read<EventSequence>(Json::Parse(R"({"Root": "a", "Items": [
    {"Id": "a", "Method": "SetText", "MethodParams": {"Target": "Words", "Text": "@Args[0]"}}]})"));
  view.GetContext().Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
}

// Starts every sequence without waiting for one to end, so they run side by side and the caller
// has to allow them time.
void Gallery::Play() {
  for (const auto& [event, sequence] : *sequences_) Get<IEventExecutor>().DoEvent(event);
}

}  // namespace

Task<> CoSequencerActions(Stage& stage) {
  Gallery gallery(stage);
  EventSequencerActionMap own;  // without those of other modules
  AddBasicActions(own);
  AddExtraActions(own);
  // Goes from the registered actions to the tiles, so a newly added action is reported until the
  // table has an entry for it. A missing tile does not stop the loop, and all of them are named.
  for (const std::string& name : own.Names()) {
    EXPECT_TRUE(gallery.Get<ViewLookup>().HasView(name)) << "The gallery has no tile for " << name;
  }
  co_await stage.Step("Every action plays once; a star shows when it has ended");
  gallery.Play();
  co_await Seconds(0.4);
  co_await stage.Step("The lantern that waits for a tap gets one");
  // The Duration of this tile is -1, and its star waits for the tap. The tap goes to the figure's
  // position in the world.
  co_await stage.CoTap(gallery.Find("WaitForTap/Figure"));
  // Together with the wait before the tap, the sequences have had at least 1.4 seconds when the
  // stars are examined.
  co_await Seconds(1);
  for (const Tile& tile : kTiles) {
    // The last two digits of the star's colour in `kSequence`, FF, are an alpha of 1. An action
    // that has not ended has not yet led to that colour.
    const Color star = gallery.Find(fmt::format("{}/Done", tile.action)).GetComponent<SpriteRenderer>()->GetColor();
    EXPECT_EQ(star.a, 1) << tile.action;
  }
}

}  // namespace velkor::scenes
