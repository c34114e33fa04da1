/*
 * Plays the client frame by frame in virtual time. Waits go through `RunUntil` to `RunFrame`,
 * which advances the clock, taps away a message dialog and then calls `onFrame`. Taps look up an
 * active object by its name, ask for a point where it can be touched, and press there through the
 * engine's input, as a finger would.
 */
#include "tests/support/program_fixture.h"

#include "base/text/text.h"
#include "devtools/automation/touch_point.h"
#include "engine/input/input.h"
#include "ui/dialogs/dialog.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"

namespace velkor {
namespace {

// Searches depth first for the first of `names`, which must not be empty. A match drops that name
// for the search below it, while other objects pass all the names on, so levels in between may be
// left out. An inactive object hides everything under it.
GameObject* FindActiveIn(std::span<GameObject* const> objects, std::span<const std::string_view> names) {
  for (GameObject* object : objects) {
    if (!object->IsActive()) continue;
    const bool matches = object->Name() == names.front();
    if (matches && names.size() == 1) return object;
    if (GameObject* found = FindActiveIn(object->Children(), names.subspan(matches ? 1 : 0))) return found;
  }
  return nullptr;
}

}  // namespace

// Stops the program first, so that errors logged while it stops are printed too.
ProgramTest::~ProgramTest() {
  StopProgram();
  if (!HasFailure()) return;
  for (const LogCapture::Line& line : log.Take()) {
    if (line.level >= LogLevel::Error) fmt::print("{}: {}\n", line.logger, line.text);
  }
}

void ProgramTest::TearDown() {
  if (program && program->Root().IsStarted()) EXPECT_THAT(program->Root().CheckBindings(), testing::IsEmpty());
}

void ProgramTest::RunFrame() {
  Advance(frameTime);
  if (dismissesMessages) DismissMessage();
  if (onFrame) onFrame();
}

void ProgramTest::RunFor(double seconds) {
  RunUntil([] { return false; }, seconds);
}

// Runs at least one frame, even for 0 seconds, and asks the condition only after a frame. One
// second at 50 ms is 20 frames; those that a tap on a message takes count as well.
bool ProgramTest::RunUntil(const std::function<bool()>& condition, double seconds) {
  const int lastFrame = frames + static_cast<int>(std::chrono::duration<double>(seconds) / frameTime);
  do {
    RunFrame();
    if (condition()) return true;
  } while (frames < lastFrame);
  return false;
}

bool ProgramTest::IsHome() {
  auto& main = Get<ui::IMainController>();
  return !main.IsTransitioning() && main.GetSubview() && !Get<ui::ViewLockerManager>().IsLocked();
}

bool ProgramTest::ArriveHome() {
  return RunUntil([this] { return IsHome(); }, 600);
}

GameObject* ProgramTest::FindActive(std::string_view names) {
  const std::vector<std::string_view> parts = Split(names, '/');
  return FindActiveIn(engine->scene.Roots(), parts);
}

testing::AssertionResult ProgramTest::Tap(std::string_view names, double seconds) {
  std::string problem = fmt::format("There is no active object \"{}\".", names);
  std::optional<Vector2> point;
  const auto canTap = [&] {
    try {
      if (const GameObject* object = FindActive(names)) point = devtools::FindTouchPoint(engine->scene, *object);
    } catch (const std::runtime_error& error) {
      // Replaces the first text, so that a failure reports why the object was last found
      // untouchable.
      problem = error.what();
    }
    return point.has_value();
  };
  // Asked once up front, because `RunUntil` would let a frame pass before it asks.
  if (!canTap() && !RunUntil(canTap, seconds)) return testing::AssertionFailure() << problem;
  TapAt(*point);
  return testing::AssertionSuccess();
}

testing::AssertionResult ProgramTest::TapCard(std::string_view gameId) {
  constexpr int kMostPages = 20;
  testing::AssertionResult tapped = Tap(gameId, 2);
  // Ends early when "Arrows/Next" can't be tapped; the result is then still the failure for the
  // card. The second after each page lets the lobby move before the card is looked for.
  for (int page = 0; !tapped && page < kMostPages && Tap("Arrows/Next", 1); ++page) {
    RunFor(1);
    tapped = Tap(gameId, 0.2);
  }
  return tapped;
}

void ProgramTest::PressBackKey() {
  engine->scene.System<Input>().PressKey(Key::Back);
  RunFrame();
  engine->scene.System<Input>().ReleaseKey(Key::Back);
  RunFor(0.5);
}

// Uses `Advance` and not `RunFrame`, which would call `DismissMessage` again from within its own
// tap.
void ProgramTest::TapAt(Vector2 screenPoint) {
  Input& input = engine->scene.System<Input>();
  input.PressFinger(0, screenPoint);
  Advance(frameTime);
  input.LiftFinger(0);
  Advance(frameTime);
}

void ProgramTest::DismissMessage() {
  auto* dialog = dynamic_cast<ui::Dialog*>(Get<ui::IDialogQueueManager>().CurrentDialog());
  GameObject* message = dialog && !dialog->IsOpening() && !dialog->IsClosing() ? &dialog->Object() : nullptr;
  const GameObject* ok = message ? message->FindDeep("Ok") : nullptr;
  if (!ok) return;
  Vector2 point;
  try {
    point = devtools::FindTouchPoint(engine->scene, *ok);
  } catch (const std::runtime_error&) {
    return;  // still arriving
  }
  // A dialog can still be current in later frames and be tapped again, but its title is noted only
  // the first time.
  if (std::exchange(lastMessage_, message).Get() != message) {
    messages.push_back(dialog->GetTitleKey());
    if (onMessage) onMessage(messages.back());
  }
  TapAt(point);
}

}  // namespace velkor
