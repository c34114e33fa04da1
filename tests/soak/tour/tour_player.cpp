/*
 * Plays the client as a person would: it looks for controls in the scene, taps them and waits in
 * simulated time for what follows. The constructor sets two hooks: requests go to the server
 * through `Answer`, and `Watch` moves the clock and runs the checks on each frame. `PlayUntil` is
 * the loop beneath `Reach` and the waits for a slot machine; it decides when to tap, and
 * `TapSomething` decides where. What has been tapped, and which taps led to the goal, stays in
 * `experience_`, so later choices build on earlier ones.
 */
#include "tests/soak/tour/tour_player.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/random.h"
#include "base/text/text.h"
#include "engine/content.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/slot_options.h"
#include "lobby/base_lobby_config.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/soak/tour/explorer.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/open_screen.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"
#include "ui/widgets/text/input_textfield.h"

namespace velkor::soak {
namespace {

constexpr double kLongestWayToTheLobby = 300, kLongestPlay = 600;
constexpr int kPlays = 4;
constexpr int kTapsToAnswer = 4, kTapsInDoubt = 3;
constexpr float kFinger = 10;  // in units of the design
constexpr float kTiny = 0.01f;
constexpr double kSecondsAtRest = 3, kSecondsBetweenTaps = 0.5, kSecondsToOpen = 5, kSecondsForAnEffect = 1.5,
                 kSecondsToLook = 1, kSecondsToWatch = 6, kLongestLesson = 60, kSecondsToRead = 3;

std::string NameOfFile(const std::filesystem::path& file) { return file.lexically_relative(ContentFolder()).string(); }

/// In quotation marks.
bool HoldsName(const std::filesystem::path& file, std::string_view name) {
  // Thanks to the quotation marks, `Dice` isn't found in "LuckyDice". A file that can't be read
  // holds no name.
  return ReadFile(file).value_or("").find(fmt::format("\"{}\"", name)) != std::string::npos;
}

}  // namespace

TourPlayer::TourPlayer(const SoakOptions& options, const std::filesystem::path& bundles)
    : SlotTest(ContentFolder(), bundles),
      documents_(server::ContentDocuments::Read(ContentFolder(), options.edition).byId),
      journal_(options.isVerbose),
      robot_(options.seed, journal_, {"1"}) {
  Random::SeedAll(options.seed);
  server.GetWorld().random = Random(options.seed);
  edition = options.edition;
  dismissesMessages = false;
  showsLobbyPrompts = true;
  OfferQuestCampaign();
  frameTime = std::chrono::milliseconds(50);
  // `Answer` can be overridden, so a derived tour sees the requests too. Both hooks keep `this`,
  // so the object has to stay where it is.
  interceptor = [this](const server::HttpRequest& request) { return Answer(request); };
  onFrame = [this] { Watch(); };
}

server::HttpReply TourPlayer::Answer(const server::HttpRequest& request) {
  server::HttpReply reply = server.Answer(request);
  // Requests that come by themselves say nothing about a tap, so they count neither as its effect
  // nor in `requests_`.
  const bool isRoutine = request.path.starts_with("analytics/") || request.path.ends_with("heartbeat");
  if (!isRoutine) taps_.NoteEffect();
  checks_.Get<SumCheck>().NoteReply(request, reply, false);
  requests_ += !isRoutine;
  // Counted by the first part of the address: `luckydice/roll` adds to `luckydice`. `PlayFreely`
  // waits for such counts to rise.
  if (request.method == "POST" && reply.status == 200) ++plays_[std::string(Split(request.path, '/').front())];
  return reply;
}

void TourPlayer::Report(const std::string& problem) {
  // The same text is printed once only, so `Watch` may report a lasting problem on each frame.
  if (!problems_.insert(problem).second) return;
  fmt::print("{}\n", problem);
  std::fflush(stdout);
}

void TourPlayer::Report(const std::vector<Problem>& problems) {
  for (const auto& [what, object, kind] : problems) {
    const std::string concerned = object.empty() ? "" : fmt::format("{}{} ", object, FilesWith(object));
    Report(fmt::format("{}: {}{}", DescribeScreen(), concerned, what));
  }
}

void TourPlayer::ReportErrors(std::string_view place) {
  for (const std::string& error : TakeErrors()) {
    // Not every machine can give each outcome, and some need no card.
    const std::vector<std::string_view> parts = Split(error, '\'');
    const bool isWithoutCard = parts[0] == "Missing game name " && !IsListed(parts[1]);
    const bool isHarmless = isWithoutCard || IsExpected(error) || error.find("can't give the outcome") != error.npos ||
                            error.find("Velkor/") != error.npos;
    // An error is remembered without its place, so only the first place that shows it is named.
    if (!isHarmless && errors_.insert(error).second) Report(fmt::format("{}: {}", place, error));
  }
}

void TourPlayer::Watch() {
  journal_.Advance(std::chrono::duration<double>(frameTime).count());
  if (!std::exchange(openedAddresses, {}).empty()) taps_.NoteEffect();
  // Without animations, the offline slot takes a bet and pays its win in the same frame.
  const auto* slot = ui::FindInScreen<slots::SlotOptions>(Get<ui::IMainController>());
  if (slot && slot->isLocal) checks_.Get<SumCheck>().NoteWrongReply();
  Report(checks_.Update({program->Root(), engine->scene, journal_.Now()}));
  // The hints of a guided start leave nothing but the spin button.
  if (!Contains(Get<ui::ViewLockerManager>().Holders(), ui::LockerResponsible::SlotTutorial)) free_ = journal_.Now();
  // `free_` is the last moment without the tutorial's lock. If that was at 100 seconds, the report
  // comes once the clock has passed 160.
  if (journal_.Now() > free_ + kLongestLesson)
    Report(fmt::format("{}: Steps: whoever accepts the guided start can't leave it for more than {} seconds",
                       FileOf("TutorialSurvey"), kLongestLesson));
}

/// Without those that are too small for a finger.
std::vector<Robot::Control> TourPlayer::FindControls() {
  std::vector<Robot::Control> controls = Robot::FindControls(engine->scene);
  std::erase_if(controls, [](const Robot::Control& control) {
    // A collider of 100 by 40 at the scale 0.2 measures 20 by 8, and 8 is less than a finger.
    // Mirrored objects have a negative scale, hence `abs`.
    const Vector3 size = control.object->GetComponent<BoxCollider>()->Size();
    const Vector3 scale = control.object->WorldScale();
    return std::min(std::abs(size.x * scale.x), std::abs(size.y * scale.y)) < kFinger;
  });
  return controls;
}

bool TourPlayer::CanTap(std::string_view names) {
  if (Get<ui::IMainController>().IsTransitioning() || IsInterrupted()) return false;
  const GameObject* object = FindActive(names);
  // The named object may be only a parent of what takes the touch, so controls below it count as
  // well.
  return object && std::ranges::any_of(FindControls(), [object](const Robot::Control& control) {
           return control.object.Get() == object || control.object->IsBelow(*object);
         });
}

/// What has shrunk to nothing can't be tapped.
std::vector<std::string> TourPlayer::FindTinyButtons() {
  std::vector<std::string> paths;
  for (const GameObject* root : engine->scene.Roots()) {
    for (const auto* button : root->GetComponentsInChildren<ui::BaseButton>()) {
      const Vector3 scale = button->Object().WorldScale();
      if (std::min(std::abs(scale.x), std::abs(scale.y)) < kTiny) paths.push_back(button->Object().Path());
    }
  }
  return paths;
}

void TourPlayer::CheckSizes() {
  if (FindTinyButtons().empty()) return;
  RunFor(kSecondsAtRest);  // it may still be growing
  for (const std::string& path : FindTinyButtons())
    Report(fmt::format("{}: the button {}{} has no size", DescribeScreen(), path, FilesWith(path)));
}

// Leaves `actionId` out of the comparison, so any screen of the same system and type matches.
// During a transition nothing matches.
bool TourPlayer::IsAt(sequencer::EventActionPreset preset) {
  const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
  if (!screen || Get<ui::IMainController>().IsTransitioning()) return false;
  const sequencer::EventAction action = Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(preset);
  return screen->system == action.system && screen->systemType == action.systemType;
}

bool TourPlayer::IsInLobby() {
  return IsAt(sequencer::EventActionPreset::Home) || IsAt(sequencer::EventActionPreset::Games);
}

bool TourPlayer::IsListed(std::string_view game) {
  const sequencer::EventAction lobby =
      Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Games);
  if (lobby.system == sequencer::EventActionSystem::Lobby2) {
    return std::ranges::any_of(Document("Lobby")["ListContents"].Items(),
                               [&](const Json& card) { return card["GameName"] == Json(game); });
  }
  const auto slider = Read<lobby::BaseLobbyConfig>(Document("LobbyCards"));
  return std::ranges::any_of(slider.lobbies, [&](const auto& list) {
    return std::ranges::any_of(list.second.cards, [&](const std::string& id) {
      const lobby::LobbyCard* card = slider.cards.Find(id);
      return card && card->gameName == game;
    });
  });
}

bool TourPlayer::IsInGame() {
  const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
  return screen && screen->system == sequencer::EventActionSystem::Game;
}

bool TourPlayer::IsInterrupted() {
  return !Get<ui::IDialogQueueManager>().AreDialogsFinished() || Get<ui::ISlotsTutorialManager>().IsShroudActive();
}

std::string TourPlayer::DescribeScreen() {
  const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
  const sequencer::EventAction* screen = Get<ui::IMainController>().GetCurrentAction();
  const std::string name = dialog ? dialog->Object().Name() : screen ? "the screen " + screen->actionId : "the start";
  const std::string file = FileOf(ScreenDocument());
  return file.empty() ? name : fmt::format("{} ({})", name, file);
}

std::string TourPlayer::ScreenDocument() {
  const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
  const sequencer::EventAction* action = dialog ? dialog->Action() : Get<ui::IMainController>().GetCurrentAction();
  if (!action) return "";
  return documents_.Contains(action->actionId) ? action->actionId : action->systemType;  // a lobby's
}

const Json& TourPlayer::Document(std::string_view id) const {
  // Static, so that a reference to it can be returned and callers can read a missing document like
  // an empty one.
  static const Json kNone;
  const auto* document = documents_.Find(id);
  return document ? document->json : kNone;
}

std::string TourPlayer::FileOf(std::string_view id, std::string_view key) const {
  const auto* document = documents_.Find(id);
  if (!document) return "";
  const auto isRight = [key](const auto& file) { return key.empty() || HoldsName(file, key); };
  const auto file = std::ranges::find_if(document->files, isRight);
  return NameOfFile(file != document->files.end() ? *file : document->files.front());
}

/// Of those that the screen's document shows. A dialog's only one may have what is missing there from its base.
std::string TourPlayer::TemplateWith(std::string_view name) {
  const std::filesystem::path resources = ContentFolder() / "resources";
  const std::string document = Document(ScreenDocument()).ToText();
  std::vector<std::string> shown;
  for (const auto& file : std::filesystem::recursive_directory_iterator(resources)) {
    const std::string asset = file.path().lexically_relative(resources).replace_extension().string();
    if (file.path().extension() != Template::kEnding || document.find(fmt::format("\"{}\"", asset)) == document.npos)
      continue;
    shown.push_back(NameOfFile(file.path()));
    if (HoldsName(file.path(), name)) return shown.back();
  }
  return shown.size() == 1 && Get<ui::IDialogQueueManager>().CurrentDialog() ? shown.front() : "";
}

// Searches the files under `documents/` that the documents of this edition weren't read from.
bool TourPlayer::IsNamedElsewhere(std::string_view id) const {
  std::set<std::filesystem::path> own;
  for (const auto& [name, document] : documents_) own.insert(document.files.begin(), document.files.end());
  return std::ranges::any_of(server::ContentDocuments::Files(ContentFolder()), [&](const std::filesystem::path& file) {
    return !own.contains(file) && NameOfFile(file).starts_with("documents/") && HoldsName(file, id);
  });
}

/// Documents write the path of a view within its template, and templates its name.
std::string TourPlayer::FilesWith(std::string_view path) {
  constexpr size_t kMost = 3;
  // For `Screen/Panel/Button`, `last` is 13 and `before` is 7, so the search is for
  // `Panel/Button"` first and for `"Button"` second. A path without a slash gives 0 for both. The
  // check of `last` keeps `last - 2` from wrapping around.
  const size_t last = path.rfind('/') + 1, before = last > 1 ? path.rfind('/', last - 2) + 1 : 0;
  if (const std::string shown = TemplateWith(path.substr(last)); !shown.empty()) return fmt::format(" ({})", shown);
  for (const std::string& text : {fmt::format("{}\"", path.substr(before)), fmt::format("\"{}\"", path.substr(last))}) {
    std::vector<std::string> files;
    for (const char* folder : {"documents", "parts", "resources"}) {
      for (const auto& file : std::filesystem::recursive_directory_iterator(ContentFolder() / folder)) {
        const bool isTemplate = file.path().extension() == Template::kEnding;
        const bool isSource = file.is_regular_file() && (isTemplate || folder != std::string_view("resources"));
        if (isSource && ReadFile(file.path()).value_or("").find(text) != std::string::npos)
          files.push_back(NameOfFile(file.path()));
      }
    }
    // More than three files are too many to be a help, so the next text is tried, and in the end
    // nothing is named. The result begins with a space because callers append it to a name.
    if (!files.empty() && files.size() <= kMost) return fmt::format(" ({})", fmt::join(files, ", "));
  }
  return "";
}

/// Confirms what can be confirmed, and then tries whatever else there is.
void TourPlayer::TapSomething() {
  // The eldest that a picker offers.
  if (GameObject* picker = FindActive("AgeGateDialog/Picker")) {
    auto& ages = picker->Require<ui::ScrollViewSnapVertical>();
    ages.SnapToItem(static_cast<int>(ages.Items().size()) - 1);
  }
  std::vector<Robot::Control> controls = FindControls();
  // While a bonus game waits and nothing covers it, only its own controls are candidates. If it
  // has none yet, this turn passes without a tap.
  if (const auto games = OpenBonusGames(); !IsInterrupted() && !games.empty()) {
    std::erase_if(controls, [&games](const Robot::Control& control) {
      return std::ranges::none_of(games, [&](const auto& game) { return control.object->IsBelow(*game); });
    });
    return TapLeastKnown(controls);
  }
  // Whoever hasn't tried yet what a hint points at, such as the card of the first game, does so.
  if (const GameObject* hint = engine->scene.FindDeep("TutorialShroud")) {
    // A hint lies at the same position as its target. Once tried, the control loses this
    // preference, so a hint that stays can't hold the player forever.
    const auto target = std::ranges::find_if(controls, [&](const Robot::Control& control) {
      return control.object->Position().XY() == hint->Position().XY() && experience_[control.path].tries == 0;
    });
    if (target != controls.end()) return TapControl(*target);
  }
  const auto isAnswer = [this](const Robot::Control& control) {
    return control.path.ends_with("/" + answer_) || control.path.ends_with("/Ok");
  };
  const auto answer = std::ranges::find_if(controls, isAnswer);
  const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
  const Ref<GameObject> before = std::exchange(dialog_, dialog ? &dialog->Object() : nullptr);
  if (before != dialog_) answers_ = 0;
  // The first four turns at a dialog belong to the expected answer, and a turn that finds none
  // only waits but counts too. From the fifth on, the least known control is tapped, which also
  // gets past dialogs without such a button.
  const bool mayAnswer = ++answers_ <= kTapsToAnswer;
  if (mayAnswer && answer == controls.end()) return;  // it may still be opening
  if (controls.empty()) return TapAt({1, 1});
  mayAnswer ? TapControl(*answer) : TapLeastKnown(controls);
}

void TourPlayer::TapLeastKnown(const std::vector<Robot::Control>& controls) {
  if (controls.empty()) return;
  // The smallest rank wins. A control with one exit in one try has -1 and beats an untried one
  // with 0, which beats one tapped three times without an exit. The control tapped last is ranked
  // by its tries alone, so a known exit that does nothing this time doesn't get every further tap.
  const auto rank = [this](const Robot::Control& control) {
    const Experience& known = experience_[control.path];
    return known.exits > 0 && control.path != vain_ ? -known.exits / known.tries : known.tries;
  };
  const Robot::Control& control = *std::ranges::min_element(controls, {}, rank);
  // A text field keeps all other touches away until one ends typing.
  if (controls.size() == 1 && control.path == vain_) return vain_.clear(), TapAt({1, 1});
  TapControl(control);
}

void TourPlayer::TapControl(const Robot::Control& control) {
  journal_.Add("tap " + control.path);
  // The notes come before the tap, since `TapAt` already runs a frame in which `Answer` or `Watch`
  // may see its effect. `Reach` later credits `lastTried_` if the tap has led to the goal.
  ++experience_[lastTried_ = control.path].tries;
  vain_ = control.path;
  taps_.NoteTap(*control.object, journal_.Now());
  // Asked before the tap, which may remove the object.
  const bool isText = control.object->GetComponent<ui::InputTextfield>();
  TapAt(control.point);
  if (!isText) return;
  const Json coupons = server.GetWorld().ReadRules("Coupons");
  const bool isCode = !control.path.ends_with("Email");
  engine->scene.System<Input>().Type(isCode ? coupons[0]["Code"].AsText("LANTERN") : "anna@example.com");
}

void TourPlayer::TapAt(Vector2 point) {
  engine->scene.System<Input>().PressFinger(0, point);
  // This frame lets the scene see the finger down. The lift is left to the next frame, which the
  // caller has to run.
  RunFrame();
  engine->scene.System<Input>().LiftFinger(0);
}

// Runs frames until `isDone` holds or the time is up, and returns false for the latter. It taps
// only when something interrupts, when `isThere` is false or while a bonus game waits, so an
// `isThere` that always holds means to stay and wait.
bool TourPlayer::PlayUntil(const Condition& isDone, double seconds, const Condition& isThere) {
  double nextTap = journal_.Now();
  return RunUntil(
      [&] {
        if (isDone()) return true;
        // The HUD arrives last.
        if (Get<ui::IMainController>().IsTransitioning()) {
          // Pushes the next tap back as long as the transition lasts, so the new screen gets one
          // second without taps. The last control may well work there, so `vain_` is forgotten.
          nextTap = journal_.Now() + kSecondsToLook;
          vain_.clear();
        }
        const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
        // A dialog gets three seconds to be read when its name turns up for the first time, and
        // none later.
        if (dialog && !dialog->IsOpening() && read_.insert(dialog->Object().Name()).second)
          nextTap = journal_.Now() + kSecondsToRead;
        if (journal_.Now() < nextTap || taps_.IsWatching()) return false;
        nextTap = journal_.Now() + kSecondsBetweenTaps;
        if (IsInterrupted() || !isThere() || !OpenBonusGames().empty()) TapSomething();
        return false;
      },
      seconds);
}

bool TourPlayer::Reach(const Condition& isThere) {
  const bool isAway = !isThere();
  lastTried_.clear();
  double rest = 0;
  const auto isAtRest = [&] {
    // The goal counts as reached after three seconds at rest on end, about 60 frames of 50
    // milliseconds. A single frame with a dialog sets `rest` back to 0.
    rest = isThere() && IsHome() && !IsInterrupted() ? rest + std::chrono::duration<double>(frameTime).count() : 0;
    // The last control tapped before the arrival gets the credit, and only once, as `exchange`
    // empties `lastTried_`. If the player was at the goal from the start, no tap is credited.
    if (rest > 0 && isAway && !lastTried_.empty()) ++experience_[std::exchange(lastTried_, {})].exits;
    return rest > kSecondsAtRest;
  };
  if (!PlayUntil(isAtRest, kLongestWayToTheLobby, isThere)) return false;
  CheckSizes();
  if (IsInLobby()) Report(checks_.Get<SumCheck>().CheckAtRest(false));
  return true;
}

bool TourPlayer::WaitForSlot(double seconds) {
  const auto canSpin = [this] {
    if (!SlotContext() || IsInterrupted()) return false;
    // A tap before may have left automatic play on, which this button ends while the reels turn.
    if (InSlot<slots::AutomaticPlaysModel>().PlaysAutomatically() && IsIn(slots::SpinState::Spinning))
      Tap("SpinButton", 0);
    return IsIn(slots::SpinState::WaitingForInput);
  };
  return PlayUntil(canSpin, seconds, [this] { return SlotContext() != nullptr; });
}

bool TourPlayer::PlaySpin() {
  const auto start = [this] { return Tap("SpinButton") && WaitFor(slots::SpinState::Spinning, 1); };
  // A menu that covers the button closes with a tap beside it.
  const auto startFromMenu = [&] { return TapAt({1, 1}), start(); };
  // The second wait is the end of the spin; `PlayUntil` plays the bonus games and answers the
  // dialogs that come up in it.
  if (!WaitForSlot() || !(start() || startFromMenu()) || !WaitForSlot()) return false;
  RunFrame();
  RunUntil([this] { return !checks_.Get<ReelCheck>().IsInDoubt(); }, kSecondsAtRest);
  return true;
}

void TourPlayer::OpenGame(const std::string& id) {
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", id));
}

bool TourPlayer::PlayFreely(const std::string& id) {
  Input& input = engine->scene.System<Input>();
  // Runs on every way out of the method, so no finger of the robot stays on the screen afterwards.
  const Subscription endTouches([&] {
    robot_.Reset();
    input.CancelAll();
  });
  plays_.clear();
  // `known` is kept from frame to frame, hence `mutable`. A count above it tells the robot that
  // its touches have made a play. While the robot is busy with a touch, nothing else may tap.
  const auto play = [&, known = 0]() mutable {
    robot_.Update(input);
    if (plays_[id] > known) robot_.NotePlay();
    known = plays_[id];
    if (!robot_.IsIdle()) return false;
    if (IsInterrupted()) {
      TapSomething();
    } else if (IsInLobby()) {
      OpenGame(id);
    } else {
      // The HUD leads elsewhere.
      std::vector<Robot::Control> controls = FindControls();
      std::erase_if(controls, [](const Robot::Control& control) {
        return control.path.find("/GameContext/") == control.path.npos;
      });
      robot_.Act(controls, Robot::Aim::Play);
    }
    return plays_[id] >= kPlays;
  };
  return RunUntil(play, kLongestPlay);
}

bool TourPlayer::TapEverything(const Condition& isThere, const Condition& comeBack) {
  Explorer explorer(tapped_);
  // The inner loop taps what the explorer picks until a tap leads away or nothing is left.
  // `comeBack` then returns to the place, and `continue` jumps to the outer condition, where
  // `StartAgain` decides about another round.
  do {
    while (isThere()) {
      const std::vector<Robot::Control> controls = FindControls();
      const auto control = explorer.Choose(controls);
      if (!control) break;
      ++controls_;
      const size_t before = Gist();
      requests_ = 0;
      TapControl(*control);
      RunFor(kSecondsForAnEffect);
      // A screen that is just opening may have no controls yet, and the comparison below would
      // take that for the result.
      RunUntil([this] { return !FindControls().empty(); }, kSecondsToOpen);
      ReportErrors(control->path);
      CheckSizes();
      // A tap is in doubt when the texts and the paths of the controls are as before and no
      // request has gone out. `doubtful_` lets a path be tapped again for this reason only once.
      const bool isSame = Gist() == before && std::ranges::equal(controls, FindControls(), {}, &Robot::Control::path,
                                                                 &Robot::Control::path);
      if (isSame && requests_ == 0 && doubtful_.insert(control->path).second) TapAgain(*control);
    }
    if (comeBack()) continue;
    Report(fmt::format("There is no way back after a tap on {}{}. {} stays open", lastTried_, FilesWith(lastTried_),
                       DescribeScreen()));
    return false;
  } while (explorer.StartAgain());
  return true;
}

/// What a player reads, without what counts.
size_t TourPlayer::Gist() {
  size_t gist = 0;
  for (const GameObject* root : engine->scene.Roots()) {
    for (const Text* text : root->GetComponentsInChildren<Text>()) {
      std::string letters = text->GetText();
      // "Chips: 120" and "Chips: 95" become the same text, so a running counter doesn't pass for
      // an effect. The creation number tells a view that was built anew from one that has stayed.
      std::erase_if(letters, [](char c) { return '0' <= c && c <= '9'; });
      gist = (gist * 31 + text->Object().CreationNumber()) * 31 + std::hash<std::string>()(letters);
    }
  }
  return gist;
}

/// Only after a while `TapCheck` knows what moves by itself.
void TourPlayer::TapAgain(const Robot::Control& control) {
  for (int tries = 0; tries < kTapsInDoubt; ++tries) {
    // Three rounds of at most 6 and 5 seconds make about 33 in all. It ends early once the control
    // has gone.
    RunFor(kSecondsToWatch);
    const std::vector<Robot::Control> controls = FindControls();
    if (std::ranges::find(controls, control.path, &Robot::Control::path) == controls.end()) return;
    taps_.NoteTap(*control.object, journal_.Now(), true);
    TapAt(control.point);
    RunUntil([this] { return !taps_.IsWatching(); }, kSecondsToOpen);
  }
}

}  // namespace velkor::soak
