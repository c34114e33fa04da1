#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/slot_fixture.h"

namespace velkor::startup {
namespace {

using sequencer::EventActionSystem;

struct CompositionTest : SlotTest, testing::WithParamInterface<const char*> {
  void SetUp() override { edition = GetParam(); }
};

TEST_P(CompositionTest, EveryModuleNameGivesAModule) {
  StartProgram();
  // Remote documents may use any of these names, whether or not the sample edition does.
  for (const char* name : {"adjacent",
                           "agegatecontroller",
                           "basicdice",
                           "basicgacha",
                           "basicpicker",
                           "basicreel",
                           "basicslots",
                           "basicwheel",
                           "campaignquestwidget",
                           "casualgame",
                           "collectionbook",
                           "collectioninventory",
                           "configurableanimationreels",
                           "consumableinventory",
                           "consumableinventorytutorial",
                           "crumbleton",
                           "dynamicreels",
                           "elementprofile",
                           "elementsslotssignallistener",
                           "fallingreels",
                           "felganstore",
                           "gamecard",
                           "gdpr",
                           "glyphwell",
                           "inapppurchase",
                           "inbox",
                           "interactivepicker",
                           "lobbyitem",
                           "localslots",
                           "lunet",
                           "manager",
                           "multicontextbonusgame",
                           "nodeleaderboard",
                           "paytable",
                           "pellaq",
                           "progressiveeducation",
                           "purchasebonus",
                           "questdialog",
                           "questleaderboard",
                           "reelwheel",
                           "sagalobbycard",
                           "sagamap",
                           "sagaquestwidget",
                           "testerlunet",
                           "timeline",
                           "triggeredoffer",
                           "tutorialquestioncontroller",
                           "velkorbasicdice",
                           "velkorbasicgacha",
                           "velkorbasicpicker",
                           "velkorbasicreel",
                           "velkorbasicslots",
                           "velkorbasicwheel",
                           "velkormulticontextbonusgame",
                           "ways",
                           "widgetexpander",
                           "zoneleaderboard"}) {
    EXPECT_TRUE(Get<FeatureRegistry>().Modules().Make(name, program->Root())) << name;
  }
}

TEST_P(CompositionTest, EveryActionSystemHasItsResponderUnderAnySwitch) {
  using enum EventActionSystem;
  for (const bool isOn : {true, false}) {
    configure = [isOn](AppConfig& config) {
      config.iapEnabled = config.offlineEnabled = config.sagaEnabled = config.gachaEnabled = isOn;
      config.helpshiftEnabled = config.assetbundlesEnabled = config.hasCheats = isOn;
    };
    StartProgram();
    Context& root = program->Root();
    for (const auto system :
         {None,     Game,        Dialog, Lobby,       Rewards,        Wallet,          InAppPurchase, GameActions,
          Tessivar, UtilActions, Coupon, Previous,    Dravio,         Social,          Quest,         Lobby2,
          Pellaq,   SagaMap,     Inbox,  Advertising, TriggeredOffer, ExpectedReroute, Tutorial}) {
      EXPECT_TRUE(root.TryGet<sequencer::IActionResponder>(system)) << EnumName(system) << " with " << isOn;
    }
    for (const auto system : {Root, AdditiveGame, Lunet, Cheat}) {
      EXPECT_FALSE(root.TryGet<sequencer::IActionResponder>(system)) << EnumName(system);
    }
    EXPECT_THAT(root.CheckBindings(), testing::IsEmpty());
    StopProgram();
  }
}

TEST_P(CompositionTest, EveryKindOfGameCanBeBuilt) {
  StartProgram();
  for (const char* kind :
       {"BasicSlots", "LocalSlots", "BasicDice", "BasicGacha", "BasicPicker", "BasicWheel", "InteractivePicker",
        "ReelWheel", "MultiContextBonusGame", "BasicReel", "Crumbleton", "Glyphwell"}) {
    EXPECT_TRUE(Get<FeatureRegistry>().Table<games::GameKinds>().Find(kind)) << kind;
  }
}

INSTANTIATE_TEST_SUITE_P(Editions, CompositionTest, testing::Values("partner", "social", "regional"),
                         [](const auto& info) { return std::string(info.param); });

using GameCompositionTest = SlotTest;

TEST_F(GameCompositionTest, AnActionMayNameTheModulesThatItsKindOfGameHas) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  sequencer::EventAction action(EventActionSystem::Game, "BasicSlots", "LanternMoor");
  action.bindingModules = {"VelkorBasicSlots", "basicslots"};
  Get<sequencer::IActionRouter>().StartAction(action);
  EXPECT_TRUE(RunUntil([this] { return FindActive("SpinButton") && IsHome(); }, 10));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace
}  // namespace velkor::startup
