/*
 * Plays a slot through the client's own screens and compares what it shows with the server's
 * reply. The steps build on each other: opening enters the game and waits for it, and spinning
 * taps, waits for the start and then for the end. Each step returns an AssertionResult, so a
 * failure names the stage that was missed. Lookups in the slot go through SlotContext, which is
 * null during a screen transition, so InSlot may be used only while a slot is shown.
 */
#include "tests/support/slot_fixture.h"

#include "engine/input/box_collider.h"
#include "engine/text/text.h"
#include "framework/context_view.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/core/context/velkor_context_view.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/symbols/slot_symbol_view.h"
#include "games/slots/reels/symbols/symbol_mapper.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/navigation/open_screen.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor {

using slots::SpinState;
using testing::AssertionFailure;
using testing::AssertionResult;
using testing::AssertionSuccess;

AssertionResult SlotTest::EnterSlot() {
  // A running program is kept, so a test can start it with its own options first.
  if (!program) StartProgram();
  if (!ArriveHome()) return AssertionFailure() << "The lobby doesn't appear.";
  // Opens the game with a routed action, so it needn't be found among the lobby's tiles.
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", game));
  if (!RunUntil([this] { return SlotContext() != nullptr; })) return AssertionFailure() << game << " doesn't open.";
  return AssertionSuccess();
}

AssertionResult SlotTest::OpenSlot() {
  const AssertionResult entered = EnterSlot();
  // A failed entry is passed on unchanged, with its own message.
  return entered ? WaitFor(SpinState::WaitingForInput) : entered;
}

AssertionResult SlotTest::LeaveSlot() {
  if (AssertionResult tapped = Tap("BackButton"); !tapped) return tapped;
  // The message is attached on success too; it is printed only when an expectation of success
  // fails.
  return AssertionResult(RunUntil([this] { return !SlotContext() && IsHome(); })) << "The lobby doesn't come back.";
}

Context* SlotTest::SlotContext() {
  auto& main = Get<ui::IMainController>();
  // The model tells a slot from other screens. During a transition the answer is no, even if the
  // slot's objects already exist.
  const bool isOpen = !main.IsTransitioning() && ui::FindInScreen<slots::BasicSlotsModel>(main);
  return isOpen ? ui::GetScreenContext(main) : nullptr;
}

bool SlotTest::IsIn(SpinState state) {
  // Checks the context first, since InSlot dereferences it.
  return SlotContext() && InSlot<slots::BasicSlotsModel>().CurrentSpinState() == state;
}

AssertionResult SlotTest::WaitFor(SpinState state, double seconds) {
  // The state is checked before any waiting, so a wait of 0 seconds succeeds if it already holds.
  // Spin ends with such a call.
  if (IsIn(state) || RunUntil([&] { return IsIn(state); }, seconds)) return AssertionSuccess();
  return AssertionFailure() << "The slot doesn't reach " << EnumName(state) << "; it is in "
                            << (SlotContext() ? EnumName(InSlot<slots::BasicSlotsModel>().CurrentSpinState()) : "none");
}

// Sends the names in the order given: Force({"BigWin"}) posts {"Outcomes": ["BigWin"]} to
// control/slots/LanternMoor. It calls the server directly, so the interceptor doesn't see the
// request. A refusal fails the test but returns only from this method, and the test's body goes
// on.
void SlotTest::Force(std::initializer_list<std::string_view> outcomes) {
  Json names = Json::Array();
  for (const std::string_view outcome : outcomes) names.Append(outcome);
  server::HttpRequest request;
  request.method = "POST";
  request.path = "control/slots/" + game;
  request.body = Json::Object({{"Outcomes", names}}).ToText();
  ASSERT_EQ(server.Answer(request).status, 200);
}

std::vector<Ref<GameObject>> SlotTest::OpenBonusGames() {
  // Takes the context of the current screen without asking SlotContext, so a transition doesn't
  // hide a bonus game.
  Context* context = ui::GetScreenContext(Get<ui::IMainController>());
  const ContextView* view = context && context->IsStarted() ? context->TryGet<ContextView>() : nullptr;
  if (!view) return {};
  std::vector<Ref<GameObject>> games;
  for (const auto* open : view->Object().GetComponentsInChildren<games::VelkorContextView>()) {
    // Other views inside the screen have contexts too; only started ones that provide a bonus game
    // host count.
    if (open->GetContext().IsStarted() && open->GetContext().TryGet<bonus::IBonusGameHost>())
      games.emplace_back(open->Object());
  }
  return games;
}

void SlotTest::TouchBonusGame() {
  // Collected before the first click, because a click may destroy buttons or open others. A Ref
  // turns null with its object, which the loop below checks.
  std::vector<Ref<ui::BaseButton>> buttons;
  for (const Ref<GameObject>& open : OpenBonusGames()) {
    for (auto* button : open->GetComponentsInChildren<ui::BaseButton>()) buttons.emplace_back(button);
  }
  for (const Ref<ui::BaseButton>& button : buttons) {
    const BoxCollider* collider = button ? button->GetComponent<BoxCollider>() : nullptr;
    // Click doesn't go through a touch, so the conditions that would stop a finger are checked
    // here.
    if (collider && collider->IsEnabled() && button->IsButtonEnabled()) button->Click(false);
  }
  // No button: Crumbleton waits for a touch of it.
  if (FindActive("Instructions/Start")) static_cast<void>(Tap("Instructions/Start", 0));
}

AssertionResult SlotTest::Spin(double seconds) {
  if (AssertionResult tapped = Tap("SpinButton"); !tapped) return tapped;
  // Without this step the wait below could end at once, in the WaitingForInput state from before
  // the tap.
  if (AssertionResult started = WaitFor(SpinState::Spinning, 1); !started) return started;
  // The comma operator touches the bonus game each time the condition is asked, then yields the
  // state. The result is dropped because the next line checks again and words the failure.
  RunUntil([this] { return TouchBonusGame(), IsIn(SpinState::WaitingForInput); }, seconds);
  return WaitFor(SpinState::WaitingForInput, 0);
}

std::vector<std::string> SlotTest::ShownSymbols() {
  std::vector<std::string> shown;
  for (const auto cell : InSlot<slots::BasicSlotsModel>().GetAllSymbolCoordinates()) {
    // Follows the order of GetAllSymbolCoordinates, as ShowsReply does, so the two lists can be
    // compared item by item.
    shown.push_back(InSlot<slots::SlotSymbolLookup>().GetSymbol(cell).CurrentSymbolId());
  }
  return shown;
}

AssertionResult SlotTest::ShowsReply() {
  std::vector<std::string> replied;
  for (const auto cell : InSlot<slots::BasicSlotsModel>().GetAllSymbolCoordinates()) {
    const std::string& symbol = InSlot<slots::LatestSpinSource>().Get().finalPlayfield.GetVisibleSymbol(cell);
    // The reply's symbols are mapped first, because the reels hold the mapped ids.
    replied.push_back(InSlot<slots::SymbolMapper>().GetMappedSymbol(symbol));
  }
  return AssertionResult(ShownSymbols() == replied)
         << "shown: " << testing::PrintToString(ShownSymbols()) << "\nreply: " << testing::PrintToString(replied);
}

std::string SlotTest::TextOf(std::string_view names) {
  const GameObject* object = FindActive(names);
  // A missing object gives a readable text instead of a crash, so a comparison shows which name
  // wasn't found. An object that is found must have a Text.
  return object ? object->Require<Text>().GetText() : fmt::format("(no active {})", names);
}

Decimal SlotTest::ClientChips() { return Get<player::PlayerProgressManager>().CreditsBalance(); }

server::Account& SlotTest::ServerAccount() {
  // Looks up the account by the id the client holds, so the program must be running and the server
  // must know the account.
  return *server.GetWorld().accounts.Find(Get<player::PlayerProgressManager>().AccountId());
}

bool SlotTest::HasLogged(std::string_view text) {
  // Takes the whole log, so lines that don't match are gone for a later HasLogged or TakeErrors as
  // well.
  return std::ranges::any_of(log.Take(),
                             [text](const auto& line) { return line.text.find(text) != std::string::npos; });
}

// Writing through the reference changes the server's balance alone; nothing here tells the client.
Decimal& SlotTest::ServerChips() { return ServerAccount().balances["Credits"]; }

std::vector<std::string> SlotTest::TakeErrors() {
  std::vector<std::string> errors;
  // Lines below the error level are taken and dropped too.
  for (const LogCapture::Line& line : log.Take()) {
    if (line.level >= LogLevel::Error) errors.push_back(line.text);
  }
  return errors;
}

}  // namespace velkor
