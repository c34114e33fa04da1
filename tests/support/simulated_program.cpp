/*
 * Runs a client and its server in one process for tests. Starting first stops what ran before,
 * then builds the engine, the transport and the program in that order, because each later part is
 * given references to earlier ones. Stopping takes them down in reverse, while the server, the
 * clock and the profile stay for the next start. Advance moves the clock and runs one frame of the
 * same length.
 */
#include "tests/support/simulated_program.h"

#include "config/localizer.h"
#include "devtools/devtools_feature.h"
#include "engine/draw/drawing.h"
#include "lobby/lobby_prompts.h"
#include "onboarding/onboarding_feature.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "tests/support/test_context.h"

#include <algorithm>

namespace velkor {
namespace {

/// Never touches the real desktop.
class SimulatedDevice final : public Device {
 public:
  // Holds references to the members of SimulatedProgram, so a test can switch the browser off
  // while the program runs, and what was recorded outlives the device.
  SimulatedDevice(FrameLoop& frames, const std::filesystem::path& folder, std::vector<std::string>& openedAddresses,
                  const bool& hasBrowser, bool& isUpright)
      : Device(frames, folder), openedAddresses_(openedAddresses), hasBrowser_(hasBrowser), isUpright_(isUpright) {}

  void Vibrate() override {}
  void CopyText(const std::string& /*text*/) override {}
  void KeepAwake(bool /*isAwake*/) override {}
  // Remembers only the latest request; Advance reads it to choose the screen to draw on.
  void TurnScreen(bool isPortrait, bool /*followsHands*/) override { isUpright_ = isPortrait; }

 private:
  bool OpenInBrowser(const std::string& address) override {
    // Without a browser nothing is recorded, and the caller is told that the address didn't open.
    if (hasBrowser_) openedAddresses_.push_back(address);
    return hasBrowser_;
  }

  std::vector<std::string>& openedAddresses_;
  const bool& hasBrowser_;
  bool& isUpright_;
};

/// A landscape game takes the middle of an upright window.
Screen LandscapeScreen(Screen window) { return {window.width, std::min(window.width, window.height)}; }
// Swaps the sides if needed: 1280 by 720 becomes 720 by 1280, and a window that is already upright
// stays as it is.
Screen UprightScreen(Screen window) {
  return {std::min(window.width, window.height), std::max(window.width, window.height)};
}

}  // namespace

void SimulatedProgram::StartProgram() {
  // Must come first: replacing the engine alone would destroy it while the old program and
  // transport still refer to it.
  StopProgram();
  isUpright = false;
  engine.emplace(workers, nullptr, window ? LandscapeScreen(*window) : Screen());
  if (window) uprightScreen = MakeNullGraphics(UprightScreen(*window));
  devtools::AddDevTools(engine->features);
  transport.emplace(engine->frames, server, interceptor);
  const auto configureForTest = [this](AppConfig& config) {
    config.networkEndpoint = server.Url();
    if (skipsAnimations) config.masterAnimationTuningFactor = 0;
    // Runs last, so a test can override the server's address and the animation factor set above.
    if (configure) configure(config);
  };
  const auto makeDevice = [this](FrameLoop& frames, const std::filesystem::path& folder) {
    return std::make_unique<SimulatedDevice>(frames, folder, openedAddresses, hasBrowser, isUpright);
  };
  program.emplace(
      *engine, workers,
      startup::ProgramOptions{
          .profile = profileFolder, .edition = edition, .configure = configureForTest, .makeDevice = makeDevice});
  if (!showsOnboarding) onboarding::SkipOnboarding(program->Root());
  program->Root().AddModule<TestModule>([this](TestModule& module) {
    module.Rebind<network::HttpTransport>().To(*transport).CrossContext();
    module.Rebind<DeviceClock>().To(static_cast<DeviceClock&>(clock)).CrossContext();
    if (!showsLobbyPrompts) {
      module.Rebind<sequencer::ITessivarController>().ToSelf().CrossContext();
      module.Rebind<lobby::LobbyPromptSettings>()
          .To(std::make_unique<lobby::LobbyPromptSettings>(false))
          .CrossContext();
    }
    // Follows the bindings above, so a test's own come after the defaults.
    if (bind) bind(module);
  });
  start ? start(*program) : program->Start();
  // Needs the root context to give a Localizer, so it waits for the boot. A custom start must
  // leave the context in that state if a language is set.
  if (!language.empty()) Get<config::Localizer>().SetCurrentLanguageCode(language);
}

void SimulatedProgram::StopProgram() {
  program.reset();
  transport.reset();
  engine.reset();
}

void SimulatedProgram::LoseReplyOnce(std::string_view pathEnding) {
  // The server answers before the reply is dropped, so the effects of the request stand. The flag
  // flips only when the path matches, because && skips the exchange otherwise. The first match
  // gets a 504, and later ones get their real reply.
  interceptor = [this, ending = std::string(pathEnding), isLost = false](const server::HttpRequest& request) mutable {
    server::HttpReply reply = server.Answer(request);
    const bool isLostNow = request.path.ends_with(ending) && !std::exchange(isLost, true);
    return isLostNow ? server::HttpReply{504} : std::move(reply);
  };
}

void SimulatedProgram::Advance(std::chrono::milliseconds length) {
  // Moved before the frame, so that code in the frame already reads the new time.
  clock.Advance(length);
  // Building the draw list of every tenth frame is enough to show that everything can be drawn. Without graphics the
  // screen has the design's size.
  Graphics* screen = window && isUpright && !isMaximized ? uprightScreen.get() : &engine->graphics;
  // With a window each frame is drawn; without one, those numbered 10, 20 and so on. The count
  // goes on across restarts.
  const bool isDrawn = ++frames % 10 == 0 || window;
  engine->scene.System<Drawing>().SetGraphics(isDrawn ? screen : nullptr);
  engine->frames.Run(std::chrono::duration<double>(length).count());
  // Puts the screen back after a frame that wasn't drawn, so that code between frames finds it
  // set.
  engine->scene.System<Drawing>().SetGraphics(screen);
}

}  // namespace velkor
