/*
 * Plays the whole client against a simulated server in simulated time. Play repeats rounds: it may
 * restart the program, lets the robot act, returns to the lobby and compares there what must agree
 * at rest. Time passes through Frame, which moves the robot, the client and the journal's clock
 * and then runs the checks; the client's requests arrive in Answer meanwhile. A broken rule throws
 * at once, while dead buttons and layout problems are counted and thrown after the last round. Any
 * frame may restart the program, so pointers into it must not be kept across one.
 */
#include "tests/soak/random_run/soak_run.h"

#include "engine/draw/image.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"
#include "ui/widgets/text/input_textfield.h"

#include <functional>
#include <set>

namespace velkor::soak {
namespace {

using namespace std::chrono_literals;

constexpr auto kFrame = 33ms;
constexpr double kSecondsOfExploring = 60, kSecondsOfPlaying = 150;
constexpr double kSecondsWithoutFaultsAtTheEnd = 120;
constexpr double kLongestWaitForAControl = 60;
constexpr double kLongestWaitWithTimeouts = 120;  // some timeouts are 30 seconds, and several can follow each other
constexpr double kSecondsBeforeGivingUp = 180;
constexpr double kLongestWayToTheLobby = 900;  // free spins and bonus games have to end first
constexpr double kSecondsToSettle = 10;
constexpr double kSecondsToLookAround = 2;  // on a new screen
constexpr double kSecondsToWatchSpin = 30;

// Falls back from the action's id to its system type and then to the name of the enum value. The
// first two results point into `screen` and are valid only as long as it is.
std::string_view NameOf(const sequencer::EventAction& screen) {
  if (!screen.actionId.empty()) return screen.actionId;
  return screen.systemType.empty() ? EnumName(screen.system) : screen.systemType;
}

}  // namespace

// The robot, the network and the outcomes draw from generators with seeds of their own, so an
// extra draw in one doesn't by itself shift the others. The callbacks set below keep `this`, so
// the object must stay where it is.
SoakRun::SoakRun(SoakOptions options)
    : options_(std::move(options)),
      random_(options_.seed),
      journal_(options_.isVerbose),
      client_({.content = content_.Folder(), .seed = options_.seed}),
      outcomes_(options_.seed + 3, client_.server, journal_),
      network_(options_.seed + 1, client_.server, journal_, outcomes_, sums_),
      robot_(options_.seed + 2, journal_, outcomes_.CouponCodes()),
      clientCheck_(options_, client_, network_, journal_) {
  Random::SeedAll(options_.seed);
  client_.skipsAnimations = false;
  client_.showsLobbyPrompts = true;
  client_.OfferQuestCampaign();
  client_.showsOnboarding = true;
  client_.edition = options_.edition;
  client_.language = options_.language;
  client_.window = options_.window;
  client_.isMaximized = options_.seed % 2 == 0;
  client_.start = [this](startup::Program& program) {
    program.GetDevice().SetOnline(true);  // whatever this machine's network does
    client_.engine->textures.SimulateDecoding([this] { return random_.Between(0.f, 0.5f); });
    program.Start();
  };
  client_.interceptor = [this](const server::HttpRequest& request) { return Answer(request); };
  // A server on this machine would count as reachable without a network.
  client_.configure = [](AppConfig& config) { config.networkEndpoint = "https://server.invalid/"; };
  if (!options_.failingRoute.empty()) {
    // Only a device that knows a manifest already can do without a new one.
    const bool isFromTheStart = options_.failingRoute != "POST yendra/manifest" && random_.Between(0, 1) == 0;
    // With 0 the route fails from its first request on; otherwise one to five requests succeed
    // first.
    network_.FailRoute(options_.failingRoute, isFromTheStart ? 0 : random_.Between(1, 5));
  }
}

// The effects are noted before the network answers, so a request counts as the result of a tap
// even if its reply is lost.
server::HttpReply SoakRun::Answer(const server::HttpRequest& request) {
  const bool isRoutine = request.path.starts_with("analytics/") || request.path.ends_with("heartbeat");
  if (request.method == "POST" && !isRoutine && dialog_.empty()) robot_.NotePlay();
  // Routine requests also go out when nobody touches anything, so they can't show that a tap did
  // something.
  if (!isRoutine) taps_.NoteEffect();
  effects_.NoteEffect(request.path);
  return network_.Answer(request);
}

void SoakRun::Play() {
  const auto plant = [this] {
    PlantBug(options_.plant, client_, whileRunning_, [this](double seconds) { Wait(seconds); });
  };
  const double end = options_.minutes * 60;
  Start();
  // The first round is played even if the time is already up.
  for (int round = 0; round == 0 || journal_.Now() < end; ++round) {
    // Most players come back another day. After that only faults restart the program: leaks show in a long run.
    if (round >= 1 && round <= 2 && random_.Between(0, 3) != 0) Start();
    // The last two minutes are free of faults, so that the client can recover before the run ends:
    // a run of ten minutes has its last faults planned for second 480.
    const double faultsEnd = end - kSecondsWithoutFaultsAtTheEnd;
    const bool hasFaults = options_.hasFaults && journal_.Now() < faultsEnd;
    // A latest end of 0 lies in the past, which PlayRound raises to its minimum, so the first
    // round takes 60 seconds.
    PlayRound(hasFaults, round == 0 ? 0 : hasFaults ? faultsEnd : end);
    // These three are planted in the lobby, just before the checks at rest. The others come
    // earlier, so that the way back also runs into them.
    const bool isForLobby =
        options_.plant == Plant::Claim || options_.plant == Plant::Sum || options_.plant == Plant::Button;
    if (!isForLobby) plant();
    ReturnToLobby();
    if (isForLobby) plant();
    for (const Problem& problem : sums_.CheckAtRest(network_.HasCorruptedADocument())) Report(problem);
    clientCheck_.CheckAtRest([this] { Frame(); });
  }
  // Thrown only here, so that one run lists all such problems and not just the first.
  if (layoutProblems_ > 0) throw Violation(fmt::format("The layout has {} problems.", layoutProblems_));
  if (deadButtons_ > 0) throw Violation(fmt::format("{} buttons did nothing.", deadButtons_));
}

void SoakRun::Start() {
  journal_.Add("starting the program");
  // These subscriptions belong to the old program and have to end before it does.
  whileRunning_ = {};
  client_.StopProgram();
  sums_.NoteInterruption();
  // The account may only change while the client is stopped, so this stands between stopping and
  // starting. Without a known account there is nothing to advance.
  if (server::Account* account = client_.server.GetWorld().accounts.Find(clientCheck_.AccountId())) {
    outcomes_.AdvancePlayer(*account);
    if (random_.Between(0, 1) == 0) client_.clock.Advance(std::chrono::hours(random_.Between(1, 30)));
  }
  client_.StartProgram();
  // Mostly the program just runs on when the robot quits it: leaks only show in a long run.
  whileRunning_ += client_.program->GetDevice().Quitting().AddListener([this] {
    const bool isBooting = !client_.Get<ui::IMainController>().GetCurrentAction();
    if (isBooting) client_.clock.Advance(24h);  // the age gate's lockout ends meanwhile
    // Only a note for the end of Frame: a restart in here would destroy the program that is just
    // calling this listener. A program that quits while booting is always restarted, a later one
    // in one case of four.
    hasQuit_ = isBooting || random_.Between(0, 3) == 0;
  });
  robot_.Reset();
  hasQuit_ = false;
  lastControlSeen_ = journal_.Now();
  clientCheck_.NoteStart();
  ++starts_;
}

void SoakRun::Frame(std::chrono::milliseconds length) {
  // The device has to know about an outage before the client moves, or the client would act on the
  // state of the frame before.
  client_.program->GetDevice().SetOnline(!network_.IsOffline());
  if (robot_.IsTouching()) network_.NoteTouch();
  robot_.Update(client_.engine->scene.System<Input>());
  // The journal's clock follows after the client, so requests sent during this step still see the
  // time of the previous frame.
  client_.Advance(length);
  journal_.Advance(std::chrono::duration<double>(length).count());
  clientCheck_.CheckLog();
  // The network only records a double charge. Thrown here, the exception doesn't have to pass
  // through the client's own code.
  if (!network_.DoubleCharge().empty()) throw Violation(network_.DoubleCharge());
  // Comes before the checks, because Report prints the names of the screen and the dialog that are
  // noted here.
  NoteWhatIsShown();
  Check();
  if (standstill_.WaitsForPanel() && robot_.IsIdle()) robot_.PressBack();
  if (standstill_.HasChanged()) effects_.NoteChange();
  effects_.Update(robot_.Actions(), journal_.Now());
  // Has to be last, since everything above uses the program that this replaces.
  if (hasQuit_) Start();
}

void SoakRun::Check() {
  // The exchange stores the new count and returns the old one: going from 3 to 5 faults gives 3 <
  // 5 once, and 5 < 5 in the next frame.
  const bool hasNewFault = std::exchange(faults_, network_.Faults()) < network_.Faults();
  // The time starts at -1 for "nothing withheld yet". The lower bound of 0 keeps that from
  // counting as a recent delay during the first 120 seconds.
  if (hasNewFault || network_.LastWithheld() >= std::max(0., journal_.Now() - kLongestWaitWithTimeouts))
    standstill_.NoteDelay(journal_.Now());
  // Taking the list also empties it, so an opened address counts as an effect only once.
  if (!std::exchange(client_.openedAddresses, {}).empty()) taps_.NoteEffect();
  const bool hasFaults = options_.hasFaults || !options_.failingRoute.empty();
  const CheckedFrame frame{client_.program->Root(), client_.engine->scene, journal_.Now(), hasFaults,
                           options_.window.has_value()};
  for (const Problem& problem : checks_.Update(frame)) Report(problem);
}

void SoakRun::Report(const Problem& problem) {
  switch (problem.kind) {
    case Problem::Kind::Rule:
      throw Violation(problem.what);
    case Problem::Kind::Button:
      fmt::print("button {}: {}{} {} {}\n", ++deadButtons_, screen_, dialog_, problem.object, problem.what);
      break;
    case Problem::Kind::Layout:
      fmt::print("layout {}: {}{} {} {}\n", ++layoutProblems_, screen_, dialog_, problem.object, problem.what);
      // The window for screenshots has the shape of landscape games.
      if (!options_.images.empty() && !client_.isUpright)
        SaveScreenshot(options_.images / fmt::format("{}.png", layoutProblems_));
      break;
  }
}

void SoakRun::Frame() { Frame(kFrame); }

void SoakRun::Wait(double seconds) {
  // Stops at the first frame that reaches the end, so a wait of one second takes 31 frames of 33
  // ms. A check may throw in any of them.
  for (const double end = journal_.Now() + seconds; journal_.Now() < end;) Frame();
}

/// Left alone, the robot would hardly ever scroll as far as an adult's age.
void SoakRun::SometimesChooseAnAdultAge() {
  constexpr int kAdultItem = 30;
  const ui::IActiveDialog* dialog = client_.Get<ui::IDialogQueueManager>().CurrentDialog();
  auto* picker = dialog && dialog_ == "AgeGateDialog"
                     ? dialog->Object().GetComponentInChildren<ui::ScrollViewSnapVertical>()
                     : nullptr;
  if (picker && random_.Between(0, 2) == 0) picker->SnapToItem(kAdultItem);
}

bool SoakRun::StartAgainOnce() {
  // Only a corrupted document excuses being stuck, and only in these two dialogs. PlayRound and
  // ReturnToLobby each clear the flag, so every such phase gets one restart; after that the caller
  // reports the violation.
  const bool isStuck =
      network_.HasCorruptedADocument() && (dialog_ == "AgeGateDialog" || dialog_ == "TermsDialog") && !hasStartedAgain_;
  if (!isStuck) return false;
  hasStartedAgain_ = true;
  Start();
  return true;
}

std::vector<Robot::Control> SoakRun::FindControls() {
  SometimesChooseAnAdultAge();
  std::vector<Robot::Control> controls = Robot::FindControls(client_.engine->scene);
  // Pressing the shroud plays frames, but the list stays empty for this call; the next one looks
  // again.
  if (controls.empty()) PressShroud();
  // A text field can keep all other touches away until one beside it ends typing.
  if (controls.size() == 1 && controls.front().object->GetComponent<ui::InputTextfield>())
    controls.push_back({"beside the field", {1, 1}});
  if (!controls.empty()) lastControlSeen_ = journal_.Now();
  effects_.NoteControls(controls);
  // A reply withheld since the last control was seen allows for timeouts. With a control last seen
  // at second 100, the limit is passed after second 160, or after 220 if a reply was withheld at
  // 110.
  const double limit = network_.LastWithheld() >= lastControlSeen_ ? kLongestWaitWithTimeouts : kLongestWaitForAControl;
  if (journal_.Now() - lastControlSeen_ > limit) {
    // Nothing found so far belongs to the new program, so the caller gets an empty list.
    if (StartAgainOnce()) return {};
    throw Violation(fmt::format("The player has had nothing to do for {} seconds.", limit));
  }
  if (effects_.AreMissing()) TryEachOf(controls);
  return controls;
}

/// The robot may just have missed the right one.
void SoakRun::TryEachOf(const std::vector<Robot::Control>& controls) {
  journal_.Add("trying each control");
  for (const Robot::Control& control : controls) {
    robot_.Tap(control);
    // Gives a request or a change on the screen time to follow before the next control is tried.
    Wait(1);
    effects_.NoteControls(Robot::FindControls(client_.engine->scene));
    Frame();
    if (!effects_.AreMissing()) return;
  }
  if (!StartAgainOnce()) throw Violation("Nothing that the player does has any effect.");
}

void SoakRun::PlayRound(bool hasFaults, double latestEnd) {
  // With many faults the robot doesn't get far into anything.
  static const std::vector kFaultPercents{3, 8, 20};
  const int faultPercent = hasFaults ? random_.Pick(kFaultPercents) : 0;
  const bool hasOneGame = !options_.game.empty();
  // The draw comes first, so it takes place even when a fixed game makes its result irrelevant.
  const bool staysInGame = random_.Between(0, 2) != 0 || hasOneGame;
  // At 400 with a latest end of 480 the round lasts 80 seconds. At 470 it still lasts 60, so it
  // can run past that end.
  const double seconds = staysInGame ? std::clamp(latestEnd - journal_.Now(), kSecondsOfExploring, kSecondsOfPlaying)
                                     : kSecondsOfExploring;
  network_.SetFaultPercent(faultPercent);
  isImpatient_ = options_.isImpatient || random_.Between(0, 2) == 0;
  network_.SetSlow(isImpatient_);
  hasStartedAgain_ = false;
  if (staysInGame && !hasOneGame && IsInLobby()) robot_.PlanSwipes(8);
  // The frame is the loop's step, so each `continue` below still lets time pass.
  for (const double end = journal_.Now() + seconds; journal_.Now() < end; Frame()) {
    if (hasFaults) DisturbDevice(faultPercent);
    using enum Robot::Aim;
    const Robot::Aim aim = !staysInGame || !dialog_.empty() ? Explore : IsInLobby() ? FindGame : Play;
    // The watch ends early when the spin is over or a dialog opens, because either gives the robot
    // something to do.
    const bool isWatchingSpin = journal_.Now() < watchesUntil_ && standstill_.IsPlaying() && dialog_.empty();
    const bool isInBurst = journal_.Now() < burstEnds_;
    if (isImpatient_ && (isInBurst || !isWatchingSpin) && TapInHaste(aim)) continue;
    if (!robot_.IsIdle() || taps_.IsWatching() || isWatchingSpin) continue;
    const std::vector<Robot::Control> controls = FindControls();
    // A corrupted document can leave a dialog without buttons.
    if (options_.hasFaults && !dialog_.empty() && journal_.Now() - lastControlSeen_ > kSecondsToSettle &&
        random_.Between(0, 1) == 0) {
      // No control has appeared for ten seconds here, so the back key is tried in about half of
      // the passes.
      robot_.PressBack();
      continue;
    }
    if (hasOneGame && !controls.empty() && OpenGame()) continue;
    if (TryToOpenDuringSpin(controls)) continue;
    robot_.Act(controls, aim);
    // Hands the tap to the watcher, which keeps the robot from acting above until it has seen an
    // effect or given up.
    if (const auto tapped = robot_.TakeTapped()) taps_.NoteTap(*tapped, journal_.Now());
  }
  // The way back to the lobby must start without haste, delays or faults.
  isImpatient_ = false;
  network_.SetSlow(false);
  network_.SetFaultPercent(0);
}

bool SoakRun::TapInHaste(Robot::Aim aim) {
  constexpr double kSecondsBetweenLooks = 0.1, kSecondsOfBurst = 0.5;
  // With taps this close together an effect can't be assigned to one of them, so no tap stays
  // under watch.
  taps_.NoteEffect();
  const bool isInBurst = journal_.Now() < burstEnds_;
  // Within a burst the next tap only waits for the robot to be idle; outside one there are 0.1
  // seconds between looks. Returning true during a burst keeps PlayRound from acting in its calmer
  // way.
  if (robot_.IsTouching() || (isInBurst ? !robot_.IsIdle() : journal_.Now() < nextLook_)) return isInBurst;
  nextLook_ = journal_.Now() + kSecondsBetweenLooks;
  const std::vector<Robot::Control> controls = Robot::FindControls(client_.engine->scene);
  std::set<std::string> before = std::exchange(inView_, {});
  // Outside a burst only what appeared since the last look counts as new. During a burst the set
  // grows, so controls that came at its beginning remain candidates.
  if (!isInBurst) new_.clear();
  std::vector<Robot::Control> latest;
  for (const Robot::Control& control : controls) {
    inView_.insert(control.path);
    if (!before.contains(control.path)) new_.insert(control.path);
    if (new_.contains(control.path)) latest.push_back(control);
  }
  if (!controls.empty()) lastControlSeen_ = journal_.Now();
  // A burst starts only when something new has appeared, and then in half of the cases. Once it
  // runs, old controls will do if no new one is left.
  if (controls.empty() || (!isInBurst && (latest.empty() || random_.Between(0, 1) == 0))) return isInBurst;
  // Set once at the start, so the taps of a burst don't prolong it.
  if (!isInBurst) burstEnds_ = journal_.Now() + kSecondsOfBurst;
  watchesUntil_ = journal_.Now() + kSecondsToWatchSpin;
  robot_.TapQuickly(robot_.Choose(latest.empty() ? controls : latest, aim));
  return true;
}

/// A panel, a drawer or a dialog, for example. Then it only watches, because the next tap might close that.
bool SoakRun::TryToOpenDuringSpin(const std::vector<Robot::Control>& controls) {
  if (!standstill_.IsPlaying() || !dialog_.empty() || controls.empty() || random_.Between(0, 3) != 0) return false;
  robot_.Tap(robot_.Choose(controls));
  watchesUntil_ = journal_.Now() + kSecondsToWatchSpin;
  return true;
}

void SoakRun::DisturbDevice(int faultPercent) {
  // One roll per pass, and `faultPercent` must not be 0. At 20 percent the roll has 10,001 values,
  // of which 32 disturb something, about once in ten seconds; at 3 percent it is about once in 70.
  const int roll = random_.Between(0, 200'000 / faultPercent);
  if (roll < 2) {
    journal_.Add("killing the program");
    Start();
  } else if (roll < 6) {
    const std::chrono::seconds away(random_.Between(2, 1200));
    journal_.Add(fmt::format("in the background for {} s", away.count()));
    // Touches end before the pause, or a finger would still be down after the return.
    client_.engine->scene.System<Input>().CancelAll();
    client_.program->GetDevice().SetPaused(true);
    // Only the client's clock moves on. The journal's stands still, so the time away doesn't count
    // towards the limits on waiting.
    client_.clock.Advance(away);
    client_.program->GetDevice().SetPaused(false);
  } else if (roll < 8) {
    network_.GoOffline(random_.Between(5, 40));
  } else if (roll < 32) {
    journal_.Add("a long frame");
    Frame(std::chrono::milliseconds(random_.Between(200, 3000)));
    sums_.NoteInterruption();
  }
}

bool SoakRun::IsInLobby() {
  const sequencer::EventAction* current = client_.Get<ui::IMainController>().GetCurrentAction();
  if (!current || client_.Get<ui::IMainController>().IsTransitioning()) return false;
  const auto home =
      client_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Home);
  // Only the system is compared, so any action of the lobby's system counts as the lobby.
  return current->system == home.system;
}

bool SoakRun::OpenGame() {
  const auto& main = client_.Get<ui::IMainController>();
  const bool isBusy = !main.GetCurrentAction() || journal_.Now() < lastTransition_ + kSecondsToLookAround ||
                      !client_.Get<ui::IDialogQueueManager>().AreDialogsFinished() ||
                      client_.Get<ui::ViewLockerManager>().IsLocked();
  // False means that nothing was opened, either because the client is busy or because the game is
  // already open, and PlayRound goes on with the robot.
  if (isBusy) return false;
  const auto open = client_.Get<sequencer::GameManifestModel>().GetFromConfigId(*main.GetCurrentAction());
  if (open && open->id == options_.game) return false;
  journal_.Add("opening " + options_.game);
  client_.Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Game, "", options_.game));
  return true;
}

/// As a player would: mostly with the back key, and with a tap where that doesn't help.
void SoakRun::ReturnToLobby() {
  journal_.Add("returning to the lobby");
  taps_.NoteEffect();  // from now on it also taps in quick succession
  hasStartedAgain_ = false;
  outcomes_.SetForcesSpins(false);
  // Restores the forcing when the function is left, also by a violation.
  const Subscription forceAgain([this] { outcomes_.SetForcesSpins(true); });
  const double deadline = journal_.Now() + kLongestWayToTheLobby;
  double busyUntil = journal_.Now();
  constexpr int kMostWaits = 20;
  int waits = 0;
  const double giveUp = journal_.Now() + kSecondsBeforeGivingUp;
  for (;; Frame()) {
    // True in every frame after 180 seconds, but the flag in StartAgainOnce allows a single
    // restart. The deadline of 900 seconds stays as it was.
    if (journal_.Now() > giveUp) StartAgainOnce();
    const bool isHome = IsInLobby() && client_.Get<ui::IDialogQueueManager>().AreDialogsFinished();
    const bool isFree = isHome && robot_.IsIdle() && !client_.Get<ui::ViewLockerManager>().IsLocked();
    if (isFree && (tutorial_.empty() || !PressShroud())) {
      // The lobby has to stay free for ten seconds in a row, as anything that comes up moves
      // `busyUntil` forward again.
      if (journal_.Now() < busyUntil + kSecondsToSettle) continue;
      break;  // and nothing has come in the last frame
    }
    busyUntil = journal_.Now();
    if (busyUntil > deadline) throw Violation("The lobby can't be reached, or stays locked.");
    if (!robot_.IsIdle()) continue;
    const std::vector<Robot::Control> controls = FindControls();
    // It may have tried each of them.
    busyUntil = journal_.Now();
    // The count covers the whole way back and isn't reset: after 19 waits of a second, a lobby
    // that is still locked gets taps and the back key as well.
    if (isHome && ++waits < kMostWaits) {  // for a lock to end
      Wait(1);
    } else if (random_.Between(1, 3) == 1 && !controls.empty()) {
      robot_.Tap(robot_.Choose(controls));
    } else {
      robot_.PressBack();
    }
  }
  // Nobody looked for controls while the lobby settled, and that time must not count against the
  // next round.
  lastControlSeen_ = journal_.Now();
}

void SoakRun::NoteWhatIsShown() {
  const auto note = [this](std::string& last, std::string_view kind, std::string_view name) {
    // Only changes go further. An empty name, when something closes, is a change too, but the
    // journal doesn't list it.
    if (name == last) return;
    last = name;
    effects_.NoteChange();
    if (!name.empty()) journal_.AddReached(kind, name);
  };
  const auto& main = client_.Get<ui::IMainController>();
  const sequencer::EventAction* action = main.IsTransitioning() ? nullptr : main.GetCurrentAction();
  if (!action && !screen_.empty()) robot_.NoteChangeOfScreen();
  // Moves along while there is no screen, so afterwards it holds the end of the transition, from
  // which OpenGame counts.
  if (!action) lastTransition_ = journal_.Now();
  note(screen_, "screen", action ? NameOf(*action) : "");
  const ui::IActiveDialog* dialog = client_.Get<ui::IDialogQueueManager>().CurrentDialog();
  // `dialog_` still has the name from the last frame, so this has to come before it is updated
  // below. It fires when a dialog opens where none was, not when one replaces another.
  if (dialog && dialog_.empty()) robot_.NoteDialog();
  // Those of a higher priority may be what the transition waits for.
  if (dialog && dialog->Action() && !dialog->Action()->Param("Priority") && !dialog->IsClosing() &&
      main.IsTransitioning() && client_.Get<ui::IViewManager>().ArrivedAtLobbyOnce())
    throw Violation(fmt::format("{} is open over the loading screen.", dialog->Object().Name()));
  note(dialog_, "dialog", dialog ? std::string_view(dialog->Object().Name()) : "");
  const auto* message = dynamic_cast<const ui::Dialog*>(dialog);
  note(message_, "message", message ? message->GetTitleKey() : "");
  if (!options_.failingRoute.empty()) CheckMessage();
  note(tutorial_, "tutorial", client_.Get<ui::ISlotsTutorialManager>().IsShroudActive() ? "shroud" : "");
}

/// One service that fails must not take the player out of the game.
void SoakRun::CheckMessage() const {
  // Only these titles count as the end of play. Other messages are allowed, since a failing
  // service may well lead to one.
  static const std::set<std::string, std::less<>> kEndsOfPlay{
      "DIALOG/CONNECTION_ERROR_TITLE",   "DIALOG/CONNECTION_TIMEOUT_TITLE", "DIALOG/CONNECTION_MISSING_TITLE",
      "DIALOG/SERVER_MAINTENANCE_TITLE", "DIALOG/GENERIC_ERROR_TITLE",      "DIALOG/GENERIC_RESTART_TITLE",
      "DIALOG/ASSET_ERROR_TITLE"};
  // A slot can't go on without its own state, and offers to open again.
  if (message_ == "DIALOG/GENERIC_RESTART_TITLE" && options_.failingRoute.starts_with("GET Velkor/")) return;
  if (kEndsOfPlay.contains(message_)) throw Violation(fmt::format("The game ends with {}.", message_));
}

/// A press anywhere ends a tutorial's shroud.
bool SoakRun::PressShroud() {
  if (!client_.engine->scene.FindDeep("TutorialShroud")) return false;
  journal_.Add("press on the shroud");
  client_.engine->scene.System<Input>().PressFinger(0, {1, 1});
  // The finger stays down for one frame, so that the client sees the press before it is cancelled.
  Frame();
  client_.engine->scene.System<Input>().CancelFinger(0);
  Wait(3);
  return true;
}

void SoakRun::PrintSummary(double realSeconds) const {
  for (const auto& [name, count] : journal_.Reached()) fmt::print("reached {} ({} times)\n", name, count);
  // The speed is simulated time over real time: an hour played in one minute prints as 60.
  fmt::print("seed {}: {:.1f} minutes at {:.0f} times real time, {} spins, {} starts, {} faults, fingerprint {:08x}\n",
             options_.seed, journal_.Now() / 60, journal_.Now() / realSeconds, outcomes_.Spins(), starts_,
             network_.Faults(), journal_.Fingerprint());
  if (!options_.failingRoute.empty())
    fmt::print("failing route {}: {}\n", options_.failingRoute, network_.DescribeRouteFailure());
}

void SoakRun::PrintState() {
  fmt::print("The last actions and requests of seed {}:\n", options_.seed);
  journal_.Print();
  // There is no program if the run failed between stopping the old one and starting the next.
  if (client_.program) {
    if (const ui::IActiveDialog* dialog = client_.Get<ui::IDialogQueueManager>().CurrentDialog()) {
      fmt::print("{} is {}.\n", dialog->Object().Path(),
                 dialog->IsOpening()   ? "opening"
                 : dialog->IsClosing() ? "closing"
                                       : "open");
    }
    std::vector<std::string_view> holders;
    for (const auto holder : client_.Get<ui::ViewLockerManager>().Holders()) holders.push_back(EnumName(holder));
    fmt::print("The UI lock is held by: {}\n", holders.empty() ? "nobody" : fmt::to_string(fmt::join(holders, ", ")));
  }
  // Output that is still in the buffer would be lost if the process ended abnormally after this.
  std::fflush(stdout);
}

void SoakRun::SaveScreenshot(const std::filesystem::path& file) { SavePng(client_.engine->TakeScreenshot(), file); }

}  // namespace velkor::soak
