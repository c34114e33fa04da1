/*
 * Fills DeveloperCheat with buttons grouped by tab, so these cheats need no code in the panel.
 * Init registers them all, and nothing else happens until a button calls its callback with the
 * texts of its input fields. Callbacks then start a routed action, change a model directly, or
 * start a coroutine in tasks_ when they have to wait. Many of them capture this, so the builder
 * has to live as long as its buttons can be pressed.
 */
#include "devtools/cheats/developer_cheat_builder.h"

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "config/client_meta_config.h"
#include "config/config_loader.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/developer_cheat.h"
#include "devtools/cheats/saga_cheats.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "framework/context.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "games/core/context/game_engine_sub_view_adapter.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "meta/offers/triggered_offer_controller.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "network/award_info_utils.h"
#include "platform/notifications/notification_manager.h"
#include "sequencer/init_data.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::devtools {
namespace {

using network::AwardInfoUtils;
using sequencer::EventAction;
using sequencer::EventActionPreset;
using sequencer::EventActionSystem;
using Inputs = DeveloperCheatItem::Inputs;

const char* NameOf(bool flag) { return flag ? "True" : "False"; }

void Start(Uses<sequencer::IActionRouter> services, const EventAction& action) {
  services.Get<sequencer::IActionRouter>().StartAction(action);
}

EventAction ElementDialog(std::string configId) {
  return EventAction(EventActionSystem::Dialog, "LunetDialog", std::move(configId));
}

// The same dialog action with the "sagamap" binding module added, which the mini map dialogs here
// are started with.
EventAction MiniMapDialog(std::string configId) {
  EventAction action = ElementDialog(std::move(configId));
  action.bindingModules = {"sagamap"};
  return action;
}

EventAction TimerTrigger(std::string timerId) {
  return EventAction(EventActionSystem::Dravio, "Trigger", std::move(timerId));
}

/// In whole milliseconds.
int64_t Measure(int count, const std::function<void(int index)>& step) {
  const DeviceClock clock;
  const Stopwatch stopwatch(clock);
  for (int i = 0; i < count; ++i) step(i);
  // The cast cuts off the fraction, so 2.9 ms is reported as 2 and a short run may show 0. Use a
  // count large enough to matter.
  return std::chrono::duration_cast<std::chrono::milliseconds>(stopwatch.Elapsed()).count();
}

void MeasurePrefs(PlayerPrefs& prefs, int count) {
  const auto key = [](int index) { return fmt::format("key{}", index); };
  // Writing must come first, so that the reads below find their keys.
  CheatLog().Warn("PlayPrefs Time of setting {} records : {} ms", count,
                  Measure(count, [&](int i) { prefs.SetString(key(i), key(i)); }));
  CheatLog().Warn("PlayPrefs Time of reading {} records : {} ms", count,
                  Measure(count, [&](int i) { prefs.GetString(key(i)); }));
  // Cleans up outside the measured time. Entries that already had the names "key0", "key1" and so
  // on are overwritten above and lost here.
  for (int i = 0; i < count; ++i) prefs.DeleteKey(key(i));
}

/// For a profiler. Only in a game.
void CreateEventParams(Uses<ui::IMainController> services, int count) {
  // Each step may come up empty: another kind of subview, a game without a context, or a context
  // without the factory. The loop below then doesn't run.
  const auto* game = dynamic_cast<games::GameEngineSubViewAdapter*>(services.Get<ui::IMainController>().GetSubview());
  auto* factory = game && game->GetContext() ? game->GetContext()->TryGet<ui::RootEventParamsFactory>() : nullptr;
  for (int i = 0; factory && i < count; ++i) {
    factory->CreateEventParams();
    factory->CreateEventParams("Pause");
  }
}

void ShowTestAward(Uses<network::AwardInfoUtils, ui::IFelganDialogDisplayer> services, const Inputs& inputs) {
  constexpr int kBoosters = 100;
  std::vector<network::AwardItemInfo> items;
  // Text that isn't a whole number, an empty field included, leaves the chips out and still shows
  // the award with the rest.
  if (const auto chips = ParseInteger<int>(Trim(inputs[0]))) {
    items.push_back(AwardInfoUtils::CreateAwardItemInfoCurrency(network::MetaCurrencyTypes::Chips, *chips));
  }
  for (const std::string& shortId : {inputs[1], inputs[2]}) {
    auto booster =
        services.Get<AwardInfoUtils>().CreateAwardItemInfoConsumableFromConsumableShortId(shortId, kBoosters);
    // A short id that yields no item is skipped in the same way.
    if (booster) items.push_back(*std::move(booster));
  }
  services.Get<ui::IFelganDialogDisplayer>().ShowAward(ui::AwardDialogType::FelganAward,
                                                       AwardInfoUtils::CreateAwardInfo(std::move(items)));
}

}  // namespace

// The order of these calls sets the order of the tabs. A second call would replace the cheats
// under their ids and not double them.
void DeveloperCheatBuilder::Init() {
  AddDeveloperTab();
  AddSagaTab();
  cheats_.AddCheatButton("Timeline", "TimelineDemo", [this] {
    EventAction action = ElementDialog("TimelineDemo2");
    action.bindingModules = {"Timeline"};
    Start(services_, action);
  });
  AddOfferTabs();
  AddPurchaseBonusTab();
  AddTestTab();
  AddBoosterStoreTab();
}

void DeveloperCheatBuilder::AddDeveloperTab() {
  const std::string tab = "Developer";
  cheats_.AddCheatButton(tab, "ThrowException", &Crash::ThrowException);
  // Runs in tasks_, so the exception arises inside a task, unlike the one above, which is thrown
  // straight from the button's callback.
  cheats_.AddCheatButton(tab, "ThrowCoException", [this] { tasks_.Start(Crash::CoThrowException()); });
  cheats_.AddCheatButton(tab, "ThrowMemException", [this] { crash_.ThrowMemException(); });
  cheats_.AddCheatButton(tab, "InfiniteLoop", [] { Crash::InfiniteLoop(1); });
  cheats_.AddCheatButton(tab, "Start Timer", {"TimerId"},
                         [this](const Inputs& in) { Start(services_, TimerTrigger(in[0])); });
  cheats_.AddCheatButton(tab, "Start Hourly Bonus Timer",
                         [this] { Start(services_, TimerTrigger("HourlyBonusEvent")); });
  cheats_.AddCheatButton(tab, "TestDialog", [this] { tasks_.Start(CoParseTestDialog()); });
}

void DeveloperCheatBuilder::AddSagaTab() {
  const std::string tab = "Custom";
  auto& saga = services_.Get<SagaCheats>();
  cheats_.AddCheatButton(tab, "questquery",
                         [this] { services_.Get<QuestsCheatApiController>().QueryQuestState().Detach(); });
  cheats_.AddCheatButton(tab, "LunetSagaMapTest", [this] {
    const auto [a, b] = DrawNodeChanges({"z1", "z1_n8"}, {"z1", "z1_n9"});
    ShowMiniMap(a, b);
  });
  cheats_.AddCheatButton(tab, "SagaStaticMiniMap",
                         [this] { Start(services_, MiniMapDialog("SagaStaticMiniMapDialog")); });
  // Uses Add because the caption differs from the id; AddCheatButton would show the id.
  cheats_.Add(tab, "zoneunlock", DeveloperCheatItem{"Zone Unlock Test", {"ZoneId"}, [&saga](const Inputs& in) {
                                                      saga.ShowZoneUnlockDialog(in[0]);
                                                    }});
  cheats_.Add(tab, "zonecomplete", DeveloperCheatItem{"Zone Complete Test", {"ZoneId"}, [&saga](const Inputs& in) {
                                                        saga.ShowZoneCompleteDialog(in[0]);
                                                      }});
  cheats_.AddCheatButton(tab, "SagaMiniMapAutoCheat", {"ZoneId", "NodeId"}, [this](const Inputs& in) {
    // The inputs are bare numbers: "1" and "8" become the zone "z1" and the node "z1_n8".
    tasks_.Start(CoWalkMiniMap({"z" + in[0], fmt::format("z{}_n{}", in[0], in[1])}));
  });
  cheats_.AddCheatButton(tab, "SagaMiniMapDetailedTest",
                         {"oldDifficultyA", "oldDifficultyB", "newDifficultyA", "newDifficultyB"},
                         [this](const Inputs& in) {
                           // The fields list both old values before both new ones, so node A takes
                           // inputs 0 and 2, and node B inputs 1 and 3.
                           ShowMiniMap({{"z1", "z1_n9"}, ToInteger(in[0]), ToInteger(in[2])},
                                       {{"z1", "z1_n10"}, ToInteger(in[1]), ToInteger(in[3])});
                         });
  cheats_.AddCheatButton(tab, "SetZoneCompleteAward", [&journey = services_.Get<meta::SagaMapMetaModel>()] {
    const auto chips = AwardInfoUtils::CreateAwardItemInfoCurrency(network::MetaCurrencyTypes::Chips, 9998);
    // Changes the model on the client alone; no request is sent from here.
    journey.sagaZoneComplete = true;
    journey.sagaZoneCompleteAward = {"SagaZoneComplete", {{.type = "GiftBox", .items = {chips}}}};
  });
}

void DeveloperCheatBuilder::AddOfferTabs() {
  for (const auto& [cheatId, canReduceBet] : {std::pair{"GoBrokeLowFund", false}, {"GoBrokeHighRoller", true}}) {
    // Captured by value, as the pair from the loop is gone when the button is pressed.
    cheats_.AddCheatButton("GoBroke", cheatId, [this, canReduceBet] {
      services_.Get<meta::TriggeredOfferController>().OfferChips(canReduceBet);
    });
  }
  cheats_.AddCheatButton("Notification", "ScheduleLocalNotification", [this] {
    services_.Get<platform::ILocalNotificationScheduler>().ScheduleLocalNotifications();
  });
}

void DeveloperCheatBuilder::AddPurchaseBonusTab() {
  const std::string tab = "PurchaseBonus";
  static constexpr int kTarget = 5;
  // Both kinds of purchase bonus cheat go through this, so they share one target count. The
  // callbacks copy the lambda because it is local to this method.
  const auto update = [this](meta::PurchaseBonusState state) {
    state.targetCount = kTarget;
    services_.Get<meta::PurchaseBonusController>().UpdatePurchaseBonusState(std::move(state), false);
  };
  cheats_.AddCheatButton(tab, "MianPurchaseDialog", [this] {
    auto tray = sequencer::ExternalElement::Create("PurchaseBonusTray", "PurchaseBonusTray");
    tray.element.bindingModules = {"purchasebonus"};
    // The tray travels with the action as init data, and the shared pointer keeps it alive after
    // this callback has returned.
    const auto data = std::make_shared<sequencer::InitData>(sequencer::InitData{.externals = {tray}});
    Start(services_, ElementDialog("VXM-Main-02-5pkg").WithInitData(data));
  });
  for (const std::string campaign : {"CampaignA", "CampaignB"}) {
    cheats_.AddCheatButton(tab, "Purchase Bonus->" + campaign, {"Sticker Count", "Expire Seconds"},
                           [this, campaign, update](const Inputs& in) {
                             meta::PurchaseBonusState state;
                             state.campaignId = campaign;
                             // One purchase of 1008 for each sticker, held between 0 and the
                             // target: an input of 7 gives five purchases, and -2 gives none.
                             state.purchases.assign(std::clamp(ToInteger(in[0]), 0, kTarget), 1008);
                             // Counted from the server's time, not the device's. A negative input
                             // puts the end in the past.
                             state.endDate =
                                 services_.Get<ServerTime>().GetServerTime() + std::chrono::seconds(ToInteger(in[1]));
                             // Dividing a Decimal gives 1.5, where 3 / 2 in integers would give 1.
                             state.award = {.prize = 12349, .multiplier = Decimal(3) / 2};
                             state.maxEstimatedPrize = 8888;
                             state.potentialMultipliers = {1, 2, 3, 4, 5};
                             update(std::move(state));
                           });
  }
  cheats_.AddCheatButton(tab, "Purchase Bonus Spin Dialog", {"Multiplier"}, [this, update](const Inputs& in) {
    const auto draw = [this] { return Decimal(random_.Between(100'000, 999'999'998)); };
    meta::PurchaseBonusState state;
    state.campaignId = "CampaignA";
    state.award = {.prize = draw(), .multiplier = ToDecimal(in[0])};
    // Exactly as many purchases as the target asks for, so the bonus is complete. Each amount is
    // drawn separately, and so are the prize and the estimate.
    std::generate_n(std::back_inserter(state.purchases), kTarget, draw);
    state.maxEstimatedPrize = draw();
    state.potentialMultipliers = {2, 3, 5, 7, 10};
    update(std::move(state));
  });
}

void DeveloperCheatBuilder::AddTestTab() {
  const std::string tab = "Test";
  auto& prefs = services_.Get<PlayerPrefs>();
  cheats_.AddCheatButton(tab, "PlayPrefs Set & Get", {"Count"},
                         [&prefs](const Inputs& in) { MeasurePrefs(prefs, ToInteger(in[0])); });
  cheats_.AddCheatButton(tab, "PlayPrefs Save", {"Count"}, [&prefs](const Inputs& in) {
    const int count = ToInteger(in[0]);
    // The whole loop is timed, so the figure is the total for all saves and not the time of one.
    CheatLog().Warn("PlayPrefs Time of saving {} times : {} ms", count,
                    Measure(count, [&prefs](int) { prefs.SaveAndWait(); }));
  });
  cheats_.AddCheatButton(tab, "RootEventParamsFactory", {"Count"},
                         [this](const Inputs& in) { CreateEventParams(services_, ToInteger(in[0])); });
  cheats_.AddCheatButton(tab, "Toggle RequiredEvents", {"Bool"}, [this](const Inputs& in) {
    const bool isOn = EqualIgnoringCase(Trim(in[0]), "true");
    // Other text throws before the setting is touched. Case and outer spaces don't matter, so "
    // TRUE " is accepted.
    if (!isOn && !EqualIgnoringCase(Trim(in[0]), "false")) throw std::invalid_argument("This takes true or false.");
    services_.Get<ui::ClientConfigLoader>().SetRequiredParamOptimization(isOn);
    CheatLog().Warn("RequiredParamOptimizationEnabled {}", NameOf(isOn));
  });
}

void DeveloperCheatBuilder::AddBoosterStoreTab() {
  const std::string tab = "Booster Store", cycle = "Set Booster Store cycle Index";
  auto& store = services_.Get<meta::FelganDrawPackagesMetaModel>();
  // The index is set before the store dialog opens, and the current dialog is closed first, so the
  // store is opened anew with the chosen cycle.
  const auto apply = [this, &store](int index) {
    store.SetStoreStateCycleIndex(index);
    tasks_.Start(CoCloseDialogAndRunAction(EventActionPreset::FelganStoreDialog));
  };
  const auto reset = [&store] {
    store.ResetStoreStateCycleIndex();
    // Returns the index that holds after the reset, for the range control to take over.
    return store.GetStoreStateCycleIndex();
  };
  cheats_.Add(
      tab, cycle,
      DeveloperCheatItemRangeInt{cycle, "-", "+", "Reset to current day", apply, [] { return 0; },
                                 [&store] { return store.GetMaxCycleIndex({"0", "1", "2", "3", "4"}); }, reset});
  cheats_.AddCheatButton(tab, "Test Awarder", {"Chips", "Booster1", "Booster2"},
                         [this](const Inputs& in) { ShowTestAward(services_, in); });
}

// Draws a plausible step on the map: A is played and B is the node after it. A starts unlocked or
// higher, and B may still be locked.
std::pair<SagaNodeChange, SagaNodeChange> DeveloperCheatBuilder::DrawNodeChanges(const meta::SagaNode& a,
                                                                                 const meta::SagaNode& b) {
  constexpr int kHardest = 3;
  const int oldA = random_.Between(0, kHardest), oldB = random_.Between(-1, kHardest);
  // An unlocked A always reaches difficulty 1. Otherwise it gains the drawn 0 or 1, up to the
  // hardest: 2 plus 1 gives 3, and 3 plus 1 stays 3.
  const int newA = oldA == 0 ? 1 : std::min(oldA + random_.Between(0, 1), kHardest);
  // A locked B goes from -1 to 0, which unlocks it; a B at 2 stays at 2.
  return {{a, oldA, newA}, {b, oldB, std::max(oldB, 0)}};
}

void DeveloperCheatBuilder::ShowMiniMap(const SagaNodeChange& a, const SagaNodeChange& b) {
  // The changes are handed over before the dialog starts, as it reads them when it opens. If they
  // are refused, no dialog is shown.
  if (services_.Get<SagaCheats>().SetAnimationDebug(a, b)) Start(services_, MiniMapDialog("SagaMiniMapDialog"));
}

// Walks from node to node and shows the mini map for each pair until a node has no successor.
// Starting at the last node therefore shows nothing. The start is taken by value because the
// coroutine goes on after its caller has returned.
Task<> DeveloperCheatBuilder::CoWalkMiniMap(meta::SagaNode start) {
  while (const std::optional<meta::SagaNode> next = services_.Get<meta::SagaMap>().GetNextLocation(start)) {
    // Drawn afresh for each pair, so a node's new difficulty in one step need not be its old one
    // in the next.
    const auto [a, b] = DrawNodeChanges(start, *next);
    CheatLog().Warn("{} {} {} {}", a.oldDifficulty, a.newDifficulty, b.oldDifficulty, b.newDifficulty);
    CheatLog().Warn("{} {}", NameOf(a.oldDifficulty != a.newDifficulty), NameOf(b.oldDifficulty != b.newDifficulty));
    ShowMiniMap(a, b);
    // Leaves the dialog up for four seconds, and then waits for the closing to finish before the
    // next one is started.
    co_await Seconds(4);
    co_await CoCloseDialog();
    start = *next;
  }
}

Task<> DeveloperCheatBuilder::CoCloseDialog() {
  services_.Get<sequencer::IActionRouter>().StartAction(EventActionPreset::CloseCurrentDialog);
  // Starting the action doesn't wait for its effect, so this awaits the dialog queue before the
  // caller opens something else.
  co_await services_.Get<ui::IDialogQueueManager>().DrainSuppressionQueue();
}

Task<> DeveloperCheatBuilder::CoCloseDialogAndRunAction(EventActionPreset preset) {
  co_await CoCloseDialog();
  services_.Get<sequencer::IActionRouter>().StartAction(preset);
}

Task<> DeveloperCheatBuilder::CoParseTestDialog() {
  const auto config =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<ui::LunetDialogConfig>("TestDialog");
  // Without the document or its element there is nothing to parse, and the button ends quietly.
  if (!config || !config->element) co_return;
  // Runs the event sequences through the parser without showing a dialog.
  services_.Get<sequencer::EventSequenceMetaModel>().ParseEventSequences("TestDialog", config->element->eventSequences);
}

}  // namespace velkor::devtools
