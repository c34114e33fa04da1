/*
 * Sets up the scene picker and defines the components that its scenes are built from. The
 * bootstrap creates a context under a "Scenes" object, binds the resources, the program and the
 * loader service in it, and then activates the picker scene. Components receive those bindings
 * through `Inject` and act later, on their first frame or on a loader signal. Depending on the
 * scene chosen, that starts the whole program, starts a tester or loads further scenes.
 */
#include "devtools/scene_loader/scene_loader_bootstrap.h"

#include "devtools/scene_loader/scene_loader_service.h"
#include "devtools/scene_loader/scene_loader_view.h"
#include "devtools/testers/zinth_tester.h"
#include "engine/animation/animator.h"
#include "engine/gui/button.h"
#include "engine/templates/fields.h"
#include "framework/context.h"
#include "framework/context_view.h"
#include "framework/feature_registry.h"
#include "startup/engine.h"
#include "startup/program.h"

namespace velkor::devtools {
namespace {

/// Boots the whole client.
class ProgramContextView final : public Component {
 public:
  void Inject(startup::Program& program) { program_ = &program; }
  void OnFirstFrame() override { program_->Start(); }

 private:
  startup::Program* program_ = nullptr;
};

/// Boots the Lua tester when all scenes of the load are there.
class ZinthTesterContextView final : public Component {
 public:
  void Inject(startup::Program& program, SceneLoaderService& loader) {
    // The tester waits for the complete signal, which `LoadSceneAsync` and `LoadMultipleScenes`
    // lead to but a plain `Activate` doesn't. `AddOnce` keeps a later load from building a second
    // tester over the first.
    Keep(loader.loadSceneCompleteSignal.AddOnce(
        [this, &program] { tester_.emplace(program, gameName_, ZinthTester::Mode::MultiContext); }));
  }
  void OnDestroyed() override { tester_.reset(); }

 private:
  friend void Describe(Fields& f, ZinthTesterContextView& view) { f("GameName", view.gameName_); }

  std::string gameName_;
  std::optional<ZinthTester> tester_;
};

/// Adds a list of scenes to its own.
class MultiSceneLoaderContextView final : public Component {
 public:
  void Inject(SceneLoaderService& loader) { loader_ = &loader; }
  // The load that brought this scene is still waiting out its last frames at this point, so the
  // list is queued behind it and each of the two loads sends its own complete signal.
  void OnFirstFrame() override { loader_->LoadMultipleScenes(scenes_); }

 private:
  friend void Describe(Fields& f, MultiSceneLoaderContextView& view) { f("Scenes", view.scenes_); }

  SceneLoaderService* loader_ = nullptr;
  std::vector<std::string> scenes_;
};

/// The smallest scene, to copy from: one button reverses an animation, the other returns to the picker.
class ExampleScene final : public Component {
 public:
  void Inject(SceneLoaderService& loader) { loader_ = &loader; }
  void OnFirstFrame() override {
    if (!backButton_ || !parrotButton_ || !parrotAnimator_) throw std::runtime_error("ExampleScene lacks a reference.");
    // Captures the loader and not `this`, because activating the picker in `Single` mode destroys
    // the loaded scenes, the one with this component included.
    Keep(backButton_->Clicked().AddListener(
        [&loader = *loader_] { loader.Activate(SceneLoaderBootstrap::kPickerScene, LoadSceneMode::Single); }));
    // The speed starts at 1, so the first click sends -1, the second 1, and so on.
    Keep(parrotButton_->Clicked().AddListener([this] { parrotAnimator_->SetFloat("Speed", currentSpeed_ *= -1); }));
  }

 private:
  friend void Describe(Fields& f, ExampleScene& scene) {
    f("BackButton", scene.backButton_)("ParrotButton", scene.parrotButton_)("ParrotAnimator", scene.parrotAnimator_);
  }

  SceneLoaderService* loader_ = nullptr;
  Ref<Button> backButton_, parrotButton_;
  Ref<Animator> parrotAnimator_;
  float currentSpeed_ = 1;
};

}  // namespace

SceneLoaderBootstrap::SceneLoaderBootstrap(startup::Engine& engine, startup::Program& program) {
  Context::Pointer owner = Context::Create(engine.frames.Tasks());
  // Taken before `owner` is moved into the view, and used for the bindings afterwards.
  Context& context = *owner;
  scenes_ = ContextView::Create(engine.scene, "Scenes", nullptr, std::move(owner)).Object();
  service_ = std::make_unique<SceneLoaderService>(context.Runner(), engine.resources, *scenes_);
  context.AddValueBinding(engine.resources);
  context.AddValueBinding(program);
  context.AddValueBinding(*service_);
  // Has to come last: creating the picker's objects injects the services that are bound above.
  service_->Activate(kPickerScene, LoadSceneMode::Single);
}

SceneLoaderBootstrap::~SceneLoaderBootstrap() {
  // The body of a destructor runs before the members are destroyed, so `service_` still exists
  // while the scenes that point to it are told to go.
  if (scenes_) scenes_->Destroy();
}

// Four of these classes live in the unnamed namespace above, so they can be registered only from
// here.
void AddSceneComponents(FeatureRegistry& features) {
  features.AddComponent<SceneLoaderView>("SceneLoaderView");
  features.AddComponent<SceneSelectionButton>("SceneSelectionButton");
  features.AddComponent<ProgramContextView>("ProgramContextView");
  features.AddComponent<ZinthTesterContextView>("ZinthTesterContextView");
  features.AddComponent<MultiSceneLoaderContextView>("MultiSceneLoaderContextView");
  features.AddComponent<ExampleScene>("ExampleScene");
}

}  // namespace velkor::devtools
