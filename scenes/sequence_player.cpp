/*
 * Takes a document through three steps that depend on each other: its views are built, its
 * sequences are checked, and its events are played. Checking and playing use the services of the
 * built element's context, so neither can come before a successful build. Time passes only as
 * frames are run here in steps of 1/60 second, and the captured log is printed between them. An
 * error in the log does not stop the playing, but is remembered for the result.
 */
#include "scenes/sequence_player.h"

#include "base/async/workers.h"
#include "base/files.h"
#include "base/log/log_capture.h"
#include "engine/content.h"
#include "scenes/stage.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "sequencer/playback/sequence_check.h"
#include "sequencer/views/view_lookup.h"
#include "server/documents.h"
#include "tests/support/element_host.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {
namespace {

using namespace sequencer;

// Measured on the stage's clock, so about 3600 frames of 1/60 second. Building the views has the
// same limit.
constexpr double kLongest = 60;  // seconds that one event may take

/// Builds a document as an element, with every action that such a context has, and raises its events.
class Player {
 public:
  Player(Stage& stage, Workers& workers);

  /// Builds the views. False when that fails.
  bool Build(const std::string& name, const Json& document);
  std::vector<SequenceMistake> Check(std::string_view name, const Json& sequences) {
    return CheckSequences(name, sequences, Get<EventSequencerActionMap>(), Get<ViewLookup>());
  }
  void PlayAll(const std::shared_ptr<const OmbrantConfig>& config);
  bool HasErrors() const { return hasErrors_; }

 private:
  template <class T>
  T& Get() {
    return element_->GetContext().Get<T>();
  }
  void PlayAll(std::shared_ptr<const EventSequences> sequences, EventSequenceSource source);
  void PlayEvent(std::string_view event, EventSequenceSource source);
  void Print(const EventSequenceItemInstanceInfo& item, std::string_view what);
  void PrintLog();
  double Now() const { return stage_.Frames().Clock().Time(); }

  // The first member, so it captures what the others log while they are constructed.
  LogCapture log_;
  Stage& stage_;
  ElementHost host_;
  Ref<ui::Element> element_;
  // The clock's time from which printed times are counted. It is 0 while the views are built, then
  // the start of the present event.
  double begin_ = 0;
  // Set by `PrintLog` and not cleared again, so an error logged while building still counts after
  // everything has played.
  bool hasErrors_ = false;
  // The last member and so the first to be destroyed, before those that the listeners reach
  // through `this`.
  Subscriptions subscriptions_;
};

Player::Player(Stage& stage, Workers& workers) : stage_(stage), host_(stage.GetEngine(), workers) {
  for (const auto& [id, document] : server::ContentDocuments::Read(ContentFolder()).byId) {
    host_.configs.documents[id] = document.json;
  }
  stage.GetCamera().SetEnabled(false);
  Logger::Get("OMBRANT").SetLevel(LogLevel::Trace);
  // Drops what was logged during the setup, which is neither printed nor counted as an error.
  log_.Take();
}

// Replaces a content document of the same name. The two keys are removed from the copy in `host_`,
// so the caller's document still has its sequences for `Check` and `PlayAll`.
bool Player::Build(const std::string& name, const Json& document) {
  // The sequences come later: nothing may play before it has been checked.
  Json& views = host_.configs.documents[name] = document;
  views.Remove("InitSequences");
  views.Remove("EventSequences");
  element_ = host_.Create(EventAction({}, "", name), host_.Get<ui::ViewportManager>().GetDepthAnchor("ViewAnchor"));
  element_->Start();
  while (element_ && !element_->IsReady() && Now() < kLongest) stage_.Frames().Run(1.0 / 60);
  PrintLog();
  return element_ && element_->IsReady();
}

void Player::PlayAll(const std::shared_ptr<const OmbrantConfig>& config) {
  auto& signals = Get<EventSequenceSignals>();
  subscriptions_ += signals.startedAction.AddListener([this](auto&, auto& item, auto*) { Print(item, "begins"); });
  subscriptions_ += signals.finishedAction.AddListener([this](auto&, auto& item) { Print(item, "ends"); });
  // These pointers share ownership of the whole config but point at one member, so whoever holds
  // the sequences keeps the config alive.
  PlayAll({config, &config->initSequences}, EventSequenceSource::Init);
  PlayAll({config, &config->eventSequences}, EventSequenceSource::Events);
}

void Player::PlayAll(std::shared_ptr<const EventSequences> sequences, EventSequenceSource source) {
  // The library has to be there before the loop, which asks the executor for events by name and
  // source only.
  Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, source);
  for (const auto& [event, sequence] : *sequences) PlayEvent(event, source);
}

void Player::PlayEvent(std::string_view event, EventSequenceSource source) {
  fmt::print("{}\n", event);
  begin_ = Now();
  auto& executor = Get<IEventExecutor>();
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
  // One more frame for what follows the end of the event, also when it ended at once or was
  // fast-forwarded.
  stage_.Frames().Run(1.0 / 60);
  PrintLog();
}

void Player::Print(const EventSequenceItemInstanceInfo& item, std::string_view what) {
  // What was logged before the item began or ended is printed above it.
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
  // Anything but an object is passed on as it is. {"a": {"Root": "x"}} becomes [{"Root": "x",
  // "Id": "a"}].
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
  Player player(stage, workers);
  const std::string name = document.stem().string();
  if (!player.Build(name, json)) return false;
  // Both lists are checked to the end before returning, so one run prints all the mistakes found.
  bool isRight = true;
  for (const char* key : {"InitSequences", "EventSequences"}) {
    for (const SequenceMistake& mistake : player.Check(name, AsArray(json[key]))) {
      fmt::print("{}\n", mistake.ToText());
      isRight = false;
    }
  }
  if (!isRight) return false;

  player.PlayAll(std::make_shared<OmbrantConfig>(Read<OmbrantConfig>(json)));
  return !player.HasErrors();
}

}  // namespace velkor::scenes
