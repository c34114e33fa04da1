/*
 * Plays the onboarding tutorials through the whole program, from the survey and the lobby hints to
 * the slot, the capsule draw, boosters and the saga. The first group runs on the sample
 * configuration, while most of the second group replaces the events with small ones whose shrouds
 * differ in alpha. Tests set the edition and edit documents before starting the program, then tap,
 * spin or start an action and check which hint follows. Calling StartProgram again within a test
 * checks what is remembered between runs. A check that nothing appears has to sit out its whole
 * time limit.
 */
#include "framework/event_manager.h"
#include "games/slots/model/basic_slots_model.h"
#include "meta/consumables/consumable_triggerer.h"
#include "meta/draws/basic_gacha_api_controller.h"
#include "network/account/i_sign_in_flow.h"
#include "onboarding/tutorial/hq_tutorial_manager.h"
#include "player/player_progress_manager.h"
#include "server/inventory.h"
#include "server/saga/journey.h"
#include "tests/onboarding/tutorial_fixture.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::onboarding {
namespace {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using slots::SpinState;
using testing::HasSubstr;
using testing::IsEmpty;

// The sample editions.

TEST_F(TutorialTest, ThePartnerEditionGuidesTwoSpinsAndThenUnlocks) {
  StartProgram();
  // One losing outcome for each of the two guided spins.
  Force({"NoWin", "NoWin"});
  ASSERT_TRUE(TapInDialog("TutorialSurveyDialog/Ok"));
  ASSERT_TRUE(ShowsCallout("This stall"));
  ASSERT_TRUE(Tap("LanternMoor"));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));
  // While the survey's tutorial holds the lock, neither a tap elsewhere nor the back key may close
  // the hint or leave the slot.
  TapNothing();
  PressBackKey();
  EXPECT_TRUE(FindActive(kShroud) && IsLocked() && SlotContext());
  // A dialog hides the callout only for as long as it is open. The same words must return after
  // Ok, so the event is paused and not ended.
  ui::ShowMessage(program->Root(), ui::DialogPriority::WARNING, "TERMS/TITLE", "TERMS/MESSAGE");
  RunFor(1);
  EXPECT_FALSE(FindActive("TutorialCallout")) << "it would cover the dialog";
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok"));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));

  // The lookup is dereferenced unchecked, so the named button has to be active whenever this is
  // called.
  const auto isGrey = [&](std::string_view name) {
    return !FindActive(name)->Require<ui::BaseButton>().IsButtonEnabled();
  };
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(SpinState::Spinning));
  EXPECT_TRUE(isGrey("HelpButton") && isGrey("TurboButton"));
  ASSERT_TRUE(ShowsCallout("Once more"));
  // The lock spans both spins: it still holds at the second hint and is released only after the
  // spin that follows.
  EXPECT_TRUE(IsLocked());
  ASSERT_TRUE(Spin());
  EXPECT_FALSE(Shows(kShroud, 6));
  EXPECT_FALSE(IsLocked() || isGrey("HelpButton") || isGrey("TurboButton"));

  ASSERT_TRUE(LeaveSlot());
  EXPECT_TRUE(Shows("TutorialPaw"));  // still at level one
  EXPECT_FALSE(FindActive("TutorialCallout")) << "it would tell the player where to start";
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TutorialTest, ATapBesideTheTargetClosesTheHintAndDoesWhatItHits) {
  StartProgram();
  ASSERT_TRUE(TapInDialog("TutorialSurveyDialog/Ok"));
  ASSERT_TRUE(ShowsCallout("This stall"));
  // One tap does two things here: it closes the stall's hint and opens the collections, whose own
  // hint proves that the tap got through.
  ASSERT_TRUE(Tap("Collections"));
  EXPECT_TRUE(ShowsCallout("Open a book"));
}

// Three starts in a row. The first is cut off with the survey open, the second after accepting it
// and reaching the spin hint, and both times the next start asks again. Declining in the third
// still brings the spin hint, but without the lock, so a tap beside it closes it.
TEST_F(TutorialTest, AKilledClientAsksAgainAndDecliningLocksNothing) {
  StartProgram();
  ASSERT_TRUE(RunUntil([&] { return FindActive("TutorialSurveyDialog"); }, 10));

  StartProgram();
  ASSERT_TRUE(TapInDialog("TutorialSurveyDialog/Ok"));
  ASSERT_TRUE(Tap("LanternMoor"));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));

  StartProgram();
  ASSERT_TRUE(TapInDialog("Decline"));
  ASSERT_TRUE(Hides("TutorialSurveyDialog"));
  ASSERT_TRUE(Tap("LanternMoor"));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));
  EXPECT_FALSE(IsLocked());
  TapNothing();
  EXPECT_TRUE(Hides(kShroud));
  // The callout, ring and anchors must go together with the shroud.
  EXPECT_FALSE(FindActive("TutorialCallout") || FindActive("TutorialRing") || FindActive("TutorialAnchors"));
}

// The card hints are used up after one showing, even across a restart, whereas the spin hint comes
// back on the second visit to the slot.
TEST_F(TutorialTest, TheCardSliderPointsAtEachCardOnceAndAtTheSpinButtonOnEveryVisit) {
  edition = "social";
  StartProgram();
  Force({"NoWin"});
  ASSERT_TRUE(ShowsCallout("The games are this way"));
  ASSERT_TRUE(Tap("Games"));
  ASSERT_TRUE(ShowsCallout("This stall"));
  ASSERT_TRUE(Tap("LanternMoor"));
  ASSERT_TRUE(ShowsCallout("Tap Spin"));
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(Shows("TutorialPaw", 6));  // after a pause

  ASSERT_TRUE(LeaveSlot());
  EXPECT_FALSE(Shows(kShroud, 3));
  ASSERT_TRUE(Tap("LanternMoor"));
  EXPECT_TRUE(ShowsCallout("Tap Spin"));

  // The new start shows that the card hints already seen are remembered beyond the running
  // program.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_FALSE(Shows(kShroud, 3));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TutorialTest, TheCapsuleDrawIsExplainedOnceAndItsShelfWhenItFills) {
  StartInLobby(3);
  const EventAction gacha(EventActionSystem::Game, "", "Gacha");
  Start(gacha);
  ASSERT_TRUE(TapInDialog("EducationDialog-Gacha/Ok"));
  ASSERT_TRUE(ShowsCallout("on this shelf"));
  EXPECT_TRUE(FindActive("LowerCenter/TapToGoOn"));
  // The balance is read before the tap on the draw button. That tap only moves the hint on, so the
  // balance has to be the same afterwards.
  const Decimal gems = Get<player::PlayerProgressManager>().PremiumBalance();
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  ASSERT_TRUE(ShowsCallout("draw a capsule"));
  EXPECT_EQ(Get<player::PlayerProgressManager>().PremiumBalance(), gems) << "the tap was for the hint";

  const auto draw = [this](std::initializer_list<const char*> curios) {
    // Emplacing discards the awards of the draw before, so each draw yields just the curios listed
    // for it.
    auto& cheat = Get<meta::GachaCheatData>().cheat.emplace();
    for (const char* id : curios) cheat.cheatedAwards.push_back({"Collectible", id});
    TapNothing();  // closes the hint before
    RunFor(1);
    ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
    // Each check taps Ok if it can, ignores whether that worked, and ends the wait once the
    // interface is unlocked. This clears however many result dialogs the draw opens.
    ASSERT_TRUE(RunUntil([this] { return static_cast<void>(Tap("Ok", 0.1)), !IsLocked(); }));
  };
  draw({"Fox"});
  EXPECT_TRUE(ShowsCallout("Your first curio"));
  draw({"Owl"});
  // The callout's text is read only if the check fails, because the streamed message is not
  // evaluated otherwise.
  EXPECT_FALSE(Shows(kShroud, 2)) << TextOf("TutorialCallout/Text");
  // Fox and Owl came before, so these four make six different curios and complete the shelf. The
  // first curio and the full shelf bring a hint, the second curio does not.
  draw({"Bell", "Lantern", "Toadstool", "Dice"});
  EXPECT_TRUE(ShowsCallout("A whole shelf"));

  Start(EventAction(EventActionSystem::Game, "", game));
  EXPECT_TRUE(ShowsCallout("your boosters"));
  // On the second visit the draw opens without the education dialog, which was accepted above.
  Start(gacha);
  ASSERT_TRUE(Shows("DrawOne"));
  EXPECT_FALSE(Shows("EducationDialog-Gacha", 3));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TutorialTest, ACapsuleDrawThatIsOpenFromTheStartIsAlsoExplainedToASignedInPlayer) {
  StartInLobby(3);
  dismissesMessages = true;
  const TaskHandle login = Get<network::ISignInFlow>().Login("test");
  ASSERT_TRUE(RunUntil([&login] { return !login.IsRunning(); }));
  // The level is set on the server's account after the login, and the program is then started
  // again so that the player arrives with level 3 from the start.
  ServerAccount().level = 3;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  ASSERT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
  Start(EventAction(EventActionSystem::Game, "", "Gacha"));
  EXPECT_TRUE(Shows("EducationDialog-Gacha"));
}

TEST_F(TutorialTest, ANewBetIsPointedOutOnce) {
  StartInLobby();
  // The flag is set before the slot opens, and the hint appears on entering it.
  Tutorials().SetShouldShowBetlineTutorial(true);
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(ShowsCallout("You can bet more"));
  // Hides must fail for the full ten seconds, which shows that this hint has no timeout. It leaves
  // only on the tap below.
  EXPECT_FALSE(Hides(kShroud, 10));  // players read at their own pace
  TapNothing();
  EXPECT_TRUE(Hides(kShroud));
  EXPECT_FALSE(Tutorials().HasTutorial());
}

TEST_F(TutorialTest, TheFirstCollectionBookIsPointedOutOnce) {
  StartInLobby();
  const EventAction collections(EventActionSystem::Lobby2, "CollectionsLobby", "Collections");
  Start(collections);
  ASSERT_TRUE(ShowsCallout("Open a book"));
  // Going to a slot first makes the second action a real new visit to the collections.
  ASSERT_TRUE(OpenSlot());
  Start(collections);
  EXPECT_FALSE(Shows(kShroud, 5));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TutorialTest, ABoosterPointsAtTheSpinButtonWhenItStartsAndWhenItEnds) {
  StartInLobby();
  // The booster is added to the server's account before the slot is opened, and triggered on the
  // client further down.
  server::Player player{server.GetWorld(), ServerAccount()};
  server::AddConsumable(player, "FoxFire", 1);
  ASSERT_TRUE(OpenSlot());
  frameTime = std::chrono::milliseconds(200);
  RunFor(15);  // until the slot is idle
  // A shroud left from entering the slot would spoil the checks below, so its absence is a
  // precondition.
  ASSERT_FALSE(FindActive(kShroud));

  Get<meta::ConsumableTriggerer>().Trigger("FoxFire");
  // The start of the booster shows a paw on the spin button without any shroud. Its end, looked
  // for after the long run below, brings a callout with words.
  EXPECT_FALSE(Shows(kShroud, 2));
  EXPECT_TRUE(Shows("SpinButton/TutorialPaw", 3));
  EXPECT_TRUE(Hides("SpinButton/TutorialPaw", 7));  // by itself, as it says nothing
  frameTime = std::chrono::milliseconds(500);
  RunFor(100);
  EXPECT_TRUE(ShowsCallout("used up"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TutorialTest, AnEffectOnAFlippingCardEndsUpFacingThePlayer) {
  StartInLobby();
  GameObject& card = *Get<HQTutorialManager>().GetTutorialGameObject("HomeGameCard", {});
  // The effect is attached while the card is turned by 120 degrees, and the card is then set back
  // to 0. An effect made upright in world space at 120 would hold a local turn of -120 and end up
  // at that angle, so it has to be aligned with the card.
  card.SetLocalRotation({0, 120, 0});
  Run("ShroudHomeGameCard");
  ASSERT_TRUE(Shows("TutorialPaw"));
  card.SetLocalRotation({});
  EXPECT_NEAR(FindActive("TutorialPaw")->Rotation().y, 0, 0.1);
  EXPECT_NEAR(FindActive("TutorialPaw")->Rotation().z, 0, 0.1);
}

TEST_F(TutorialTest, NewPlayersAreLedToTheSurveysSlotWhereverItsCardIs) {
  Edit("TutorialSurvey", R"({"SlotGameId": "ToadstoolTumble"})");
  StartInLobby();
  const GameObject* card = Get<HQTutorialManager>().GetTutorialGameObject("HomeGameCard", {});
  RunFor(1);  // the list scrolls to it
  // The tutorial's target is the parent of the object named after the game, so the two are
  // compared by identity.
  EXPECT_EQ(card, FindActive("ToadstoolTumble")->Parent());
}

TEST_F(TutorialTest, TheSagaIsIntroducedOncePerInstallation) {
  StartInLobby();
  // The second pass runs after the StartProgram at the end of the first, on the same stored state,
  // and must show none of the three introductions.
  for (const bool isFirstTime : {true, false}) {
    ASSERT_TRUE(OpenSlot());
    GameObject& button = *FindActive("SpinButton");
    Tutorials().DoSagaTutorial(button);
    // Both hints are requested back to back. The second shows only after the first is tapped away,
    // so requests queue up and do not replace each other.
    Tutorials().DoSagaChallengeWildTutorial(button);
    if (isFirstTime) {
      ASSERT_TRUE(ShowsCallout("Your journey"));
      TapNothing();
      ASSERT_TRUE(ShowsCallout("challenge wild"));
      TapNothing();
    } else {
      EXPECT_FALSE(Shows(kShroud, 2));
    }
    Tutorials().DoShowDialogJourneyWelcome();
    EXPECT_EQ(Shows("Journey/Pages", 2), isFirstTime);
    StartProgram();
  }
}

// Shrouds and events.

TEST_F(TutorialTest, AShroudWaitsForDialogsAndUntilTheOneBeforeIsCleared) {
  // The two alphas tell which event's shroud is showing, as both point at the same card.
  SetEvents({{"A", Step("HomeGameCard", 0.5f)}, {"B", Step("HomeGameCard", 0.125f)}});
  StartInLobby();
  ui::ShowMessage(program->Root(), ui::DialogPriority::DEFAULT, "TERMS/TITLE", "TERMS/MESSAGE");
  Run("A");
  EXPECT_FALSE(Shows(kShroud, 2));
  ASSERT_TRUE(TapInDialog("Ok"));
  ASSERT_TRUE(ShowsShroud(0.5f));
  const Ref<GameObject> first = FindActive(kShroud);
  TapNothing();
  Run("B");
  RunFrame();
  ASSERT_TRUE(first);
  // One frame after B was started the first shroud still exists and is the only one under its
  // parent. B's shroud therefore appears only once the old one is destroyed, which the emptied
  // reference confirms at the end.
  EXPECT_EQ(std::ranges::count(first->Parent()->Children(), kShroud, &GameObject::Name), 1);
  EXPECT_TRUE(ShowsShroud(0.125f));
  EXPECT_FALSE(first);
}

TEST_F(TutorialTest, AShroudWaitsUntilTheReelsStopAndAutoPlayGoesOnAfterIt) {
  // The second round uses an alpha of 0: a shroud that cannot be seen must hold up auto play just
  // as well. The rounds also differ in how the shroud is closed, by the back key and by a tap.
  for (const float shade : {0.5f, 0.0f}) {
    RunInAutoPlay(shade);
    ASSERT_TRUE(Shows(kShroud, 10)) << shade;
    // Five seconds are given for the next spin to start, and the state must still be waiting.
    RunFor(5);
    EXPECT_TRUE(IsIn(SpinState::WaitingForAutoSpin)) << shade;
    shade > 0 ? PressBackKey() : TapNothing();
    EXPECT_TRUE(Hides(kShroud, 1)) << shade;
    EXPECT_TRUE(WaitFor(SpinState::Spinning, 5)) << shade;
    StopProgram();
  }
}

TEST_F(TutorialTest, TheSpinHintReturnsOnlyAfterSpinsThatBringExperience) {
  SetEvents({{"HintLevelOnePlayerToTapSpin", Step("SpinButton", 0.4f)}});
  StartAtLevel(1);
  Force({"NoWin"});
  ASSERT_TRUE(OpenSlot());
  Tutorials().ShowSecondSpinTutorialIfNeeded();
  ASSERT_TRUE(ShowsShroud(0.4f));
  TapNothing();
  ASSERT_TRUE(Hides(kShroud));

  // Asking again without a spin in between has no effect.
  Tutorials().ShowSecondSpinTutorialIfNeeded();
  EXPECT_FALSE(ShowsShroud(0.4f));
  // Nothing asks for the hint after this spin. It has to return by itself within eight seconds.
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(ShowsShroud(0.4f, 8));
}

TEST_F(TutorialTest, AnEventEndsAtAMissingTargetOrWhenItsShroudIsCancelled) {
  // The spin button does not exist in the lobby, so the second step of Gap has no target. The
  // third step has a valid one and must still not run, which shows that the event ends there and
  // does not skip a step.
  SetEvents({{"Gap", Step("HomeGameCard", 0.5f) + "," + Step("SpinButton", 1) + "," + Step("HomeGameCard", 1)},
             {"Late", Step("HomeGameCard", 1, R"("Delay": 2)") + "," + Step("HomeGameCard", 1)}});
  StartInLobby();
  Run("Gap");
  ASSERT_TRUE(ShowsShroud(0.5f));
  TapNothing();
  ASSERT_TRUE(Hides(kShroud));
  EXPECT_FALSE(Shows(kShroud, 2));

  Run("Late");
  RunFor(1);
  // The cancel comes one second into a delay of two. The three seconds that follow would reveal
  // both the delayed shroud and the step after it.
  Tutorials().DeactivateShroud();
  EXPECT_FALSE(Shows(kShroud, 3));
  // A missing target and a cancelled shroud log no error, but an unknown event name logs exactly
  // one.
  EXPECT_THAT(TakeErrors(), IsEmpty());
  Run("Unknown");
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("missing tutorial event in TutorialMeta Unknown")));
}

TEST_F(TutorialTest, OutsideTheSurveyATapEndsALockingShroud) {
  // The lock member replaces Step's default argument, so this step carries no delay. Unlike the
  // survey's hints, a single tap must end both shroud and lock.
  SetEvents({{"A", Step("HomeGameCard", 1, R"("LockInterface": true)")}});
  StartInLobby();
  Run("A");
  ASSERT_TRUE(ShowsShroud(1));
  EXPECT_TRUE(IsLocked());
  TapNothing();
  EXPECT_TRUE(Hides(kShroud));
  EXPECT_FALSE(IsLocked());
}

TEST_F(TutorialTest, TheOfferToSignInGoesOnUnlessItIsTaken) {
  edition = "social";
  // Both events put a dialog step before a shroud step. In B the dialog's asset cannot be found,
  // and the event goes straight on to its shroud.
  SetEvents({{"A", R"({"TutorialDialog": {"Name": "FacebookBenefitsDialog"}},)" + Step("HomeGameCard", 1)},
             {"B", R"({"TutorialDialog": {"Prefab": {"Bundle": "dunmarrow/onboarding", "Asset": "Missing"}}},)" +
                       Step("HomeGameCard", 0.5f)}});
  StartInLobby();
  Run("B");
  ASSERT_TRUE(ShowsShroud(0.5f));
  Run("A");
  EXPECT_FALSE(Shows("FacebookBenefitsDialog", 2)) << "the hint is still open";
  TapNothing();
  // Closing the offer leads on to the shroud, while accepting it further down signs the player in
  // and ends the event.
  ASSERT_TRUE(TapInDialog("FacebookBenefitsDialog/NP-closeButton"));
  ASSERT_TRUE(ShowsShroud(1));
  TapNothing();
  RunFor(1);
  Run("A");
  ASSERT_TRUE(TapInDialog("FacebookBenefitsDialog/Ok"));
  EXPECT_TRUE(RunUntil([this] { return Get<network::ISignInFlow>().IsLoggedIn(); }, 10));
  EXPECT_FALSE(Shows(kShroud, 3));
}

TEST_F(TutorialTest, TheFirstLoyaltyFlightAboveLevelThreeOffersToSignIn) {
  edition = "social";
  StartInLobby(4);
  // The signal is dispatched directly, so no flight has to be played. Only the first dispatch may
  // open the offer.
  Get<EventManager>().loyaltyDooberFlyCompleteSignal.Dispatch();
  ASSERT_TRUE(TapInDialog("FacebookBenefitsDialog/Ok"));
  ASSERT_TRUE(Hides("FacebookBenefitsDialog"));
  Get<EventManager>().loyaltyDooberFlyCompleteSignal.Dispatch();
  EXPECT_FALSE(Shows("FacebookBenefitsDialog", 2));
}

}  // namespace
}  // namespace velkor::onboarding
