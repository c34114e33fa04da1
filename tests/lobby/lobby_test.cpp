/*
 * Runs the grid lobby in a whole program with documents made for each test, and checks its
 * scrolling, taps, locks, downloads, conditions, prompts and collections. The fixture's
 * constructor publishes the games, a test changes the entries, the grid size or more documents,
 * and Open merges them into the sample lobby and starts the program, so such changes must come
 * before Open. Actions that would start a game end in a Responder, which lets a test read what was
 * started without leaving the lobby. A test that binds a responder of its own stops the program
 * before that local goes away.
 */
#include "engine/animation/animator.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_context_view.h"
#include "meta/collections/collection_data_model.h"
#include "player/content_unlock_cheat.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "server/documents.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::lobby {

namespace {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using testing::ElementsAre;
using testing::IsEmpty;

/// Notes the actions of a system instead of carrying them out.
struct Responder final : sequencer::IActionResponder {
  // The empty handle gives the caller no task to wait for, and no screen opens, so the lobby stays
  // where it is after a card has been used.
  TaskHandle StartAction(const EventAction& action) override {
    started.push_back(action.actionId);
    return {};
  }
  std::vector<std::string> started;
};

/// The sample lobby with twelve games, "G0" to "G11", in three visible columns of 600 units by default. "G1" is locked,
/// and "G2" needs a download.
struct LobbyTest : SlotTest {
  LobbyTest() {
    Json manifest = Json::Array(), unlocks = Json::Array();
    for (int i = 0; i < 12; ++i) {
      const std::string id = fmt::format("G{}", i);
      Json game = Json::Object({{"Id", id}, {"EventAction", Json::Object({{"System", "Game"}, {"ActionId", id}})}});
      // The same bundle is named twice on purpose, so each test that downloads it also covers a
      // duplicate in the list.
      if (i == 2) game.Set("RequiredBundles", Json::Array({"dunmarrow/lanternmoor", "dunmarrow/lanternmoor"}));
      manifest.Append(game);
      unlocks.Append(Json::Object({{"Key", id}, {"LevelMin", i == 1 ? 7 : 1}, {"LevelMax", 99}}));
      items.push_back(Json::Object({{"Element", "GameCard"}, {"Model", "GameCardLanternMoor"}, {"GameName", id}}));
    }
    Publish("GameManifest", Json::Object({{"GameConfigs", manifest}}));
    Publish("FeaturesUnlock", Document("FeaturesUnlock").Set("SlotGames", unlocks));
    // Runs when the program starts, not now, so a test can still set bindMore after the
    // constructor. Its bindings come last.
    bind = [this](TestModule& module) {
      documents.Bind(module);
      module.Rebind<sequencer::IActionResponder>().To(games).ToName(EventActionSystem::Game).CrossContext();
      if (bindMore) bindMore(module);
    };
  }
  // Stops the program while the documents and the responder, which it is bound to, are still
  // alive.
  ~LobbyTest() override { StopProgram(); }

  // A fresh copy of the document from the content folder, without the edits made by the test.
  static Json Document(std::string_view id);
  void Publish(const std::string& id, Json document) { documents.edited[id] = std::move(document); }
  /// Twelve collections, "C0" to "C11", take the games' places. Each has a book and an award of its name.
  void ShowCollections() {
    // Changes the entries in place, so it must come before Open. The game name is emptied because
    // an entry stands for a game or a collection. The names "Book C2" and "Award C2" let a test
    // tell from an action which of the two documents it came from.
    Json looks = Json::Array(), mapping = Json::Object();
    for (size_t i = 0; i < items.size(); ++i) {
      const std::string id = fmt::format("C{}", i);
      items[i].Set("GameName", "").Set("Collection", id);
      looks.Append(Json::Object({{"CollectionId", id}, {"LayoutId", fmt::format("Book {}", id)}}));
      mapping.Set(id, Json::Object({{"Collectibles", Json::Array({"Fox", "Owl"})},
                                    {"ConsumableId", fmt::format("Award {}", id)}}));
    }
    Publish("CollectionsClientData", Json::Object({{"Collections", looks}, {"Collectibles", Json::Array()}}));
    Publish("CollectionsCollectiblesMapping", Json::Object({{"Collections", mapping}}));
  }
  void Open() {
    Json list = Json::Array();
    for (const Json& item : items) list.Append(item);
    const Json lobby = Document("Lobby");
    Json events = lobby["EventSequences"];
    for (const Json& sequence : sequences) events.Append(sequence);
    // Replaces the list, its conditions and the grid's size, but adds the test's sequences to
    // those of the sample lobby, which still need to run.
    Publish("Lobby", Json(lobby)
                         .Set("EventSequences", events)
                         .Set("ListContents", list)
                         .Set("TessivarConditions", conditions)
                         .Set("ItemSize", Json::Array({600, 0, 1}))
                         .Set("VisibleGridSize", Json::Object({{"x", columns}, {"y", rows}})));
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    RunFor(1);
  }

  // Looked up on each call, since reopening the lobby or restarting the program can put another
  // list in its place.
  GridListViewController& List() {
    return Get<ui::IMainController>().GetSubview()->GetContext()->Get<GridListViewController>();
  }
  // The number of columns scrolled away, 0 at the start. With three visible columns the upper
  // bound is 600, so an offset of -600 gives (600 + 600) / 600 = 2.
  float Column() { return (List().Layout().HighScrollBound() - List().ScrollOffset()) / 600; }
  /// From the middle of the screen, at an even speed.
  void Swipe(float distance, double seconds) {
    auto& input = engine->scene.System<Input>();
    const Camera& camera = Get<ui::CameraManager>().MainCamera();
    // The swipe lasts equally long at any frame rate: 0.2 seconds are 5 steps at 40 milliseconds a
    // frame and 40 steps at 5. Each position is worked out from the start of the swipe, so
    // rounding doesn't add up.
    const double steps = std::round(seconds / std::chrono::duration<double>(frameTime).count());
    input.PressFinger(0, camera.WorldToScreen({-600, -100}).XY());
    RunFrame();
    for (int step = 1; step <= steps; ++step) {
      input.MoveFinger(0, camera.WorldToScreen({-600 + static_cast<float>(distance * step / steps), -100}).XY());
      RunFrame();
    }
    input.LiftFinger(0);
    RunFor(2);
  }
  // The lobby is at home already, so the action gets a frame to begin before the arrival is
  // awaited.
  void Reopen() {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Home);
    RunFrame();
    ASSERT_TRUE(ArriveHome());
  }

  // Open reads these once, so a later change needs another start to have an effect.
  std::vector<Json> items, sequences;
  Json conditions = Json::Object();
  int columns = 3, rows = 1;
  EditedDocuments documents{*this};
  Responder games;
  std::function<void(TestModule&)> bindMore;
};

Json LobbyTest::Document(std::string_view id) { return server::ContentDocuments::Read("content").byId.At(id).json; }

TEST_F(LobbyTest, TwoQuickTapsOpenOneGameAndADragNone) {
  Open();
  // A drag of 100 units is less than a column of 600. The list returns to its place, and lifting
  // the finger over a card doesn't count as a tap.
  Swipe(100, 1);
  EXPECT_THAT(games.started, IsEmpty());
  EXPECT_EQ(Column(), 0);
  ASSERT_TRUE(Tap("G0"));
  ASSERT_TRUE(Tap("G0"));
  EXPECT_THAT(games.started, ElementsAre("G0"));
}

TEST_F(LobbyTest, ACardWhoseActionOpenedNoScreenCanBeUsedAgain) {
  Open();
  // The second tap is swallowed as a double tap, as in the test above. The third works again
  // because the first action left the lobby on the screen.
  for (int tap = 0; tap < 3; ++tap) ASSERT_TRUE(Tap("G0"));
  EXPECT_THAT(games.started, ElementsAre("G0", "G0"));
}

TEST_F(LobbyTest, ACardKeepsItsAnimatorStateWhileItIsOffTheScreen) {
  Open();
  auto& animator = *FindActive("G0/Figure")->GetComponent<Animator>();
  int restarts = 0;
  // Counts each entry into a state. The same animator is used before and after the scrolling, so
  // the card has to be hidden rather than destroyed, and hiding must not make it play from the
  // beginning.
  const Subscription listener = animator.StateEntered().AddListener([&](const std::string&) { ++restarts; });
  List().SetScrollOffset(List().Layout().LowScrollBound());
  ASSERT_FALSE(FindActive("G0"));
  List().SetScrollOffset(List().Layout().HighScrollBound());
  RunFrame();
  EXPECT_TRUE(animator.IsActiveAndEnabled());
  EXPECT_EQ(restarts, 0);
}

TEST_F(LobbyTest, LeavingDuringTheIntroReleasesItsLock) {
  skipsAnimations = false;
  Open();
  auto& router = Get<sequencer::IActionRouter>();
  router.StartAction(sequencer::EventActionPreset::Home);
  // Compares the whole list of holders, so the wait ends when the lobby's lock is the only one
  // left.
  const auto isInIntro = [&] {
    return Get<ui::ViewLockerManager>().Holders() == std::vector{ui::LockerResponsible::Lobby};
  };
  ASSERT_TRUE(RunUntil(isInIntro));
  // Leaves while the lock is held. If it weren't released with the old lobby, the tap that follows
  // wouldn't reach the card.
  Reopen();
  ASSERT_TRUE(Tap("G0"));
  EXPECT_THAT(games.started, ElementsAre("G0"));
}

TEST_F(LobbyTest, EachCardLearnsItsDistanceFromTheScrollIndex) {
  Publish("GameCard", Document("GameCard").Set("EventSequences", Json::Parse(R"([
      {"Id": "NewIndex", "Root": "a", "Items": [{"Id": "a", "Method": "SetText",
        "MethodParams": {"Target": "Card/Name", "Text": "@{GameName} @{CardIndex}"}}]}])")));
  Open();
  ASSERT_TRUE(Tap("Arrows/Next"));
  RunFor(0.5);
  // One press of the arrow has brought the list to index 2, so the cards learn 0 - 2 = -2 and 3 -
  // 2 = 1.
  EXPECT_EQ(FindActive("G0/Name")->GetComponent<Text>()->GetText(), "G0 -2");
  EXPECT_EQ(FindActive("G3/Name")->GetComponent<Text>()->GetText(), "G3 1");
}

TEST_F(LobbyTest, InSeveralRowsTheScrollIndexCountsColumns) {
  Responder dialogs;
  bindMore = [&](TestModule& module) {
    module.Rebind<sequencer::IActionResponder>().To(dialogs).ToName(EventActionSystem::Dialog).CrossContext();
  };
  Publish("GameCard", Document("GameCard").Set("EventSequences", Json::Parse(R"([
      {"Id": "NewIndex", "Root": "a", "Items": [{"Id": "a", "Method": "SetText",
        "MethodParams": {"Target": "Card/Name", "Text": "@{CardIndex}"}}]}])")));
  sequences.push_back(Json::Parse(R"({"Id": "SelectedCardChanged", "Root": "a", "Items": [{"Id": "a",
      "Method": "ActionRouter", "MethodParams": {"EventAction": {"System": "Dialog", "ActionId": "@{ConsumableId}"}}}]})"));
  ShowCollections();
  rows = 2;
  Open();
  // Opening the lobby can select a card too, so what was noted until now is dropped.
  dialogs.started.clear();
  ASSERT_TRUE(Tap("Arrows/Next"));
  RunFor(0.5);
  // With two rows, entry 1 is in column 0 and entry 6 in column 3. At scroll index 2 that gives -2
  // and 1, where counting cards would give other numbers.
  EXPECT_EQ(FindActive("ListItem1/Name")->GetComponent<Text>()->GetText(), "-2");
  EXPECT_EQ(FindActive("ListItem6/Name")->GetComponent<Text>()->GetText(), "1");
  // The selected card is the first of the column two places after the scroll index. On the way to
  // index 2 the list passes index 1, which selects column 3 with C6, and then column 4 with C8.
  EXPECT_THAT(dialogs.started, ElementsAre("Award C6", "Award C8"));
  // The program is bound to the local responder, and the fixture's destructor would stop it too
  // late.
  StopProgram();
}

TEST_F(LobbyTest, TheCardOfAGuidedStartIsShownWithoutLeavingTheList) {
  rows = 2;
  Open();
  const auto* lobby = dynamic_cast<LobbyContextView*>(Get<ui::IMainController>().GetSubview());
  // In two rows, G3 is in column 1 and becomes the first to be shown. G11 is in column 5, but six
  // columns of which three are visible can scroll no further than 3.
  for (const auto& [game, column] : {std::pair("G3", 1), {"G11", 3}}) {
    EXPECT_EQ(lobby->GetGameCard(game), FindActive(game)->Parent());
    RunFor(1);
    EXPECT_EQ(Column(), column) << game;
  }
}

TEST_F(LobbyTest, AnElementTellsTheCardsInsideItTheirGamesEvenUnknownOnes) {
  Publish("Host", Json::Parse(R"({
      "Elements": [{"Id": "C", "ConfigId": "NewBanner", "BindingModules": ["gamecard"]}],
      "Views": [{"GameObjectName": "Known", "InstantiatableId": "C"}, {"GameObjectName": "Unknown", "InstantiatableId": "C"}],
      "EventSequences": [{"Id": "Init", "Root": "a", "Items": [
        {"Id": "a", "Method": "InjectGameNameIntoElement", "MethodParams": {"Target": "Known", "Type": "G5"}, "NextItems": ["b"]},
        {"Id": "b", "Method": "InjectGameNameIntoElement", "MethodParams": {"Target": "Unknown", "Type": "Nothing"}}]}]})"));
  items = {Json::Object({{"Element", "Host"}})};
  Open();
  // Asks the context of the card itself what its events would carry, which is where the injected
  // name has to arrive.
  const auto gameOf = [&](std::string_view card) {
    Context& context = FindActive(card)->GetComponent<ui::Element>()->GetContext();
    return context.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams()->gameName;
  };
  EXPECT_EQ(gameOf("Known"), "G5");
  // An unknown name leaves the parameters as they are by default instead of breaking the card.
  EXPECT_EQ(gameOf("Unknown"), sequencer::EventParams().gameName);
}

TEST_F(LobbyTest, ACardInsideAnElementWaitsUntilItIsToldItsGame) {
  // The outer element first gives the inner card its game and only then sends it Init. A card that
  // started by itself before that would have no game to show and could leave an error in the log,
  // which is checked at the end.
  Publish("NewBanner", Json::Parse(R"({
      "Elements": [{"Id": "C", "ConfigId": "GameCard", "ModelId": "GameCardLanternMoor", "BindingModules": ["gamecard"]}],
      "Views": [{"GameObjectName": "Inner", "InstantiatableId": "C"}],
      "EventSequences": [{"Id": "Init", "Root": "a", "Items": [
        {"Id": "a", "Method": "InjectGameNameIntoElement", "MethodParams": {"Target": "Inner", "Type": "G1"}, "NextItems": ["b"]},
        {"Id": "b", "Method": "DoEventOnContext", "MethodParams": {"Target": "Inner", "EventName": "Init"}}]}]})"));
  items = {Json::Object({{"Element", "NewBanner"}})};
  Open();
  // Level 7 is what the constructor set for G1, so the injected name has reached the lookup of the
  // lock.
  EXPECT_EQ(TextOf("Inner/Level"), "LEVEL 7");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LobbyTest, ALockedCardShowsItsLevelAndOpensWhenItIsUnlocked) {
  Open();
  ASSERT_TRUE(FindActive("G1/Level"));
  EXPECT_EQ(FindActive("G1/Level")->GetComponent<Text>()->GetText(), "LEVEL 7");
  ASSERT_TRUE(Tap("G1"));
  EXPECT_THAT(games.started, IsEmpty());
  Get<player::ContentUnlockCheat>().Set(true);
  // No frame runs between the cheat and this check, so the card has to follow the change at once,
  // without a new visit to the lobby.
  EXPECT_FALSE(FindActive("G1/Lock"));
  ASSERT_TRUE(Tap("G1"));
  EXPECT_THAT(games.started, ElementsAre("G1"));
}

TEST_F(LobbyTest, AFailedDownloadIsRetriedByATap) {
  Open();
  ASSERT_TRUE(FindActive("G2/Download/Icon"));
  // Each download fails until the test lets the server behave again. The icon that returns on the
  // card marks the failure and offers the next try.
  server.Misbehave({.path = "assets", .trouble = server::Trouble::Status, .times = 0, .status = 404});
  ASSERT_TRUE(Tap("G2"));
  EXPECT_TRUE(FindActive("G2/Percent"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("G2/Download/Icon"); }));
  server.Behave();
  RunFor(2);
  ASSERT_TRUE(Tap("G2"));
  ASSERT_TRUE(RunUntil([&] { return !FindActive("G2/Download"); }));
  // The tap that fetched the bundle doesn't open the game as well. That takes another one.
  EXPECT_THAT(games.started, IsEmpty());
  ASSERT_TRUE(Tap("G2"));
  EXPECT_THAT(games.started, ElementsAre("G2"));
}

TEST_F(LobbyTest, AFlingTravelsAsFarAtAnyFrameRateAndThePlaceIsRemembered) {
  Open();
  for (int milliseconds : {40, 20, 5}) {
    frameTime = std::chrono::milliseconds(milliseconds);
    List().SetScrollOffset(List().Layout().HighScrollBound());
    // 1200 units of drag and 828 of coasting make 2028, or 3.38 columns, which settles at column 3
    // whether the swipe has 5, 10 or 40 steps.
    Swipe(-1200, 0.2);  // and coasts 828 units
    EXPECT_EQ(Column(), 3) << milliseconds;
  }
  frameTime = std::chrono::milliseconds(50);
  Reopen();
  EXPECT_EQ(Column(), 3);
  // The place belongs to the player, so resetting the player's state must forget it.
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  Reopen();
  EXPECT_EQ(Column(), 0) << "another player begins at the start";
}

TEST_F(LobbyTest, TheArrowsScrollAPageAndHideAtTheEnds) {
  items.resize(4);
  for (const auto& [event, isActive] : {std::pair{"DampStarted", "false"}, {"DampFinished", "true"}}) {
    // Doubled braces are how fmt writes a single one, so only the two plain pairs are filled in.
    // The logo is hidden when the scrolling starts and shown when it ends, so a missing end would
    // leave it hidden.
    sequences.push_back(Json::Parse(fmt::format(R"({{"Id": "{}", "Root": "a", "Items": [
      {{"Id": "a", "Method": "SetActive", "MethodParams": {{"Target": "Logo", "Active": {}}}}}]}})",
                                                event, isActive)));
  }
  Open();
  EXPECT_FALSE(FindActive("Arrows/Previous"));
  ASSERT_TRUE(Tap("Arrows/Next"));
  RunFor(0.5);
  // Four cards in three columns leave one column to scroll, so the page stops short at the end and
  // the arrow for more disappears.
  EXPECT_EQ(Column(), 1);
  EXPECT_TRUE(FindActive("Logo")) << "each start has its end";
  EXPECT_FALSE(FindActive("Arrows/Next"));
  ASSERT_TRUE(Tap("Arrows/Previous"));
  RunFor(0.5);
  EXPECT_EQ(Column(), 0);
}

TEST_F(LobbyTest, ACardThatCannotBeBuiltIsABlankCell) {
  // The first three snipes fail in different ways: one isn't defined, one names a missing document
  // and one a missing parent. The usable ones come after them, to show that a failure doesn't end
  // the list.
  Publish("GameSnipes", Json::Parse(R"({
      "SnipeMappings": [{"GameName": "G2", "SnipeIds": ["Unknown", "NoDocument", "NoParent", "Card", "New"]}],
      "Snipes": [{"Id": "NoDocument", "ConfigId": "NoSuchDocument", "Parent": "Card"},
                 {"Id": "NoParent", "ConfigId": "NewBanner", "Parent": "Nowhere"},
                 {"Id": "Card", "ConfigId": "NewBanner", "Parent": "Card"},
                 {"Id": "New", "ConfigId": "NewBanner", "Parent": "Card"}]})"));
  items[0].Set("Element", "NoSuchDocument");
  items[1].Set("Model", "NewBanner");  // it has no variables, so the card finds no template
  items[2].Set("BindingModules", Json::Array({"nosuchmodule"}));
  items[3].Set("GameName", "NoSuchGame");
  Open();
  EXPECT_FALSE(FindActive("G0"));
  EXPECT_FALSE(FindActive("G1"));
  // The unknown binding module doesn't stop this card, which still gets its banner, while entries
  // 0, 1 and 3 stay blank without harming their neighbours.
  EXPECT_TRUE(FindActive("ListItem2/G2/Banner"));
  EXPECT_FALSE(FindActive("ListItem3/Card"));
}

TEST_F(LobbyTest, AnEntryIsShownWhenAllItsConditionsHold) {
  conditions =
      Json::Parse(R"({"New": {"PlayerLevelCondition": {"Max": 1}}, "Old": {"PlayerLevelCondition": {"Min": 9}}})");
  items.resize(5);
  // An empty list of conditions hides the entry, unlike G0, which has no list at all. G2 is hidden
  // because an unknown condition doesn't hold.
  items[1].Set("TessivarConditions", Json::Array());
  items[2].Set("TessivarConditions", Json::Array({"New", "Nothing"}));
  items[3].Set("TessivarConditions", Json::Array({"Old", "Nothing"}));
  items[4].Set("TessivarConditions", Json::Array({"New"}));
  Open();
  std::vector<std::string> games;
  for (const ListItemData& cell : List().Cells()) games.push_back(cell.game->id);
  EXPECT_THAT(games, ElementsAre("G0", "G4"));
  // Both G2 and G3 name the unknown condition, but the message comes once: for G3, "Old" has
  // failed already and the rest isn't looked up.
  EXPECT_THAT(log.Take(),
              testing::Contains(testing::Field(&LogCapture::Line::text, testing::HasSubstr("key: Nothing"))).Times(1));
}

TEST_F(LobbyTest, AMissingOrUnusableDocumentGivesADialogAndARetry) {
  // The first document is null, and the second asks for a grid without columns.
  for (const Json& document : {Json(), Document("Lobby").Set("VisibleGridSize", Json::Object({{"x", 0}}))}) {
    Publish("Lobby", document);
    // Withdraws all edits when the message appears, so the retry finds the sample lobby with its
    // own games. That is why LanternMoor is awaited and not G0.
    onMessage = [&](const std::string&) { documents.edited.clear(); };
    messages.clear();
    StartProgram();
    ASSERT_TRUE(RunUntil([&] { return FindActive("LanternMoor") && IsHome(); }));
    EXPECT_THAT(messages, testing::SizeIs(1));
    StopProgram();
  }
}

TEST_F(LobbyTest, ABrokenAssetManifestGivesADialogAndARetryInsteadOfAnEmptyLobby) {
  // Only the first reply is broken, so a retry after the dialog gets a usable manifest.
  server.Misbehave({.path = "assets", .trouble = server::Trouble::BrokenJson, .times = 1});
  Open();
  EXPECT_TRUE(RunUntil([&] { return FindActive("G0/Card") && IsHome(); }));
  EXPECT_THAT(messages, testing::Not(IsEmpty()));
}

TEST_F(LobbyTest, OnlyTheLobbyThatIsShownOpensTheInbox) {
  showsLobbyPrompts = true;
  Responder inboxDialog;
  bindMore = [&](TestModule& module) {
    module.Rebind<sequencer::IActionResponder>().To(inboxDialog).ToName(EventActionSystem::Inbox).CrossContext();
  };
  Publish("EventActionPresets", Json::Parse(R"({"Presets": [{"PresetId": "Inbox", "Action": {"System": "Inbox"}},
      {"PresetId": "Home", "Action": {"System": "Lobby2", "SystemType": "Lobby"}}]})"));
  Publish("TessivarEvents", Json::Object());
  Open();
  ServerAccount().level = 4;  // with its letter
  // The reply is held back so that the first of the two lobbies can be gone when it arrives. Both
  // have asked for the letters, but only one may open the inbox.
  server.Misbehave({.path = "inbox", .trouble = server::Trouble::Delay});
  Reopen();
  Reopen();
  RunFor(10);
  EXPECT_THAT(inboxDialog.started, testing::SizeIs(1));
  StopProgram();
}

TEST_F(LobbyTest, ACampaignCanWaitUntilThePlayerHasClosedTheNewLetters) {
  showsLobbyPrompts = true;
  // The campaign is triggered by the closing of the messages, and its action goes to the fixture's
  // responder, so its start can be seen without a screen. It must not happen while the dialog is
  // open, even after a second.
  Publish("TessivarEvents", Json::Parse(R"({"Actions": {"Open": {"System": "Game", "ActionId": "G3"}},
      "Campaigns": {"News": {"Enabled": true, "Triggers": ["LobbyMessagesClosed"], "Actions": ["Open"]}}})"));
  Open();
  ServerAccount().level = 4;  // with its letter
  Reopen();
  ASSERT_TRUE(RunUntil([&] { return FindActive("InboxDialog"); }));
  RunFor(1);
  EXPECT_THAT(games.started, IsEmpty());
  Get<ui::IDialogQueueManager>().CloseCurrentDialog(true);
  EXPECT_TRUE(RunUntil([&] { return !games.started.empty(); }));
}

TEST_F(LobbyTest, ACollectionCardShowsItsProgressAndOpensItsBook) {
  Responder dialogs;
  bindMore = [&](TestModule& module) {
    module.Rebind<sequencer::IActionResponder>().To(dialogs).ToName(EventActionSystem::Dialog).CrossContext();
  };
  Publish("GameCard", Document("GameCard").Set("EventSequences", Json::Parse(R"([
      {"Id": "Init", "Root": "a", "Items": [{"Id": "a", "Method": "CreateCollectionButton", "MethodParams": {"Target": "Card"}}]},
      {"Id": "CreateCollectionDecoration", "Root": "a", "Items": [{"Id": "a", "Method": "SetText",
        "MethodParams": {"Target": "Card/Name", "Text": "@{CollectionId} @{CollectiblesNumOwned}"}}]},
      {"Id": "UpdateCollectionDecoration", "Root": "a", "Items": [{"Id": "a", "Method": "SetText",
        "MethodParams": {"Target": "Card/Name", "Text": "now @{CollectiblesNumOwned}"}}]}])")));
  ShowCollections();
  Open();
  EXPECT_EQ(FindActive("ListItem1/Name")->GetComponent<Text>()->GetText(), "C1 0");
  auto& collections = Get<meta::CollectionDataModel>();
  // One collectible of C1 is now owned. The text is checked without running a frame, so the card
  // has to hear of the change directly, through the event for an update and not the one for its
  // creation.
  collections.SetUpdatedCollectionState({"C1", 0, {{"Fox"}}});
  EXPECT_EQ(FindActive("ListItem1/Name")->GetComponent<Text>()->GetText(), "now 1");
  ASSERT_TRUE(Tap("ListItem2/Card"));
  EXPECT_THAT(dialogs.started, ElementsAre("Book C2"));
  StopProgram();
}

TEST_F(LobbyTest, ABookScrollsToItsCardWhichIsTheSelectedOneWhereThatIsInView) {
  Responder dialogs;
  bindMore = [&](TestModule& module) {
    module.Rebind<sequencer::IActionResponder>().To(dialogs).ToName(EventActionSystem::Dialog).CrossContext();
  };
  ShowCollections();
  struct Case {
    int columns, card, column;
  };
  // With five columns the card is brought to the selected place, two after the scroll index: 4 - 2
  // = 2 and 3 - 2 = 1, while 11 - 2 = 9 is limited to 12 - 5 = 7. With two columns that place is
  // out of view, so the list scrolls just far enough to show the card. Card 6 stays at column 6
  // because the case before it left the list there, so the order of the cases matters.
  for (const Case& c :
       {Case{2, 1, 0}, {2, 7, 6}, {2, 6, 6}, {2, 11, 10}, {2, 0, 0}, {5, 4, 2}, {5, 3, 1}, {5, 11, 7}}) {
    // The program restarts only when the number of columns changes. The fixture begins with three,
    // so the first case opens it as well.
    if (std::exchange(columns, c.columns) != c.columns) {
      StopProgram();
      Open();
    }
    Get<sequencer::IActionRouter>().StartAction(
        Get<meta::CollectionDataModel>().GetScrollableCollectionBookDialogAction(c.card,
                                                                                 GetCollectionIds(List().Cells())));
    RunFor(1);
    EXPECT_EQ(Column(), c.column) << c.card << " of " << c.columns;
  }
  StopProgram();
}

TEST_F(LobbyTest, TheNavigationWidgetTellsLockedFeaturesApartAndExplainsAClosedInbox) {
  // The event for a locked button carries the button's own name as GameName, so the sequence can
  // write the level on the button that was tapped.
  Publish("GameCard", Json::Parse(R"({
      "Decorations": [{"Id": "B", "Prefab": {"Bundle": "dunmarrow/common", "Asset": "Widgets/Button"}}],
      "Views": [{"GameObjectName": "Saga", "InstantiatableId": "B", "Offset": [0, 300, -5]},
                {"GameObjectName": "Gacha", "InstantiatableId": "B", "Offset": [0, 100, -5]},
                {"GameObjectName": "Post", "InstantiatableId": "B", "Offset": [0, -100, -5]},
                {"GameObjectName": "Collections", "InstantiatableId": "B", "Offset": [0, -300, -5]}],
      "EventSequences": [
        {"Id": "Init", "Root": "a", "Items": [{"Id": "a", "Method": "NavigationWidgetButtonCreate",
          "MethodParams": {"Targets": ["Saga", "Gacha", "Post", "Collections"]}}]},
        {"Id": "WidgetButtonLockPressed", "Root": "a", "Items": [{"Id": "a", "Method": "SetText",
          "MethodParams": {"Target": "@{GameName}/Text", "Text": "@{UnlockLevel}"}}]}]})"));
  items = {Json::Object({{"Element", "GameCard"}})};
  Publish("ClientMeta", Json::Object());
  Open();
  ASSERT_TRUE(Tap("Saga"));
  EXPECT_EQ(FindActive("Saga/Text")->GetComponent<Text>()->GetText(), "5");
  ASSERT_TRUE(Tap("Post"));
  EXPECT_TRUE(FindActive("Post/InboxTooltip"));
  // A second tap on the same button closes the tooltip again, and the short wait leaves time for
  // it to disappear.
  ASSERT_TRUE(Tap("Post"));
  RunFor(0.4);
  EXPECT_FALSE(FindActive("InboxTooltip"));
}

}  // namespace

}  // namespace velkor::lobby
