/*
 * Builds awards by hand and follows them through two stages. The first turns an item tree into
 * dialog pages and their parameters, read straight from the factory. The second hands containers
 * to the displayer, lets the queue load, build and open a dialog, and counts how often the
 * caller's callback runs. That count is the shared state: showing an award sets it back to zero,
 * and the final check lets time pass before reading it.
 */
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "meta/awards/felgan_init_data_factory.h"
#include "meta/collections/collection_data_model.h"
#include "network/account/player_resetter.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/edited_program_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::meta {
namespace {

using network::AwardItemInfo;
using sequencer::EventParams;
using enum ui::AwardDialogType;

// An amount of 0 makes an item that isn't worth a page, which the tests use to get a box that has
// contents but shows nothing.
AwardItemInfo Coins(const char* id, int amount = 5) {
  return {.id = id, .type = "Currency", .subtype = "Chips", .amount = amount};
}
AwardItemInfo Box(const char* id, std::vector<AwardItemInfo> items) {
  return {.id = id, .type = "Giftbox", .items = std::move(items)};
}
/// The player has two of the collection's six.
AwardItemInfo Collectible(const char* id, const char* status) {
  // Fox and Owl are both listed whatever the id and status, so the state describes the collection
  // after the award.
  return {.id = id,
          .type = "Collectible",
          .amount = 1,
          .status = status,
          .collection = network::CollectionState{"Moor", 0, {{"Fox"}, {"Owl"}}}};
}

// Starts from empty parameters, so an optional field that is set afterwards was set by this
// overlay alone.
EventParams ParamsOf(const sequencer::InitData::Overlay& overlay) {
  EventParams params;
  overlay(params);
  return params;
}

struct AwardsTest : EditedProgramTest {
  sequencer::InitData CreateDialog(const AwardItemInfo& item) {
    return Get<FelganInitDataFactory>().CreateInitData(FelganAward, "Saga", item);
  }
  ui::IDialogQueueManager& Dialogs() { return Get<ui::IDialogQueueManager>(); }
  // The count starts anew with each call, so a callback left over from an earlier award would be
  // counted for this one.
  void Show(std::vector<AwardItemInfo> containers, ui::AwardDialogType type = FelganAward) {
    callbacks = 0;
    Get<ui::IFelganDialogDisplayer>().ShowAward(type, {"Saga", std::move(containers)}, [this] { ++callbacks; });
  }
  // A dialog that is still loading or being built doesn't count as open, which lets tests tell
  // those moments apart.
  bool IsDialogOpen() { return Dialogs().CurrentDialog() && !Dialogs().CurrentDialog()->IsOpening(); }
  // The extra second gives a late or second callback the time to arrive, so a result of 1 also
  // means that it wasn't called twice.
  int CallbacksInTheEnd() {
    RunFor(1);
    EXPECT_TRUE(IsHome());
    return callbacks;
  }

  int callbacks = 0;
};

TEST_F(AwardsTest, PagesFollowTheContainersAndTheirItems) {
  StartAtHome();
  AwardItemInfo x = Coins("x"), hidden = Box("Hidden", {Coins("h")});
  // The amount of 0 in "Empty" keeps that box off the pages, though it stands beside B.
  x.nextItems = {Box("B", {Coins("b", 70)}), Box("Empty", {Coins("e", 0)})};
  hidden.type = "Hidden";
  const sequencer::InitData dialog = CreateDialog(Box("A", {x, Box("y", {Coins("z")}), hidden}));

  std::vector<std::string> pages;
  for (const sequencer::ExternalElement& page : dialog.pages) {
    const sequencer::InitData& data = *page.element.initData;
    std::string text = page.element.configId + " " + ParamsOf(data.baseData).awardItemId.value() + ":";
    for (const auto& item : data.buildables) text += " " + ParamsOf(item).awardItemId.value();
    pages.push_back(text);
  }
  // Each container gives a page of its own and then one that lists its items. Boxes that follow x
  // come before the box y that lies next to it in A, so B precedes y. "Hidden" is listed as an
  // item, but its content h gets no pages.
  ASSERT_THAT(pages, testing::ElementsAre("AwardContainerPage A:", "AwardItemsPage x: x y Hidden",
                                          "AwardContainerPage B:", "AwardItemsPage b: b",
                                          "AwardContainerPage y:", "AwardItemsPage z: z"));
  EXPECT_EQ(ParamsOf(dialog.pages[0].element.initData->baseData).awardSourceType, "Saga");
  const EventParams items = ParamsOf(dialog.pages[1].element.initData->baseData);
  EXPECT_FALSE(items.awardSourceType);
  // The page that lists x carries the 70 of b from the box after x, not x's own 5 nor the sum of
  // all amounts, 85.
  EXPECT_EQ(items.chips, Decimal(70));

  // The two listed collectibles include the new one, so "New" goes from 1 to 2, while a duplicate
  // stays at 2. A complete collection counts as all six, from 5 to 6, although the state lists
  // only two.
  for (const auto& [status, before, after] :
       {std::tuple("New", 1, 2), {"Duplicate", 2, 2}, {"CollectionComplete", 5, 6}}) {
    const EventParams params = ParamsOf(CreateDialog(Collectible("Fox", status)).baseData);
    EXPECT_EQ(params.collectionPreviousCount, before) << status;
    EXPECT_EQ(params.collectionCount, after) << status;
  }
}

TEST_F(AwardsTest, TheFirstCollectibleLeadsToItsShelf) {
  StartAtHome();
  Show({Box("A", {Collectible("Owl", "New"), Collectible("Fox", "New")})});
  // One box makes two pages, the container and its items, and each needs a tap on Ok.
  for (int page = 0; page < 2; ++page) {
    RunFor(1);
    ASSERT_TRUE(Tap("Frame/Ok"));
  }
  EXPECT_TRUE(RunUntil([this] { return FindActive("MoorMachine/DrawOne"); }));
}

TEST_F(AwardsTest, TheCallbackRunsOnceWhateverBecomesOfTheDialogs) {
  StartAtHome();
  // Without this mark the collectible in B would lead to its shelf, as in the test above, and the
  // player wouldn't end at home.
  Get<PlayerPrefs>().SetInt(PlayerPrefsKey::firstTimeGetCollectible, static_cast<int>(FirstCollectible::Shown));
  Show({Box("A", {Coins("a")}), Box("B", {Collectible("Fox", "New")})});
  // Two boxes with two pages each make four taps, and the callback has to wait for the last.
  for (int page = 0; page < 4; ++page) {
    RunFor(1);
    EXPECT_EQ(callbacks, 0) << "on page " << page;
    ASSERT_TRUE(Tap("Frame/Ok"));
  }
  EXPECT_EQ(CallbacksInTheEnd(), 1);
  EXPECT_EQ(Get<CollectionDataModel>().GetCollectionState("Moor").collectibles.size(), 2u);

  const std::vector<AwardItemInfo> coins = {Box("A", {Coins("a")})};
  // None of these awards is tapped through to its end, yet the caller must hear back exactly once.
  // The cases share one program, and the last one leaves the dialog's document emptied, so cases
  // that need a dialog must come before it.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"no containers", [&] { Show({}); }},
      {"no pages", [&] { Show({Box("A", {Coins("a", 0)})}); }},
      {"an unknown type of item", [&] { Show({Box("A", {{.type = "Unknown", .amount = 1}})}); }},
      {"an unknown collectible", [&] { Show({Box("A", {Collectible("Unknown", "New")})}); }},
      {"an unconfigured type of dialog", [&] { Show(coins, SagaComplete); }},
      {"dropped from the queue",
       [&] {
         // Has to live until the queue is cleaned, or the dialog could open instead of being
         // dropped.
         const Subscription heldBack = Dialogs().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
         Show(coins);
         RunFor(1);
         EXPECT_EQ(callbacks, 0);
         Dialogs().CleanQueue();
       }},
      {"destroyed while open",
       [&] {
         Show(coins);
         // Waits for the open dialog, since destroying it earlier would test another case.
         ASSERT_TRUE(RunUntil([&] { return IsDialogOpen(); }, 5));
         Dialogs().DeactivateActiveDialog();
       }},
      {"no document",
       [&] {
         documents.edited["AwardDialog"] = Json();
         dismissesMessages = true;
         Show(coins);
         RunFor(2);
         EXPECT_THAT(messages, testing::ElementsAre("DIALOG/LOAD_FAILED_TITLE"));
       }},
  };
  for (const auto& [name, play] : cases) {
    SCOPED_TRACE(name);
    play();
    EXPECT_EQ(CallbacksInTheEnd(), 1);
  }
}

TEST_F(AwardsTest, AnAwardThatHasNotOpenedWhenThePlayerLeavesFollowsToTheNextScreen) {
  StartAtHome();
  const auto open = [this](sequencer::EventActionSystem system, const char* type, const char* id) {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(system, type, id));
    RunFor(15);
  };
  // Both moments lie before the dialog has opened: first it is due but not visible, then visible
  // but not ready.
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"its document loads", [&] { return Dialogs().IsDialogDue(); }},
      {"it is being built", [&] { return Dialogs().IsDialogVisible(); }}};
  for (const auto& [name, hasCome] : moments) {
    SCOPED_TRACE(name);
    Show({Box("A", {Coins("a")})});
    ASSERT_TRUE(RunUntil(hasCome, 5));
    // Makes sure that the moment wasn't missed, as an open dialog isn't carried along.
    ASSERT_FALSE(IsDialogOpen());
    open(sequencer::EventActionSystem::Game, "BasicSlots", "LanternMoor");
    EXPECT_TRUE(IsDialogOpen());
    EXPECT_EQ(callbacks, 0);
    // The second change of screen ends the opened dialog and runs its callback. It also brings the
    // player home for the next round.
    open(sequencer::EventActionSystem::Lobby2, "Lobby", "Home");
    EXPECT_FALSE(IsDialogOpen()) << "The player has seen it.";
    EXPECT_EQ(callbacks, 1);
  }
}

TEST_F(AwardsTest, AnotherPlayerIsNotShownWhatTheLastOneHasGot) {
  StartAtHome();
  Show({Box("A", {Coins("a")})});
  // The same moment at which a mere change of screen would keep the award.
  ASSERT_TRUE(RunUntil([this] { return Dialogs().IsDialogDue(); }, 5));
  Get<EventManager>().restartAppWithLoadAndStartup.Dispatch([this] {
    Get<network::PlayerResetter>().Reset();
    return TaskHandle();
  });
  // Long enough for the restart and for a dialog that was wrongly kept to open.
  RunFor(20);
  EXPECT_FALSE(IsDialogOpen());
}

}  // namespace
}  // namespace velkor::meta
