/*
 * Shows a small draggable window with the counters of one game and fills it from server replies.
 * Create fixes the game id once; after that a refresh and a counter change both go through Show,
 * which drops the running request and starts CoShow to write the new reply into the label.
 */
#include "devtools/cheats/cheat_message_widget.h"

#include "devtools/gui/debug_form.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "sequencer/routing/event_action.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::devtools {
namespace {

constexpr const char* kName = "VelkorCounterCheatWidget";

// The action id without its "Slots" ending, so "AbcSlots" gives "Abc". On a screen that isn't a
// game the result is empty, which the callers take as no game.
std::string CurrentGameId(CheatMessageWidgetServices services) {
  constexpr std::string_view kSuffix = "Slots";
  const sequencer::EventAction* screen = services.Get<ui::IMainController>().GetCurrentAction();
  std::string id = screen && screen->system == sequencer::EventActionSystem::Game ? screen->actionId : "";
  if (id.ends_with(kSuffix)) id.resize(id.size() - kSuffix.size());
  return id;
}

}  // namespace

CheatMessageWidget& CheatMessageWidget::Create(CheatMessageWidgetServices services) {
  // The window is found by its name, so the old one has to go before another with that name is
  // made.
  Remove(services);
  GameObject& window = CreateDebugWindow(services, kName, {340, 250}, DebugDepth::Overlay);
  MakeDraggable(window, {-1, -1});  // clear of the panel's tabs and its Close button
  auto& widget = window.AddComponent<CheatMessageWidget>();
  widget.api_ = &services.Get<VelkorCounterCheatApiController>();
  widget.gameId_ = CurrentGameId(services);
  DebugForm form(window, {-155, 110}, 310);
  form.AddButton("CheatMenuBtn", "Refresh", [&widget] { widget.OnRefresh(); }, 310);
  form.AddLabel("Text", {}, 310, 4);
  return widget;
}

bool CheatMessageWidget::Remove(CheatMessageWidgetServices services) {
  GameObject* shown = services.Get<ui::ViewportManager>().Viewport().Find(kName);
  if (shown) shown->Destroy();
  return shown != nullptr;
}

void CheatMessageWidget::OnRefresh() {
  // Without a game a refresh does nothing, while a counter change throws, so that the user learns
  // it had no effect.
  if (!gameId_.empty()) Show(api_->GetVelkorCounterStates(gameId_));
}

void CheatMessageWidget::CheatVelkorCounter(std::string_view counterId,
                                            const network::VelkorCounterCheatRequest& change) {
  if (gameId_.empty()) throw std::runtime_error("No game is open.");
  Show(api_->ChangeVelkorCounterId(gameId_, counterId, change));
}

void CheatMessageWidget::Show(VelkorCounterCheatApiController::Call call) {
  StopTasks();  // the reply to an older request must not overwrite this one's
  StartTask(CoShow(std::move(call)));
}

Task<> CheatMessageWidget::CoShow(VelkorCounterCheatApiController::Call call) {
  const auto reply = co_await call;
  // After a failed request the label keeps its last text.
  if (!reply) co_return;
  std::string text;
  // One line for each counter, such as "spins:", a tab and "12".
  for (const auto& [id, value] : reply->velkorCounterStates) text += fmt::format("{}:\t{}\n", id, value);
  Object().Require<Text>("Text").SetText(std::move(text));
}

}  // namespace velkor::devtools
