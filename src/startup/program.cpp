#include "startup/program.h"

#include "engine/draw/graphics.h"
#include "engine/draw/resources.h"
#include "engine/input/input.h"
#include "framework/context_view.h"
#include "framework/preference_store.h"
#include "framework/stored_text.h"
#include "startup/root_context.h"

namespace velkor::startup {
namespace {

std::unique_ptr<PreferenceStore> StoreIn(const std::filesystem::path& profile) {
  return std::make_unique<PreferenceStore>(std::make_unique<TextFile>(profile / "preferences.json"),
                                           std::make_unique<TextFile>(profile / "credentials.json"));
}

/// The device may be offline and still reach a server that runs on it.
bool IsOnThisDevice(std::string_view address) {
  const size_t host = address.find("//") + 2;
  return address.substr(host).starts_with("127.") || address.substr(host).starts_with("localhost");
}

}  // namespace

Program::Program(const ProgramOptions& options, Workers& workers, Graphics* window, Screen screen)
    : engine_(workers, window, screen),
      device_(engine_.frames, options.profile),
      prefs_(engine_.frames.Tasks(), StoreIn(options.profile)),
      config_(options.content, prefs_) {
  engine_.resources.AddFolder(options.content / "resources");
  engine_.resources.AddFolder(options.art / ArtFolderFor(engine_.graphics.GetScreen()));
  engine_.resources.AddFolder(options.sound);
  if (!options.server.empty()) config_.UseServer(options.server);
  if (IsOnThisDevice(config_.Config().networkEndpoint)) device_.SetOnline(true);
  if (window) {
    events_.emplace(engine_.scene.System<Input>(), device_);
    engine_.audio.OpenLoudspeaker(workers);
  }

  Context::Pointer context = Context::Create(engine_.frames.Tasks());
  root_ = context.get();
  root_->AddCrossContextValue(workers);
  root_->AddCrossContextValue(engine_.frames);
  root_->AddCrossContextValue(engine_.resources);
  root_->AddCrossContextValue(engine_.textures);
  root_->AddCrossContextValue(engine_.scene);
  root_->AddCrossContextValue(engine_.audio);
  root_->AddCrossContextValue(device_);
  root_->AddCrossContextValue(prefs_);
  root_->AddCrossContextValue(config_);
  rootObject_ = ContextView::Create(engine_.scene, "RootContext", nullptr, std::move(context)).Object();
  AddRootModules(*root_);
  root_->Start();
}

Program::~Program() {
  if (rootObject_) rootObject_->Destroy();
  engine_.frames.Tasks().FreeAll();
}

}  // namespace velkor::startup
