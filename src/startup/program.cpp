/*
 * Builds the client around an engine and takes it down again. The constructor locks the profile,
 * makes the device and the preferences, then hands the engine's parts to a root context as
 * cross-context values before the feature modules are added. Start() then starts that context and
 * boots through the Bootstrapper it holds. The destructor goes from screens to components to
 * services, since each may still use what goes after it.
 */
#include "startup/program.h"

#include "base/async/workers.h"
#include "engine/content.h"
#include "engine/input/input.h"
#include "framework/context_view.h"
#include "framework/prefs/preference_store.h"
#include "framework/prefs/stored_text.h"
#include "startup/bootstrapper.h"
#include "startup/engine.h"

#include <memory>
#include <utility>

namespace velkor::startup {
namespace {

std::unique_ptr<PreferenceStore> StoreIn(const std::filesystem::path& profile, const Workers& workers) {
  return std::make_unique<PreferenceStore>(std::make_unique<TextFile>(profile / "preferences.json"),
                                           std::make_unique<BackedUpFile>(profile / "credentials.json"),
                                           std::min(1, workers.Threads()));
}

}  // namespace

// Members are built in the order the header declares them: lock_ comes before the device and the
// preferences, so a second process is turned away before either exists.
Program::Program(Engine& engine, Workers& workers, const ProgramOptions& options)
    : engine_(engine),
      lock_(options.profile),
      device_(options.makeDevice ? options.makeDevice(engine.frames, options.profile)
                                 : std::make_unique<Device>(engine.frames, options.profile)),
      events_(engine.scene.System<Input>(), *device_),
      prefs_(engine.frames.Tasks(), StoreIn(options.profile, workers)),
      config_(ContentFolder(), prefs_) {
  config_.SetOverride(
      [edition = LoadEdition(ContentFolder(), options.edition), configure = options.configure](AppConfig& config) {
        // The edition goes first, so options.configure has the last word.
        edition(config);
        if (configure) configure(config);
      });

  Context::Pointer context = Context::Create(engine.frames.Tasks());
  // Kept as a plain pointer because the owning one is moved into the view below.
  root_ = context.get();
  visibility_ += device_->Paused().AddListener([&engine] { engine.SetVisible(false); });
  visibility_ += device_->Resumed().AddListener([&engine] { engine.SetVisible(true); });
  root_->AddCrossContextValue(workers);
  root_->AddCrossContextValue(engine.features);
  root_->AddCrossContextValue(engine.features.Modules());
  root_->AddCrossContextValue(engine.frames);
  root_->AddCrossContextValue(engine.resources);
  root_->AddCrossContextValue(engine.textures);
  root_->AddCrossContextValue(engine.scene);
  root_->AddCrossContextValue(engine.audio);
  root_->AddCrossContextValue(*device_);
  root_->AddCrossContextValue(prefs_);
  root_->AddCrossContextValue(config_);
  rootObject_ = ContextView::Create(engine.scene, "RootContext", nullptr, std::move(context)).Object();
  for (const auto makeModule : engine.features.RootModules()) root_->AddModule(makeModule());
}

void Program::Start() {
  StartServices();
  root_->Get<Bootstrapper>().AppBootstrap();
}

void Program::StartServices() { root_->Start(); }

Program::~Program() {
  // A screen or a dialog that is still loading has no parent yet, and uses the root context's services.
  const auto destroyOrphans = [this] {
    // A copy, because destroying an object may change the scene's own list of roots.
    const std::vector<Ref<GameObject>> roots(engine_.scene.Roots().begin(), engine_.scene.Roots().end());
    for (const Ref<GameObject>& object : roots) {
      // References in the copy can become empty as earlier objects go. The root object is left for
      // its own turn, and objects of other contexts aren't touched.
      if (object && object.Get() != rootObject_.Get() && object->GetServices() == root_) object->Destroy();
    }
  };
  if (rootObject_) {
    destroyOrphans();
    rootObject_->Destroy();
    destroyOrphans();  // a dialog that a game had held back is built as the game goes
  }
  engine_.scene.Free();              // components, which may hold something of the services until then
  engine_.frames.Tasks().FreeAll();  // the services, while what they use is there
}

}  // namespace velkor::startup
