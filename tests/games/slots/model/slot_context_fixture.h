/*
 * Starts the program with a set of configs and opens a slot's model in a context of its own, with
 * the server and the symbol view replaced by fakes. Documents and the server state have to be in
 * place before Open, which binds the fakes, sets the slot config, loads the state and only then
 * initialises the model. Afterwards Slot looks things up in the newest slot context. Tasks run on
 * that context's runner, so Begin and Wait need an open slot as well.
 */
#pragma once

#include "config/configs_map.h"
#include "config/yendra_settings.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_reloader.h"
#include "games/core/game_state.h"
#include "games/core/server_game_id.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/server/basic_slots_api_controller.h"
#include "games/slots/model/slot_model_bindings.h"
#include "games/slots/model/view_interfaces.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "tests/games/slots/model/model_fixture.h"
#include "tests/support/given_configs.h"
#include "tests/support/program_fixture.h"
#include "tests/support/test_context.h"
#include "ui/client_config_loader.h"
#include "ui/elements/configured_contexts.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::slots::test {

/// Records the requests of a slot. Spins and tumbles wait until the test answers them.
struct FakeSlotsApi final : IBasicSlotsApiController {
  struct Request {
    std::string text;                  // "Moor/spin {…}"
    std::function<void(Json)> answer;  // a missing value is a final failure
  };

  // Records the request and then suspends until the test calls its answer. A null document counts
  // as a missing value: the reply then stays without a value, which is how a test plays a failed
  // call. Anything else is read as T.
  template <class T>
  Call<T> CoSend(std::string path, Json body) {
    Answer<Json> answer;
    requests.push_back({path + " " + body.ToText(), answer.Giver()});
    const Json json = (co_await answer).value_or(Json());
    network::ApiReply<T> reply;
    if (json) reply.value = Read<T>(json);
    co_return reply;
  }
  Call<BasicSlotsSpin> DoSpin(std::string gameId, SpinRequest request) override {
    co_return co_await CoSend<BasicSlotsSpin>(gameId + "/spin", request.ToJson());
  }
  Call<BasicSlotsSpin> DoCustomSpin(std::string gameId, SpinRequest request) override {
    co_return co_await CoSend<BasicSlotsSpin>(gameId + "/cheat", request.ToJson());
  }
  Call<BasicSlotsTumble> DoTumble(std::string gameId, TumbleRequest request) override {
    co_return co_await CoSend<BasicSlotsTumble>(gameId + "/tumble", request.ToJson());
  }
  // The state is answered at once and not recorded, so the indexes in `requests` count spins and
  // tumbles alone.
  Call<BasicSlotsState> GetState(std::string) override {
    network::ApiReply<BasicSlotsState> reply;
    reply.value = Read<BasicSlotsState>(state);
    co_return reply;
  }

  Json state;
  std::vector<Request> requests;
};

// Gives names and positions that can be worked out from the cell: reel 1, row 1 is "Reel1/Row1" at
// y = -100. The reel does not affect the position.
struct FakeSymbolLookup final : ISlotSymbolLookup {
  std::string GetActiveSymbolFullName(SymbolCoordinate cell) const override {
    return fmt::format("Reel{}/Row{}", cell.reelIndex, cell.symbolIndex);
  }
  Vector3 GetLocalVisibleSymbolPosition(SymbolCoordinate cell) const override {
    return {0, -100.0f * static_cast<float>(cell.symbolIndex), 0};
  }
  void SetReels(const SlotsPlayfield&) override {}
};

/// The model of the slot "Moor" in a context of its own, without views, on documents that the test gives. Tiers 0 to 4
/// have the line bets 1, 2, 3, 5 and 10, and unlock at the levels 1, 1, 1, 5 and 10.
struct SlotContextTest : ProgramTest {
  SlotContextTest() {
    Give("GameManifest",
         R"({"GameConfigs": [{"Id": "Moor", "EventAction": {"System": "Game", "ActionId": "MoorConfig"}}]})");
    // The tiers are listed out of order on purpose of lookup by their number: tier 4 comes first.
    Give("BettingTiers", R"({"BettingTiers": [
        {"BettingTier": 4, "LineBetCredits": 10}, {"BettingTier": 0, "LineBetCredits": 1},
        {"BettingTier": 1, "LineBetCredits": 2}, {"BettingTier": 2, "LineBetCredits": 3, "WaysBetMultiplier": 5},
        {"BettingTier": 3, "LineBetCredits": 5}]})");
    Give("FeaturesUnlock", R"({"BetTiers": [
        {"Key": "0", "LevelMin": 1, "LevelMax": 19}, {"Key": "1", "LevelMin": 1, "LevelMax": 99},
        {"Key": "2", "LevelMin": 1, "LevelMax": 99}, {"Key": "3", "LevelMin": 5, "LevelMax": 99},
        {"Key": "4", "LevelMin": 10, "LevelMax": 99}]})");
    // Tier 2 bets 3 per line, which is not among these multipliers, and 7 belongs to no tier. That
    // leaves the tiers 0, 1, 3 and 4 for this slot.
    api.state = Json::Parse(R"({"ResultCode": 1, "CostToPlay": 30, "ValidBetMultipliers": [1, 2.0, 5, 7, 10]})");
    StartProgram();
    // An ASSERT would not compile here, since it returns from the function and a constructor
    // cannot return a value.
    EXPECT_TRUE(ArriveHome());
  }
  // The program has to stop in this destructor: its contexts are bound to `configs` and `api`,
  // which are destroyed before the base class's destructor runs.
  ~SlotContextTest() override { StopProgram(); }

  void Give(const std::string& key, std::string_view document) {
    // A key given again only has its document replaced, as ConfigsMap already lists it; appending
    // it once more would list it twice. A new key is added to the list and the whole map is
    // written anew.
    if (!configs.documents.insert_or_assign(key, Json::Parse(document)).second) return;
    keys.Append(Json::Object({{"ConfigId", key}, {"ConfigKey", key}}));
    configs.documents["ConfigsMap"] = Json::Object({{"Configs", keys}});
  }

  /// False when the slot rejects `api.state`.
  bool Open(BasicSlotsConfig config = MakeConfig({1})) {
    // This action id is the one that the GameManifest document assigns to "Moor", which is where
    // the game id in the request texts comes from.
    sequencer::EventAction action;
    action.actionId = "MoorConfig";
    // Every call creates another context and points `context` at it. Earlier slots stay open until
    // they are destroyed, so a test that needs one must keep its own reference.
    context = &Get<ui::ConfiguredContexts>().Create("Slot", nullptr, ui::ViewPlacement::Child, action).GetContext();
    context->AddModule<SlotModelBindings>();
    context->AddModule<TestModule>([this](TestModule& module) {
      module.Bind<config::IYendraConfigLoader>().To(configs);
      module.Bind<config::YendraSettings>().To(Get<config::YendraSettings>());
      module.Bind<config::ConfigsMap>().ToSelf();
      module.Bind<player::UnlockablesManager>().ToSelf();
      module.Bind<ui::ClientConfigLoader>().ToSelf();
      module.Bind<sequencer::GameManifestModel>().ToSelf();
      module.Bind<games::ServerGameId>().ToSelf();
      module.Bind<games::GameReloader>().ToSelf();
      module.Bind<games::GameCheatResolver>().ToSelf();
      module.Bind<Source<BasicSlotsConfig>>().ToSelf();
      module.Bind<ISlotSymbolLookup>().To<FakeSymbolLookup>();
      // Rebind puts the fixture's API and win rule in place of earlier bindings, so this module is
      // added after SlotModelBindings.
      module.Rebind<IBasicSlotsApiController>().To(api);
      module.Rebind<WinRule>().To(rule);
    });
    context->Start();
    Slot<Source<BasicSlotsConfig>>().Set(std::move(config));
    context->Runner().Start(Slot<player::UnlockablesManager>().CoLoad());
    context->Runner().Start(Slot<ui::ClientConfigLoader>().CoLoad());
    context->Runner().Start(Slot<sequencer::GameManifestModel>().CoLoad());
    // On a rejected state the model is left without Init, but the context remains and can still be
    // queried.
    if (!Wait(Slot<games::IGameStateSource>().CoLoadState())) return false;
    Slot<BasicSlotsModel>().Init();
    return true;
  }

  template <class T>
  T& Slot() {
    return context->Get<T>();
  }
  player::PlayerProgressManager& Player() { return Get<player::PlayerProgressManager>(); }

  /// Starts the task; its value arrives in the result.
  template <class T>
  std::shared_ptr<std::optional<T>> Begin(Task<T> task) {
    // The optional stays empty while the task runs, so a test can tell a pending task from one
    // that returned false.
    auto result = std::make_shared<std::optional<T>>();
    context->Runner().Start(CoStore(std::move(task), result));
    return result;
  }
  template <class T>
  T Wait(Task<T> task) {
    const auto result = Begin(std::move(task));
    RunUntil([&] { return result->has_value(); }, 1);
    return result->value();
  }

  config::GivenConfigs configs;
  Json keys = Json::Array();
  FakeSlotsApi api;
  WinRule rule = WinRule::Paylines;
  Context* context = nullptr;

 private:
  // The coroutine shares ownership of the result, so a task that ends after the caller has dropped
  // its handle still has a place to write to.
  template <class T>
  static Task<> CoStore(Task<T> task, std::shared_ptr<std::optional<T>> result) {
    *result = co_await std::move(task);
  }
};

}  // namespace velkor::slots::test
