/*
 * Checks that the parts of the program are wired together in each edition: module names, action
 * responders, kinds of game and the receivers of the startup reply. The edition is chosen in
 * SetUp, and each test body then starts the program. Most checks look things up by name or enum
 * value, as remote documents do, so a forgotten registration shows up here and not in a player's
 * session. The tests at the end open real slots, with the modules named by the action or with one
 * setting changed.
 */
#include "commerce/purchases/purchase_package_store.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/model/quessa_counters_model.h"
#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "network/controllers/common_response_processor.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/slot_fixture.h"

namespace velkor::startup {
namespace {

using sequencer::EventActionSystem;

// The parameter is the name of an edition, and each TEST_P below runs once for each of them.
struct CompositionTest : SlotTest, testing::WithParamInterface<const char*> {
  // GoogleTest calls SetUp before the test body, so the edition is set by the time StartProgram
  // needs it.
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
    // An EXPECT with the name attached, so one run lists all the names that are missing.
    EXPECT_TRUE(Get<FeatureRegistry>().Modules().Make(name, program->Root())) << name;
  }
}

TEST_P(CompositionTest, EveryActionSystemHasItsResponderUnderAnySwitch) {
  using enum EventActionSystem;
  // The switches are turned on together and then off together; mixtures aren't tried. A responder
  // must therefore not depend on the feature behind a switch being enabled.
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
      // TryGet reports a missing binding as false, so the loop can go on and name each system that
      // lacks a responder.
      EXPECT_TRUE(root.TryGet<sequencer::IActionResponder>(system)) << EnumName(system) << " with " << isOn;
    }
    // These must stay absent from the root even with cheats enabled. AdditiveGame and Cheat are
    // answered in the context of a slot. A new enumerator has to be added to one of the two lists
    // by hand.
    for (const auto system : {Root, AdditiveGame, Lunet, Cheat}) {
      EXPECT_FALSE(root.TryGet<sequencer::IActionResponder>(system)) << EnumName(system);
    }
    EXPECT_THAT(root.CheckBindings(), testing::IsEmpty());
    // The next round needs a program built with the other settings, so this one is stopped first.
    StopProgram();
  }
}

TEST_P(CompositionTest, EveryKindOfGameCanBeBuilt) {
  StartProgram();
  for (const char* kind :
       {"BasicSlots", "LocalSlots", "BasicDice", "BasicGacha", "BasicPicker", "BasicWheel", "InteractivePicker",
        "ReelWheel", "MultiContextBonusGame", "BasicReel", "Crumbleton", "Glyphwell"}) {
    // Only looks the kind up in the table; no game is opened here.
    EXPECT_TRUE(Get<FeatureRegistry>().Table<games::GameKinds>().Find(kind)) << kind;
  }
}

// It comes before the boot has loaded anything, so each receiver has to listen from the start.
TEST_P(CompositionTest, EveryPartOfTheStartupReplyReachesItsFeature) {
  // Replaces the usual start with the services alone, so the replies below are dispatched by this
  // test and don't come from a boot.
  start = [](Program& program) { program.StartServices(); };
  StartProgram();
  // Each part holds just enough to be recognised in its feature afterwards. Empty objects such as
  // "Moon", "Small" and FailedSagaQuest matter too: their presence is what gets checked. The reply
  // is shared and constant because some steps below are handed the pointer and others a reference.
  const auto reply = std::make_shared<const network::StartUpResponse>(Read<network::StartUpResponse>(Json::Parse(R"({
    "NextHourlyBonusCollectAt": "2024-03-05T13:00:00Z",
    "PunchCard": {"HasUnclaimedAward": true},
    "PurchaseBonusState": {"CampaignId": "Stamps"},
    "ProgressivePools": {"Moon": {}},
    "QuestsV2": {"Actives": [{"QuestId": "joined"}]},
    "Common": {
      "Balances": {"Credits": 1234, "Experience": 7},
      "LevelUpEvent": {"Level": 3},
      "LoyaltyAccumulator": {"BananaFillPercent": 40},
      "Counters": {"Inventory": {"Spins": {"Count": 5}}},
      "Boosts": {"ConsumableBoosts": [{"ConsumableId": "Luck"}]},
      "Consumables": {"Inventory": {"Luck": {"Count": 2}}},
      "PurchasePackages": {"PackageAwards": {"Small": {}}},
      "PreviewQuests": [{"QuestId": "offered", "QuestCampaignItemRoundCount": 1, "QuestCampaignRoundCount": 1}],
      "UnlockedSagaZone": true,
      "FailedSagaQuest": {}
    }
  })")));
  auto& steps = Get<network::StartupReplySteps>();
  // Each dispatch is followed at once by a look at the model it should have changed, so a failure
  // points to a single receiver.
  steps.hourlyBonus.Dispatch(*reply);
  EXPECT_TRUE(Get<meta::HourlyBonusModel>().TimeUntilHourlyBonus());
  steps.punchCard.Dispatch(*reply);
  EXPECT_TRUE(Get<meta::PellaqController>().HasUnclaimedAward());
  steps.purchaseBonus.Dispatch(*reply);
  EXPECT_EQ(Get<meta::PurchaseBonusController>().State().campaignId, "Stamps");
  steps.progressivePools.Dispatch(reply);
  EXPECT_TRUE(Get<jackpots::ProgressivesMetaModel>().GetProgressivePoolStateData("Moon"));

  int level = 0;
  // The level is announced by a signal, so the listener must be there before Process runs. The
  // level then goes from 0 to 3.
  const Subscription levelUp = Get<EventManager>().updatedUserLevelSignal.AddListener([&](int to) { level = to; });
  // The Common part goes through its own processor, not through the steps. Dereferencing it relies
  // on the JSON above having that part.
  Get<network::CommonResponseProcessor>().Process(*reply->common, {});
  EXPECT_EQ(level, 3);
  const auto& player = Get<player::PlayerProgressManager>();
  EXPECT_EQ(player.CreditsBalance(), 1234);
  // Asks only whether there is a value; the 40 percent itself isn't compared.
  EXPECT_TRUE(player.LoyaltyAccumulatorBalance());
  EXPECT_EQ(Get<meta::QuessaCountersModel>().GetCounter("Spins").count, 5);
  EXPECT_EQ(Get<meta::QuessaBoostsModel>().GetBoosts().size(), 1u);
  EXPECT_EQ(Get<meta::QuessaConsumablesModel>().GetConsumable("Luck").count, 2);
  EXPECT_TRUE(Get<commerce::PurchasePackageStore>().Packages().packageAwards.Contains("Small"));
  EXPECT_TRUE(Get<meta::SagaMapMetaModel>().unlockedSagaZone);
  EXPECT_TRUE(Get<meta::SagaQuestModel>().failedSagaQuest);
  // The offered quest in PreviewQuests came with the Common part, so this is checked before the
  // quests step below is dispatched.
  EXPECT_TRUE(Get<meta::QuestMetaModel>().IsUpdating());
  // A task that still runs shows that a receiver has taken up the joined quest; the test doesn't
  // wait for it to end.
  EXPECT_TRUE(steps.quests.Dispatch(reply).IsRunning());
}

INSTANTIATE_TEST_SUITE_P(Editions, CompositionTest, testing::Values("partner", "social", "regional"),
                         [](const auto& info) { return std::string(info.param); });

using GameCompositionTest = SlotTest;

// The alias names a suite without a parameter, so this test and the next run once and not for each
// edition.
TEST_F(GameCompositionTest, AnActionMayNameTheModulesThatItsKindOfGameHas) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  sequencer::EventAction action(EventActionSystem::Game, "BasicSlots", "LanternMoor");
  // One name has capitals and the other has none, while the list of module names above is all in
  // lower case, so the lookup must accept either spelling.
  action.bindingModules = {"VelkorBasicSlots", "basicslots"};
  Get<sequencer::IActionRouter>().StartAction(action);
  // Gives the slot ten seconds to show its button. The check for errors afterwards catches modules
  // that were refused although the game opened.
  EXPECT_TRUE(RunUntil([this] { return FindActive("SpinButton") && IsHome(); }, 10));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GameCompositionTest, ASlotPlaysHoweverTheApplicationIsConfigured) {
  using Change = void (*)(AppConfig&);
  // The first element spells out the pair's type, from which the type of the whole list is
  // deduced. The lambdas capture nothing, so they convert to plain function pointers.
  for (const auto& [name, change] :
       {std::pair<const char*, Change>{"without purchases", [](AppConfig& config) { config.iapEnabled = false; }},
        {"without bundles", [](AppConfig& config) { config.assetbundlesEnabled = false; }},
        {"without offline mode", [](AppConfig& config) { config.offlineEnabled = false; }},
        {"without cheats", [](AppConfig& config) { config.hasCheats = false; }},
        {"without scripts", [](AppConfig& config) { config.eventExecutorType = EventExecutorType::JsonOnly; }},
        {"scripts first", [](AppConfig& config) { config.eventExecutorType = EventExecutorType::LuaPreferred; }}}) {
    SCOPED_TRACE(name);
    // Each round changes one setting and leaves the rest as the fixture has them, so a failure
    // names its cause through the trace.
    configure = change;
    // OpenSlot has to come after configure is set, because the setting must be in place when the
    // program starts.
    ASSERT_TRUE(OpenSlot());
    EXPECT_TRUE(Spin());
    // A spin can succeed while something else complains, so the errors of each round are checked
    // as well.
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    // Stops the program so that the next round starts one with its own setting.
    StopProgram();
  }
}

}  // namespace
}  // namespace velkor::startup
