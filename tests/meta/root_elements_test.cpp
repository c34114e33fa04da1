/*
 * Runs the whole client with an edited list of root elements and checks which of their objects are
 * active. The list is set before StartAtHome; then a test may change the screen or a timer and
 * look the objects up by name. A reference taken earlier tells whether the old object lived on or
 * a new one of the same name took its place.
 */
#include "meta/timers/active_timers_model.h"
#include "tests/support/edited_program_fixture.h"

namespace velkor::meta {
namespace {

using testing::Contains, testing::HasSubstr;

struct RootElementsTest : EditedProgramTest {
  /// An element whose object has its id as its name.
  void AddElement(const std::string& id, std::string_view element = "{}") {
    documents.edited[id] = Json::Object({{"GameObjectName", id}, {"Element", Json::Parse(element)}});
  }
  // The doubled braces are fmt's escapes for single ones.
  static std::string WaitingIn(std::string_view event, int milliseconds) {
    return fmt::format(R"({{"EventSequences": [{{"Id": "{}", "Root": "wait", "Items":
        [{{"Id": "wait", "Method": "Wait", "MethodParams": {{"Duration": {}}}}}]}}]}})",
                       event, milliseconds);
  }
};

TEST_F(RootElementsTest, FollowTheScreenAndNoBrokenOneHoldsItUp) {
  // An entry without SubViewEventActions shows in the lobby and in the slot, while the empty list
  // of the first InSlot must not bring it to the lobby.
  Edit("RootElementsMeta", R"({"RootElements": [
      {"ElementConfigId": "NoDocument"}, {"ElementConfigId": "NoElement"}, {"ElementConfigId": "NoTemplate"},
      {"ElementConfigId": "NoModule", "BindingModules": ["missing"]},
      {"ElementConfigId": "EndlessInit"}, {"ElementConfigId": "EndlessIntro"}, {"ElementConfigId": "EndlessOutro"},
      {"ElementConfigId": "Everywhere"},
      {"ElementConfigId": "Rebuilt", "NeverPersistOnTransition": true},
      {"ElementConfigId": "InLobby", "SubViewEventActions": [{"System": "Lobby2"}]},
      {"ElementConfigId": "InSlot", "SubViewEventActions": []},
      {"ElementConfigId": "InSlot", "SubViewEventActions": [{"System": "None", "SystemType": "BasicSlots"}]}]})");
  documents.edited["NoDocument"] = Json();
  Edit("NoElement", "{}");
  AddElement("NoTemplate", R"({"Decorations": [{"Id": "A", "Prefab": {"Bundle": "missing", "Asset": "A"}}],
                               "Views": [{"GameObjectName": "A", "InstantiatableId": "A"}]})");
  // 100,000,000 ms is nearly 28 hours, so the screens are reached only if nothing waits for these
  // events to finish.
  for (const char* event : {"Init", "Intro", "Outro"})
    AddElement(std::string("Endless") + event, WaitingIn(event, 100'000'000));
  for (const char* id : {"NoModule", "Everywhere", "Rebuilt", "InLobby", "InSlot"}) AddElement(id);
  // The waits would not hold anything up if animations were skipped. Frames of 100 ms keep their
  // number low, ten to a second.
  skipsAnimations = false;
  frameTime = std::chrono::milliseconds(100);

  StartAtHome();
  const Ref<GameObject> everywhere = FindActive("Everywhere"), rebuilt = FindActive("Rebuilt");
  EXPECT_TRUE(everywhere && rebuilt && FindActive("InLobby"));
  EXPECT_FALSE(FindActive("InSlot") || FindActive("NoModule"));
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("invalid 'Element' object ConfigID:NoElement")));

  AddElement("NoElement");
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(everywhere && FindActive("InSlot"));
  EXPECT_TRUE(!rebuilt && FindActive("Rebuilt"));
  EXPECT_FALSE(FindActive("InLobby"));
  EXPECT_TRUE(FindActive("NoElement")) << "one that failed is tried again";
  EXPECT_TRUE(LeaveSlot());
}

TEST_F(RootElementsTest, AnElementMayBeAWidgetAndADialogOfTheQuest) {
  Edit("RootElementsMeta", R"({"RootElements": [{"ElementConfigId": "Both", "BindingModules": [
      "campaignquestwidget", "questdialog", "questleaderboard"]}]})");
  AddElement("Both");
  StartAtHome();
  EXPECT_TRUE(FindActive("Both")) << testing::PrintToString(TakeErrors());
}

TEST_F(RootElementsTest, WithoutTheirDocumentThereAreNone) {
  // Here the list itself is missing, and the start still has to reach home.
  documents.edited["RootElementsMeta"] = Json();
  StartAtHome();
  EXPECT_FALSE(FindActive("HourlyBonusWidget"));
}

TEST_F(RootElementsTest, ATimerThatRestartsDuringTheOutroKeepsItsWidget) {
  Edit("RootElementsMeta", R"({"RootElements": [{"ElementConfigId": "SaleWidget", "RequiredDravioTags": ["Sale"]}]})");
  AddElement("SaleWidget", WaitingIn("Outro", 1000));
  skipsAnimations = false;
  StartAtHome();
  EXPECT_FALSE(FindActive("SaleWidget"));

  auto& timers = Get<ActiveTimersModel>();
  // The tag in the last field is the one SaleWidget requires; CancelTimer goes by the name in the
  // first.
  const ActiveTimerConfig sale{"Sale", std::chrono::seconds(4), {"Sale"}};
  timers.StartTimer(sale);
  RunFor(0.5);
  const Ref<GameObject> first = FindActive("SaleWidget");
  timers.CancelTimer("Sale");
  RunFor(0.5);
  ASSERT_TRUE(first) << "it plays its outro";

  // One second after the first start, the outro of 1 s is half played. It ends near 1.5 s, and the
  // running timer then gets a new object, seen at 3 s. The timer ends at 5 s and the second outro
  // near 6 s, so nothing is left at 7 s.
  timers.StartTimer(sale);
  RunFor(2);
  EXPECT_TRUE(!first && FindActive("SaleWidget"));
  RunFor(4);
  EXPECT_FALSE(FindActive("SaleWidget"));
}

}  // namespace
}  // namespace velkor::meta
