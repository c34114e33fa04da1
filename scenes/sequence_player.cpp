#include "scenes/sequence_player.h"

#include "base/async/workers.h"
#include "base/files.h"
#include "base/log/log_capture.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "config/localizer.h"
#include "framework/prefs/player_prefs.h"
#include "scenes/stage.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "sequencer/playback/sequence_check.h"
#include "sequencer/sequencer_bindings.h"
#include "sequencer/views/i_view_container.h"
#include "sequencer/views/view_lookup.h"
#include "tests/support/test_context.h"

#include <algorithm>

namespace velkor::scenes {
namespace {

using namespace sequencer;

/// A context in which a document's views stand and its events are raised.
class Player {
 public:
  explicit Player(Stage& stage);

  std::vector<SequenceMistake> Check(std::string_view document, const Json& sequences) {
    return CheckSequences(document, sequences, context_->Get<EventSequencerActionMap>(), context_->Get<ViewLookup>());
  }
  /// Builds the views, then plays all sequences.
  void Play(const std::shared_ptr<const OmbrantConfig>& config);
  bool HasErrors() const { return hasErrors_; }

 private:
  void BuildView(const ViewConfig& view, const OmbrantConfig& config);
  void PlayAll(std::shared_ptr<const EventSequences> sequences, EventSequenceSource source);
  void PlayEvent(std::string_view event, EventSequenceSource source);
  void Print(const EventSequenceItemInstanceInfo& item, std::string_view what);
  void PrintLog();
  double Now() const { return stage_.Frames().Clock().Time(); }

  LogCapture log_;
  Stage& stage_;
  Context& root_;
  GameObject& top_;
  config::Localizer localizer_;
  config::LocalAssetBundleLoader bundles_;
  Context::Pointer context_;
  double begin_ = 0;
  bool hasErrors_ = false;
  Subscriptions subscriptions_;
};

Player::Player(Stage& stage)
    : stage_(stage),
      root_(stage.StartRootContext()),
      top_(stage.GetScene().Create("Views")),
      localizer_(root_.Get<PlayerPrefs>(), stage.GetResources(), Logger::Get("LOC")),
      bundles_(stage.GetResources(), Logger::Get("ASSETBUNDLES")),
      context_(Context::Create(root_)) {
  context_->AddModule<SharedSequencerBindings>();
  context_->AddModule<SequencerBindings>();
  Start(*context_, [this](TestModule& module) {
    module.Bind<config::Localizer>().To(localizer_);
    module.Bind<config::IAssetBundleLoader>().To(bundles_);
  });
  Logger::Get("OMBRANT").SetLevel(LogLevel::Trace);
  auto& signals = context_->Get<EventSequenceSignals>();
  subscriptions_ += signals.startedAction.AddListener([this](const auto&, const auto& item) { Print(item, "begins"); });
  subscriptions_ += signals.finishedAction.AddListener([this](const auto&, const auto& item) { Print(item, "ends"); });
}

void Player::Play(const std::shared_ptr<const OmbrantConfig>& config) {
  for (const ViewConfig& view : config->views) BuildView(view, *config);
  PlayAll({config, &config->initSequences}, EventSequenceSource::Init);
  PlayAll({config, &config->eventSequences}, EventSequenceSource::Events);
}

void Player::PlayAll(std::shared_ptr<const EventSequences> sequences, EventSequenceSource source) {
  context_->Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, source);
  for (const auto& [event, sequence] : *sequences) PlayEvent(event, source);
}

void Player::BuildView(const ViewConfig& view, const OmbrantConfig& config) {
  GameObject* parent = view.parent.empty() ? nullptr : context_->Get<ViewLookup>().GetView(view.parent);
  auto& views = context_->Get<IViewContainer>();
  const auto decoration = std::ranges::find(config.decorations, view.instantiatableId, &InstantiatableConfig::id);
  const bool hasPrefab = decoration != config.decorations.end() && decoration->prefab;
  const auto prefab = hasPrefab ? stage_.GetResources().Load<Template>(decoration->prefab->asset) : Shared<Template>();
  GameObject& object = prefab ? views.InstantiatePrefab(*prefab, parent ? *parent : top_)
                              : views.InstantiateEmptyWithName(view.gameObjectName, parent ? *parent : top_);
  object.SetName(view.gameObjectName);
  object.SetLocalPosition(view.offset);
  object.SetLocalRotation(view.rotation);
  object.SetLocalScale(view.scale);
  object.SetActive(view.active);
}

void Player::PlayEvent(std::string_view event, EventSequenceSource source) {
  constexpr double kLongest = 60;
  fmt::print("{}\n", event);
  begin_ = Now();
  auto& executor = context_->Get<IEventExecutor>();
  const TaskHandle run = executor.DoEvent(event, source);
  PrintLog();
  while (run.IsRunning() && Now() < begin_ + kLongest) {
    stage_.Frames().Run(1.0 / 60);
    PrintLog();
  }
  if (run.IsRunning()) {
    fmt::print("{:9.3f}  It goes on: fast-forwarded.\n", Now() - begin_);
    executor.FastForwardEvent(event);
  }
  stage_.Frames().Run(1.0 / 60);
  PrintLog();
}

void Player::Print(const EventSequenceItemInstanceInfo& item, std::string_view what) {
  PrintLog();
  fmt::print("{:9.3f}  {} {}\n", Now() - begin_, item.itemName, what);
}

void Player::PrintLog() {
  for (const LogCapture::Line& line : log_.Take()) {
    fmt::print("{:9.3f}  {}: {}\n", Now() - begin_, line.logger, line.text);
    hasErrors_ |= line.level >= LogLevel::Error;
  }
}

/// Some documents have their init sequences in an object, by id.
Json AsArray(const Json& sequences) {
  if (!sequences.IsObject()) return sequences;
  Json array = Json::Array();
  for (const auto& [id, sequence] : sequences.Members()) array.Append(Json(sequence).Set("Id", id));
  return array;
}

}  // namespace

bool PlaySequences(const std::filesystem::path& document) {
  const std::optional<std::string> text = ReadFile(document);
  if (!text) throw std::runtime_error(fmt::format("There is no file {}.", document.string()));
  const Json json = Json::Parse(*text);

  Workers workers;
  Stage stage(workers, nullptr);
  Player player(stage);
  bool isRight = true;
  for (const char* key : {"InitSequences", "EventSequences"}) {
    for (const SequenceMistake& mistake : player.Check(document.stem().string(), AsArray(json[key]))) {
      fmt::print("{}\n", mistake.ToText());
      isRight = false;
    }
  }
  if (!isRight) return false;

  player.Play(std::make_shared<OmbrantConfig>(Read<OmbrantConfig>(json)));
  return !player.HasErrors();
}

}  // namespace velkor::scenes
