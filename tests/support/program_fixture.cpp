#include "tests/support/program_fixture.h"

#include "base/text/text.h"
#include "devtools/automation/touch_point.h"
#include "engine/draw/drawing.h"
#include "engine/input/input.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/dialog.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"

namespace velkor {
namespace {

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

ProgramTest::~ProgramTest() {
  StopProgram();
  if (!HasFailure()) return;
  for (const LogCapture::Line& line : log.Take()) {
    if (line.level >= LogLevel::Error) fmt::print("{}: {}\n", line.logger, line.text);
  }
}

void ProgramTest::StartProgram() {
  StopProgram();
  engine.emplace(workers, nullptr);
  transport.emplace(engine->frames, server);
  const auto configureForTest = [this](AppConfig& config) {
    config.networkEndpoint = server.Url();
    config.masterAnimationTuningFactor = 0;
    if (configure) configure(config);
  };
  program.emplace(*engine, workers, startup::ProgramOptions{.profile = profileFolder, .configure = configureForTest});
  program->Root().AddModule<TestModule>([this](TestModule& module) {
    module.Rebind<network::HttpTransport>().To(*transport).CrossContext();
    module.Rebind<DeviceClock>().To(static_cast<DeviceClock&>(clock)).CrossContext();
    if (bind) bind(module);
  });
  program->Start();
}

void ProgramTest::StopProgram() {
  program.reset();
  transport.reset();
  engine.reset();
}

void ProgramTest::RunFrame() {
  Advance();
  if (dismissesMessages) DismissMessage();
}

void ProgramTest::RunFor(double seconds) {
  RunUntil([] { return false; }, seconds);
}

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
      problem = error.what();
    }
    return point.has_value();
  };
  if (!canTap() && !RunUntil(canTap, seconds)) return testing::AssertionFailure() << problem;
  TapAt(*point);
  return testing::AssertionSuccess();
}

void ProgramTest::Advance() {
  clock.Advance(frameTime);
  // Building the draw list of every tenth frame is enough to show that everything can be drawn.
  engine->scene.System<Drawing>().SetGraphics(++frames % 10 == 0 ? &engine->graphics : nullptr);
  engine->frames.Run(std::chrono::duration<double>(frameTime).count());
  engine->scene.System<Drawing>().SetGraphics(&engine->graphics);
}

void ProgramTest::TapAt(Vector2 screenPoint) {
  Input& input = engine->scene.System<Input>();
  input.PressFinger(0, screenPoint);
  Advance();
  input.LiftFinger(0);
  Advance();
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
  if (std::exchange(lastMessage_, message).Get() != message) {
    messages.push_back(dialog->GetTitleKey());
    if (onMessage) onMessage(messages.back());
  }
  TapAt(point);
}

}  // namespace velkor
