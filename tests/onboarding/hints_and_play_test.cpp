// Hints and play never wait for each other: see "Who may open now" in `src/ui/README.md`.

#include "games/slots/model/basic_slots_model.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "server/quests/quest_engine.h"
#include "server/saga/journey.h"
#include "tests/onboarding/onboarding_fixture.h"
#include "ui/dialogs/interruptions.h"

#include <set>
#include <utility>

namespace velkor::onboarding {
namespace {

/// With what the player answers a hint or a panel.
enum class Answer { SpinButton, BackKey, Target };
// Gives `EnumName` the names that the failure messages print.
ENUM_NAMES(Answer, SpinButton, BackKey, Target)

struct HintsAndPlayTest : OnboardingTest {
  // Longer frames keep the many simulated minutes affordable: the 300 seconds of `GetsToNextSpin`
  // take 1500 of them.
  HintsAndPlayTest() { frameTime = std::chrono::milliseconds(200); }

  /// One step of each kind that the content has, and the same as a step of the guided start, which locks the screen.
  /// A target that no slot has is replaced.
  std::vector<Json> Hints() const {
    std::vector<Json> hints;
    std::set<std::string> kinds;
    for (const auto& [id, event] : content["TutorialEvents"].Members()) {
      for (Json hint : event["TutorialEventMappings"].Items()) {
        if (!hint["Alpha"]) continue;  // a dialog
        if (hint["TargetId"].AsText("") != "SpinButton") hint.Set("TargetId", "BetPlusButton");
        // Each hint is taken as it is and once more as a locking one. If it locks by itself, both
        // rounds give the same kind and the set drops the second.
        for (const bool locks : {hint["LockInterface"].AsBool(false), true}) {
          // A locking step never allows an early exit, whatever the content says.
          hint.Set("LockInterface", locks).Set("AllowEarlyExit", !locks && hint["AllowEarlyExit"].AsBool(false));
          // The key holds just what makes hints behave differently. An unlocked hint with an Alpha
          // of 0.5, no mask targets and an early exit gives "false true 0 true false", its locking
          // twin "true true 0 false false".
          const std::string kind =
              fmt::format("{} {} {} {} {}", locks, hint["Alpha"].AsDouble() > 0, hint["MaskTargets"].Size(),
                          hint["AllowEarlyExit"].AsBool(), hint["AllowShroudInLunetDialog"].AsBool(false));
          if (kinds.insert(kind).second) hints.push_back(hint);
        }
      }
    }
    return hints;
  }

  /// Opens the slot with a challenge of two minutes. A guided player meets the hint after each spin.
  void Start(const Json& hint, server::Account& account) {
    // The lock decides about the whole run: a locking hint comes from the survey's steps at level
    // 1, any other is opened by the test at level 20.
    isGuided = hint["LockInterface"].AsBool();
    Json events = content["TutorialEvents"], steps = Json::Array();
    events.Set("Hint", Json::Object({{"Name", "Hint"}, {"TutorialEventMappings", Json::Array({hint})}}));
    // A step for each of the first 100 spins, far more than the states need, so a guided player
    // doesn't run out of hints.
    for (int spin = 0; spin < 100; ++spin)
      steps.Append(Json::Object({{"TutorialEventId", "Hint"}, {"SpinNumber", spin}}));
    documents.edited["TutorialMeta"] = Json(content).Set("TutorialEvents", events);
    documents.edited["TutorialSurvey"] = Json::Object({{"SlotGameId", game}, {"Steps", steps}});

    // The account is changed while no client runs, so the next start loads it in its new state.
    StopProgram();
    account.level = isGuided ? 1 : 20;  // which has boosters
    account.balances["Experience"] = 0;
    account.balances["Credits"] = 1'000'000'000;
    server::Player player{server.GetWorld(), account};
    // 500 spins are out of reach here, so the challenge can end only by its time, which the first
    // state lets run out.
    server::StartChallenge(player, {"z1", "z1_n1", "d1"}, Read<server::ChallengeRules>(Json::Parse(R"({
      "Duration": "00:02:00", "Tasks": [{"TaskId": "t1", "Type": "Spin", "Goal": 500}]})")));
    const std::string slot = "SlotMachines/" + game;
    // The account is shared by all hints, and the last state of the one before may have left free
    // spins. Two are kept: enough to open the slot in the middle of them, and soon over.
    Json saved = player.Load<Json>(slot), machine = saved["Machine"], freeSpins = machine["FreeSpins"];
    if (freeSpins) player.Store(slot, saved.Set("Machine", machine.Set("FreeSpins", freeSpins.Set("Remaining", 2))));
    StartProgram();
    if (isGuided) ASSERT_TRUE(TapInDialog("TutorialSurveyDialog/Ok"));
    ASSERT_TRUE(EnterSlot());
  }
  // Opens the hint for an unguided player; a guided one gets it from the survey's steps. A hint
  // that doesn't appear isn't a failure yet, because something else may rightly be open; the test
  // checks the count at the end.
  void OpenHint() {
    if (!isGuided) {
      Get<sequencer::IActionRouter>().StartAction(
          sequencer::EventAction(sequencer::EventActionSystem::Tutorial, "StartTutorialEvent", "Hint"));
    }
    numShown += Shows("TutorialShroud", 10);
  }

  // Takes a rise of the server's experience as proof of a paid spin, so neither turning reels nor
  // free spins count. The player presses at every third frame, as long as nothing has changed, and
  // has 300 seconds; after that the message tells what the slot, the dialogs and the hint were
  // doing.
  testing::AssertionResult GetsToNextSpin(Answer answer, std::string_view target) {
    const auto experience = [&] { return ServerAccount().balances["Experience"]; };  // which free spins don't bring
    const auto isNext = [&, before = experience()] {
      if (frames % 3 == 0 && experience() == before) Press(answer, target);
      return experience() != before;
    };
    if (RunUntil(isNext, 300)) return testing::AssertionSuccess();
    const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    return testing::AssertionFailure() << "The slot stays in "
                                       << (SlotContext() ? EnumName(InSlot<slots::BasicSlotsModel>().CurrentSpinState())
                                                         : "the lobby")
                                       << ", with the dialog " << (dialog ? dialog->Object().Name() : "(none)")
                                       << (FindActive("TutorialShroud") ? " and the hint." : " and no hint.");
  }
  // One attempt to get on, chosen anew from what is on the screen. A dialog gets its Ok, or the
  // back key if it has none that can be tapped. Without a dialog the player taps the hint's
  // target, but only if that is the answer and a hint is there, and otherwise the spin button.
  void Press(Answer answer, std::string_view target) {
    TouchBonusGame();
    const ui::IActiveDialog* dialog = Get<ui::IDialogQueueManager>().CurrentDialog();
    const bool isOpen = dialog || Get<ui::Interruptions>().IsAnythingOpen();
    if (answer == Answer::BackKey && isOpen) return PressBackKey();  // otherwise it would leave the slot
    if (dialog) {
      if (!Tap(dialog->Object().Name() + "/Ok", 0)) PressBackKey();
    } else if (!Tap(answer == Answer::Target && FindActive("TutorialShroud") ? target : "SpinButton", 0)) {
      TapNothing();  // but what covers the button
    }
  }

  // Constant, so each `Start` builds its documents from the same content.
  const Json content = server::ContentDocuments::Read("content").byId.At("TutorialMeta").json;
  bool isGuided = false;
  int numShown = 0;  // hints
};

TEST_F(HintsAndPlayTest, APlayerWhoAnswersGetsToTheNextSpin) {
  struct State {
    const char *name, *outcome, *tapped = "";  // while the reels turn
    std::chrono::minutes away{0};              // before the player answers the hint
  };
  // The order matters: the two minutes away belong to the first state, while the challenge that
  // `Start` began is still running, and the free spins come last, to be left over for the next
  // hint.
  constexpr State kStates[] = {
      {"the end of a challenge", "NoWin", "", std::chrono::minutes(2)},
      {"a win that waits for a panel", "BigWin", "Boosters/Toggle"},
      {"automatic play", "NoWin", "TurboButton"},
      {"a bonus game", "FoxHollowHalfWay", "SagaWidget/Tasks"},
      {"a new level", "NoWin"},
      {"a slow reply", "SlowReply"},
      {"free spins", "FreeSpins"},  // which are left when the next hint's slot opens
  };
  StartProgram();
  ASSERT_TRUE(Shows("TutorialSurveyDialog"));
  // Stays valid over the restarts, since the server lives on while the client's program is
  // replaced.
  server::Account& account = ServerAccount();

  int turn = 0;
  for (const Json& hint : Hints()) {
    SCOPED_TRACE(hint.ToText());
    Start(hint, account);
    OpenHint();
    std::string_view now = "the opened slot";
    for (const State& next : kStates) {
      // `turn` runs on from hint to hint. Seven states and three answers shift by one each time,
      // so after three unguided hints each state has met every answer. A new answer needs this 3
      // changed.
      const Answer answer = isGuided ? Answer::SpinButton : Answer(++turn % 3);
      if (next.name == std::string_view("a new level"))
        account.balances["LevelIndexPoint"] = server.GetWorld().levels.At(account.level).points - 1;
      Force({next.outcome});
      const testing::AssertionResult goesOn = GetsToNextSpin(answer, hint["TargetId"].AsText());
      EXPECT_TRUE(goesOn) << "after " << now << ", by " << EnumName(answer);
      // A slot that is stuck would fail the remaining states for the same reason.
      if (!goesOn) break;
      now = next.name;
      if (*next.tapped) EXPECT_TRUE(isGuided || Tap(next.tapped)) << "Only a guided player can't.";
      OpenHint();
      // Time passes after the hint has opened, so the challenge ends behind it.
      clock.Advance(next.away);
    }
    // Of up to eight tries per hint at least two must have shown it; otherwise the spins above
    // would prove nothing about hints. The exchange sets the count back for the next one.
    EXPECT_GE(std::exchange(numShown, 0), 2) << "It hardly ever opens.";
  }
}

}  // namespace
}  // namespace velkor::onboarding
