/*
 * Runs a loading screen as one coroutine: it builds a view in a context of its own, plays "Intro",
 * reports that loading may begin, waits for EndTransition, plays "Outro", destroys the view and
 * reports completion. A module gives that context the transition's data and the decorator on which
 * the two creation actions run. Those actions add the target game's logo and a bar fed by the
 * progress model. A failed build only leaves out the view; the callbacks still come in the same
 * order.
 */
#include "ui/transitions/configured_transition.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/templates/templates.h"
#include "framework/context_binding_module.h"
#include "framework/context_view.h"
#include "framework/loading_progress.h"
#include "framework/source.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/transitions/loading_bar.h"
#include "ui/viewport/viewport_manager.h"

#include <memory>
#include <utility>

namespace velkor::ui {

using sequencer::EventParams;
using sequencer::GameManifestModel;
using sequencer::TransitionData;

namespace {

const sequencer::EventAction& TargetOf(const TransitionData& transition) {
  // Static, so that the returned reference stays valid when the transition has no target.
  static const sequencer::EventAction none;
  return transition.targetAction ? *transition.targetAction : none;
}

/// Adds the current screen, and the game that the transition leads to.
class TransitionCommonEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  INJECT(TransitionCommonEventParamsFactory(RootEventParamsFactory& root, const IMainController& main,
                                            const TransitionData& transition, const GameManifestModel& games))
      : root_(root), main_(main), transition_(transition), games_(games) {}

  using ICommonEventParamsFactory::CreateEventParams;
  std::shared_ptr<EventParams> CreateEventParams() override {
    std::shared_ptr<EventParams> params = root_.CreateEventParams();
    // GetCurrentAction may return null, and then a default action supplies the three fields below.
    const sequencer::EventAction none, &current = main_.GetCurrentAction() ? *main_.GetCurrentAction() : none;
    params->currentViewSystem = EnumName(current.system);
    params->currentViewSystemType = current.systemType;
    params->currentViewAction = current.actionId;
    // When no game matches the target, gameName stays as the root factory left it.
    if (const auto game = games_.GetFromConfigId(TargetOf(transition_))) params->gameName = game->id;
    return params;
  }

 private:
  RootEventParamsFactory& root_;
  const IMainController& main_;
  const TransitionData& transition_;
  const GameManifestModel& games_;
};

struct CreateLoadingBarParams {
  sequencer::TargetGameObject target;
};
void Describe(Fields& f, CreateLoadingBarParams& p) { f("Target", p.target); }

/// Creates what depends on the screen that is being opened.
class ElementTransitionDecorator {
 public:
  INJECT(ElementTransitionDecorator(config::IAssetBundleLoader& bundles, const GameManifestModel& games,
                                    const sequencer::ViewLookup& views, const TransitionData& transition,
                                    LoadingProgressModel& progress, Named<Logger, "VIEW"> log))
      : bundles_(bundles), games_(games), views_(views), transition_(transition), progress_(progress), log_(log) {}

  /// The arguments are the parent view, the logo's asset, and the prefix of the game's bundle.
  Task<> CoCreateLogo(sequencer::ArgsParams params) {
    if (params.args.size() < 3) throw ConfigException("CreateLogo takes a parent view, an asset and a bundle prefix.");
    // Held as a Ref because the parent has to be checked again after the download.
    const Ref<GameObject> parent = views_.GetView(params.args[0]);
    if (!parent) throw ViewNotFoundException(params.args[0]);
    const sequencer::EventAction& target = TargetOf(transition_);
    const std::string asset = params.args[1];
    const auto game = games_.GetFromConfigId(target);
    if (!game) throw ConfigException("Missing Game Config in GameConfigsList! GameConfig:" + target.actionId);
    // With the prefix "games" and a game id of "g1" the bundle is "games/_g1".
    const Shared<Template> prefab =
        co_await bundles_.GetAssetFromBundle<Template>({params.args[2] + "/_" + game->id, asset}, {.persistent = true});
    // The parent may have been destroyed while the bundle loaded; the logo is then dropped without
    // an error.
    if (!parent) co_return;
    Scene& scene = parent->GetScene();
    // A null prefab still yields an empty object under the parent, which takes the logo's name.
    GameObject& logo = prefab ? scene.Instantiate(*prefab, parent.Get()) : scene.Create({}, parent.Get());
    // The name is what follows the last slash: "art/logo" gives "logo". Without a slash, npos + 1
    // wraps to 0 and the whole name is kept.
    logo.SetName(asset.substr(asset.rfind('/') + 1));
  }

  Task<> CoCreateLoadingBar(CreateLoadingBarParams params) {
    const GameObject* target = params.target.TryGet();
    if (!target) throw ViewNotFoundException("Loading Bar does not find in path: " + params.target.Path());
    const Ref<LoadingBar> bar = target->GetComponent<LoadingBar>();
    if (!bar) log_.Error("LoadingBar Component does not find in GameObject: {}", params.target.Path());
    // The progress is a fraction and the bar takes percent, so 0.25 arrives as 25. The Ref is
    // captured by value because it is a local of this coroutine, while the subscription is a
    // member and outlasts it. If the component is missing, the listener does nothing.
    progressListener_ = progress_.TransitionSignal().AddListener([bar](const std::string&, float progress) {
      if (bar) bar->RollUpProgress(progress * 100);
    });
    co_await NextFrame();
  }

 private:
  config::IAssetBundleLoader& bundles_;
  const GameManifestModel& games_;
  const sequencer::ViewLookup& views_;
  const TransitionData& transition_;
  LoadingProgressModel& progress_;
  Logger& log_;
  Subscription progressListener_;
};

// Holds its own copy of the transition for the context that CoBuild creates. The rebinding makes
// event parameters created there carry the current screen and the target game too.
class TransitionBindingModule final : public ContextBindingModule {
 public:
  explicit TransitionBindingModule(TransitionData transition) : transition_(std::move(transition)) {}

 private:
  void OnBind() override {
    Bind<TransitionData>().To(transition_);
    Bind<ISource<ElementConfig>>().To<Source<ElementConfig>>();
    Bind<ElementTransitionDecorator>().ToSelf();
    Rebind<sequencer::ICommonEventParamsFactory>().To<TransitionCommonEventParamsFactory>();
  }

  TransitionData transition_;
};

// The decorator parameter ties the action to a transition's context, since TransitionBindingModule
// is what binds it there.
Task<> CoCreateLogo(ElementTransitionDecorator& decorator, sequencer::ArgsParams params) {
  co_await decorator.CoCreateLogo(std::move(params));
}

Task<> CoCreateLoadingBar(ElementTransitionDecorator& decorator, CreateLoadingBarParams params) {
  co_await decorator.CoCreateLoadingBar(std::move(params));
}

}  // namespace

void AddTransitionActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("CreateLogo", &CoCreateLogo);
  actions.AddCoroutine("CreateLoadingBar", &CoCreateLoadingBar);
}

ConfiguredTransition::ConfiguredTransition(Dependencies services, TransitionData transition)
    : services_(services), transition_(std::move(transition)), tasks_(services.Get<CoroutineRunner>()) {}

void ConfiguredTransition::StartTransition(Callbacks callbacks) {
  callbacks_ = std::move(callbacks);
  // A second start abandons the running task and its view first, so that two runs never work on
  // view_ together.
  tasks_.StopAll();
  DestroyView();
  tasks_.Start(CoRun());
}

Task<> ConfiguredTransition::CoRun() {
  // What a failed build has left behind must not be shown. DoEvent then finds no view and the
  // steps below go on without one.
  if (!co_await CoBuild()) DestroyView();
  co_await DoEvent("Intro");
  // Waits for the intro because the old screen is taken down on this signal, which must happen
  // behind the cover.
  if (callbacks_.readyToLoad) callbacks_.readyToLoad();
  if (callbacks_.waitingForLoad) callbacks_.waitingForLoad();
  // A flag rather than an event, so that an EndTransition that comes during the intro isn't lost:
  // the wait then ends at once.
  co_await Until([this] { return isEnding_; });
  co_await DoEvent("Outro");
  DestroyView();
  // Stays the last step, since the owner may let go of this object once completion is reported.
  if (callbacks_.completion) callbacks_.completion();
}

// Reports failure as false, whether a step returned false or threw, and logs it either way, so
// CoRun needs no error handling of its own.
Task<bool> ConfiguredTransition::CoBuild() {
  const std::string& id = transition_.transitionId;
  try {
    sequencer::EventAction action;
    action.actionId = id;
    GameObject* anchor = services_.Get<ViewportManager>().GetDepthAnchor("TransitionAnchor");
    view_ = services_.Get<ConfiguredContexts>().Create(id, anchor, ViewPlacement::Anchored, std::move(action));
    Context& context = view_->GetContext();
    // The module goes in before Start and before the lookups below, which need its bindings, such
    // as the source of ElementConfig.
    context.AddModule<TransitionBindingModule>(transition_);
    context.Start();
    // The order matters: the builder runs only when the configs have loaded.
    if (co_await context.Get<ContextConfigs>().CoLoad(id, context.Get<ISource<ElementConfig>>()) &&
        co_await context.Get<ContextBuilder>().CoBuild(config::AssetBundleLoadPriority::Transition)) {
      co_return true;
    }
    Logger::Get("VIEW").Error("The transition '{}' could not be built.", id);
  } catch (const std::exception& error) {
    Logger::Get("VIEW").Error(error, "The transition '{}' could not be built:", id);
  }
  co_return false;
}

// Without a view there is no sequence to play, and the empty handle gives CoRun nothing to wait
// for.
TaskHandle ConfiguredTransition::DoEvent(const char* event) const {
  return view_ ? view_->GetContext().Get<sequencer::IEventExecutor>().DoEvent(event) : TaskHandle();
}

void ConfiguredTransition::DestroyView() {
  // view_ isn't reset here; the other methods rely on the Ref testing false once its object is
  // gone.
  if (view_) view_->Object().Destroy();
}

std::vector<std::string> ConfiguredTransition::GetActiveBundleDependencies() const {
  return view_ ? view_->GetContext().Get<ContextConfigs>().GetRequiredBundles() : std::vector<std::string>();
}

}  // namespace velkor::ui
