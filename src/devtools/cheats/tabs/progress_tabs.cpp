// The tabs "Quest" and "Saga".

#include "base/text/text.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/saga_cheats.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/input_text.h"
#include "framework/server_time.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::devtools {
namespace {

// The local clock is never moved by the typed delta itself. The server is asked to shift first,
// and the time it answers with is the one set, so both stay in step. By the hint in the form,
// "1.02:00:00" stands for one day and two hours.
Task<> CoShiftServerTime(Uses<ServerCheatApiController, ServerTime> services, std::string text) {
  const std::optional<TimeSpan> delta = ParseTimeSpan(Trim(text));
  if (!delta) {
    CheatLog().Error("Unable to parse '{}'", text);
  } else if (const auto now = co_await services.Get<ServerCheatApiController>().AppleServerTimeDelta(*delta)) {
    // Skipped when the server gives no time back, which leaves the local clock as it was.
    services.Get<ServerTime>().SetServerTime(*now);
  }
}

meta::SagaNode NodeOf(std::string_view zone, std::string_view node) {
  // Numbers 3 and 4 give the zone "z3" and the node "z3_n4": the node's id repeats its zone.
  return {fmt::format("z{}", zone), fmt::format("z{}_n{}", zone, node)};
}

/// "3 4" or "z3_n4".
void UnlockSagaNode(Uses<sequencer::IActionRouter, meta::SagaMapMetaModel> services, std::string_view text) {
  auto& saga = services.Get<meta::SagaMapMetaModel>();
  if (const auto parts = Split(text, ' '); parts.size() > 1) {
    saga.cheatUnlockedNode = NodeOf(parts[0], parts[1]);
  } else if (const auto ids = Split(text, '_'); ids.size() > 1) {
    // The zone is the part before the first underscore and the node is the whole text, so "z3_n4"
    // gives the same pair as "3 4".
    saga.cheatUnlockedNode = {std::string(ids[0]), std::string(text)};
  }
  // Runs after the node is stored, and also for a text of neither form, which leaves the stored
  // node unchanged.
  services.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::SagaMap);
}

/// "zone difficulty" or "zone node difficulty", as numbers.
Task<> CoCompleteSagaDifficulty(Uses<sequencer::IActionRouter, SagaCheats> services, Ref<CheatPanel> panel,
                                std::string text) {
  // The parts are views that own no characters. They stay valid because text is the coroutine's
  // own copy.
  const std::vector<std::string_view> parts = Split(Trim(text), ' ');
  if (parts.size() == 2 || parts.size() == 3) {
    // The last part is always the difficulty. "3 4 2" means node "z3_n4" at "d2". For "3 2",
    // NodeOf first takes the 2 for a node, so the next line clears that id and leaves zone "z3" at
    // "d2".
    meta::SagaNode location = NodeOf(parts[0], parts[1]);
    if (parts.size() == 2) location.nodeId.clear();
    co_await services.Get<SagaCheats>().CoCompleteDifficulty(std::move(location), fmt::format("d{}", parts.back()));
  }
  // Reached for a text with the wrong number of parts too, so Home starts even if nothing was
  // completed.
  services.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Home);
  // The panel may have gone while the request ran, hence the Ref and the test.
  if (panel) panel->Close();
}

void SetupQuestCheat(Uses<CheatManager, QuestsCheatApiController, ServerCheatApiController, ServerTime> services,
                     CheatPanel& panel) {
  DebugForm form = panel.AddTab("Quest");
  auto& api = services.Get<QuestsCheatApiController>();
  // Used only while the tab is built, so it may hold the local form by reference. The button's
  // handler lives longer and therefore copies send.
  const auto addNumber = [&form](const std::string& group, const char* hint, const char* caption,
                                 std::function<void(int)> send) {
    InputText& input = form.AddInput(group + "/InputField", hint);
    form.AddButton(group + "/Button", caption, [&input, send] {
      // The -1 lets one test refuse both unreadable and negative input: "0" is sent, "-5" and
      // "abc" are not. "Add points" can therefore only add.
      if (const int number = ParseInteger<int>(Trim(input.GetText())).value_or(-1); number >= 0) send(number);
    });
    form.NewLine();
  };
  addNumber("QuestPoint", "points", "Set points", [&api](int points) { api.SetPoint(points); });
  addNumber("QuestPointDelta", "points", "Add points", [&api](int delta) { api.PointsDelta(delta); });
  addNumber("QuestMilestone", "index", "Set milestone", [&api](int index) { api.SetMileStone(index); });
  form.AddButton("QuestDelete/Button", "Delete quest", [&api] { api.DeleteQuest(); });
  form.NewLine();

  InputText& delta = form.AddInput("ServerTime/ServerTimeCheat/InputField", "d.hh:mm:ss");
  form.AddButton("ServerTime/ServerTimeCheat/Button", "Shift server time", [&delta, services] {
    services.Get<CheatManager>().Run(CoShiftServerTime(services, delta.GetText()));
  });
}

void SetupSagaCheat(Uses<CheatManager, SagaCheats, meta::SagaMapMetaModel, sequencer::IActionRouter> services,
                    CheatPanel& panel) {
  DebugForm form = panel.AddTab("Saga");
  InputText& unlocked = form.AddInput("UnlockNode/InputField", "zone node", 400);
  form.AddButton("UnlockNode/Button", "Unlock node", [&, services] {
    // Without this, a press on the blank field would still start the map and close the panel.
    if (unlocked.GetText().empty()) return;
    UnlockSagaNode(services, Trim(unlocked.GetText()));
    panel.Close();
  });
  form.NewLine();

  InputText& completed = form.AddInput("CompleteNode/InputField", "zone [node] difficulty", 400);
  form.AddButton("CompleteNode/Button", "Complete", [&, services] {
    if (completed.GetText().empty()) return;
    // Unlike the button above, this one leaves closing to the coroutine, which does it after the
    // request has ended.
    services.Get<CheatManager>().Run(CoCompleteSagaDifficulty(services, panel, completed.GetText()));
  });
  form.NewLine();
  form.AddButton("CheatChallenge", "Complete the challenge",
                 panel.Closing([services] { services.Get<SagaCheats>().CheatChallenge(); }));
}

}  // namespace

CheatTab QuestTab() { return &SetupQuestCheat; }
CheatTab SagaTab() { return &SetupSagaCheat; }

}  // namespace velkor::devtools
