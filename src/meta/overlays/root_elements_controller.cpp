/*
 * Creates, shows and removes the elements that live beside the screens. A change of screen goes
 * through TransitionDestroy and then TransitionCreate, with Intro and Outro marking the time in
 * which the screen is shown. Timers and quests use the same two steps, DestroyUnwanted and
 * CreateWanted, against the latest screen. The model decides what is wanted, library_ holds the
 * finished elements, and building_ holds the latest build for each config id so that none is
 * started twice.
 */
#include "meta/overlays/root_elements_controller.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/configs_map.h"
#include "engine/scene/game_object.h"
#include "framework/context.h"
#include "meta/timers/active_timers_model.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/raise_event.h"
#include "ui/elements/element.h"
#include "ui/elements/element_config.h"
#include "ui/hud/i_main_view.h"

#include <algorithm>

namespace velkor::meta {

using sequencer::IEventExecutor;

namespace {

constexpr double kLongestWaitSeconds = 3;  // for which a change of screen waits for its elements

}  // namespace

LunetRootElementsController::LunetRootElementsController(CoroutineRunner& runner, Dependencies services,
                                                         config::ConfigsMap& configs, ActiveTimersModel& timers,
                                                         IQuestRootElement& quest, Named<Logger, "LUNET"> log)
    : runner_(runner), services_(services), configs_(configs), log_(log), model_(timers, quest), tasks_(runner) {
  // Asks for the document ahead of CoLoad, which reads it.
  configs.PreloadConfigWithKey(config::ConfigKeys::RootElementsMeta);
  subscriptions_ += timers.StartedSignal().AddListener([this](const ActiveTimer&) { CreateWanted(); });
  // The end of a timer can only make elements unwanted, so nothing is created here.
  subscriptions_ += timers.FinishedSignal().AddListener([this](const ActiveTimer&) { DestroyUnwanted(true, false); });
  subscriptions_ += quest.questStarted.AddListener([this] {
    // Removal comes first, so that elements of the earlier quest state are out of the library
    // before new ones are built.
    DestroyUnwanted(true, false);
    CreateWanted();
  });
}

Task<> LunetRootElementsController::CoLoad() {
  const auto config = co_await configs_.GetYendraConfig<RootElementsConfig>(config::ConfigKeys::RootElementsMeta);
  // The model copies the entries, so the document needn't outlive this call. A null document
  // leaves the model without any.
  model_.SetConfig(config.get());
}

// Removes what the coming screen doesn't want, without outros and without anything to wait for.
// The new screen must be stored first, as the model is asked about it, and the higher count ends
// the waits of elements still leaving the old one.
TaskHandle LunetRootElementsController::TransitionDestroy(const sequencer::EventAction& action) {
  screen_ = action;
  ++changesOfScreen_;
  isShown_ = false;
  DestroyUnwanted(false, true);
  return {};
}

// Builds what the new screen lacks and waits for it only briefly. Elements finished before Intro
// stay in the library until Intro plays their event.
TaskHandle LunetRootElementsController::TransitionCreate(const sequencer::EventAction& action) {
  screen_ = action;
  return tasks_.Start(CoWaitBriefly(CreateWanted()));
}

/// An element leaves the library when its outro begins, so that a timer that starts meanwhile gets a new one.
void LunetRootElementsController::DestroyUnwanted(bool playsOutro, bool useNeverPersistFlag) {
  // Goes over a copy, since entries are removed on the way. Elements enter the library only
  // through builds, which need a screen, so screen_ is set whenever there is a live one to ask
  // about.
  for (const auto& [id, element] : OrderedMap(library_)) {
    // An entry whose element is already gone is always removed, but there is nothing left to play
    // or destroy.
    if (element && !model_.ShouldDestroy(id, *screen_, useNeverPersistFlag)) continue;
    log_.Debug("Destroying root element: {}", id);
    library_.Remove(id);
    // An outro makes sense only while the screen is shown; otherwise the element goes at once.
    if (element) tasks_.Start(CoLeave(element, playsOutro && isShown_));
  }
}

Task<> LunetRootElementsController::CoLeave(Ref<ui::Element> element, bool playsOutro) {
  if (playsOutro) {
    // A running intro is allowed to end first, so that the outro doesn't play over it.
    co_await CoWaitOnThisScreen(element->GetContext().Get<IEventExecutor>().WaitForFinish("Intro"));
    // The element may have been destroyed during either wait, hence the check after each.
    if (element) co_await CoWaitOnThisScreen(sequencer::RaiseEvent(element->GetContext(), "Outro"));
  }
  if (element) element->Object().Destroy();
}

/// The next screen is covered when it begins, and an element that was leaving doesn't belong there.
Task<> LunetRootElementsController::CoWaitOnThisScreen(TaskHandle event) {
  // The count is captured when the wait begins, so one that began at 4 ends as soon as the count
  // is 5, even if the event is still running.
  co_await Until([&, change = changesOfScreen_] { return !event.IsRunning() || changesOfScreen_ != change; });
}

std::vector<TaskHandle> LunetRootElementsController::CreateWanted() {
  std::vector<TaskHandle> builds;
  // Timers and quests can signal before the first change of screen, when there is nothing to
  // compare with.
  if (!screen_) return builds;
  for (const ElementDefinition& definition : model_.GetElementsToCreate(*screen_)) {
    const Ref<ui::Element>* live = library_.Find(definition.configId);
    if (live && *live) continue;
    // If a timer starts while the screen's build of the same element is running, both callers get
    // the handle of that one build.
    if (!building_[definition.configId].IsRunning()) {
      const TaskHandle build = tasks_.Start(CoCreate(definition));
      building_[definition.configId] = build;
    }
    builds.push_back(building_[definition.configId]);
  }
  return builds;
}

// Builds one element and puts it in the library only when it is complete, so events don't reach a
// half-built one. After a failure the id stays absent, and the next CreateWanted tries again.
Task<> LunetRootElementsController::CoCreate(ElementDefinition definition) {
  log_.Debug("Creating root element: {}", definition.configId);
  Ref<ui::Element> element;
  try {
    element = co_await CoInstantiate(definition);
  } catch (const std::exception& error) {
    log_.Error(error, "Could not create Root Element: {}", definition.configId);
  }
  if (!element) co_return;
  if (!co_await element->CoBuild() || !element) {
    log_.Error("Could not create Root Element: {}", definition.configId);
  } else if (model_.ShouldDestroy(definition.configId, *screen_, false)) {
    element->Object().Destroy();  // the player has moved on
  } else {
    library_[definition.configId] = element;
    // The screen's own intro went only to elements in the library at that time, so a late one gets
    // its intro here.
    if (isShown_) sequencer::RaiseEvent(element->GetContext(), "Intro");
  }
}

// The reference stays valid across the awaits because CoCreate holds its own copy of the
// definition.
Task<Ref<ui::Element>> LunetRootElementsController::CoInstantiate(const ElementDefinition& definition) {
  auto& loader = services_.Get<config::IYendraConfigLoader>();
  const auto root = co_await loader.GetYendraConfig<ui::ElementRootConfig>(definition.configId);
  if (!root || !root->element) {
    log_.Error("Root config is null or has an invalid 'Element' object ConfigID:{}", definition.configId);
    co_return nullptr;
  }
  ui::ElementBindingInfo info{.config = root->element, .priority = config::AssetBundleLoadPriority::Dialog};
  if (!definition.modelId.empty())
    info.model = co_await loader.GetYendraConfig<ui::ElementModelConfig>(definition.modelId);
  info.action.actionId = definition.configId;
  info.action.bindingModules = definition.bindingModules;

  // Without a name in the document, config id "promo" gives an object called "Lunet_promo".
  const std::string name = root->gameObjectName.empty() ? "Lunet_" + definition.configId : root->gameObjectName;
  ui::Element& element = services_.Get<ui::ElementFactory>().Create(std::move(info), name, nullptr);
  GameObject& object = services_.Get<ui::IMainView>().AnchorGameObject(element.Object(), root->anchor, root->offset);
  object.SetActive(root->active);
  object.SetLocalRotation(root->rotation);
  object.SetLocalScale(root->scale);
  co_return element;
}

Task<> LunetRootElementsController::CoWaitBriefly(std::vector<TaskHandle> tasks) {
  const FrameClock& clock = runner_.Loop().Clock();
  // Unscaled time keeps the limit in real seconds when the game runs slowed or paused: a wait that
  // begins at 10 ends by 13. Reaching the limit ends only the wait; nothing here stops the tasks.
  const double limit = clock.UnscaledTime() + kLongestWaitSeconds;
  co_await Until([&] { return std::ranges::none_of(tasks, &TaskHandle::IsRunning) || clock.UnscaledTime() >= limit; });
}

std::vector<std::string> LunetRootElementsController::GetActiveBundleDependencies() const {
  std::vector<std::string> bundles;
  for (const auto& [id, element] : library_) {
    if (element) AddRangeDistinct(bundles, element->GetBundleDependencies());
  }
  return bundles;
}

TaskHandle LunetRootElementsController::Intro() {
  // Set before the event, so that builds finishing from now on play their own intro.
  isShown_ = true;
  return PlayEvent("Intro", {});
}

TaskHandle LunetRootElementsController::Outro() {
  // From here on a timer that ends removes its element without a second outro.
  isShown_ = false;
  return PlayEvent("Outro", {});
}

TaskHandle LunetRootElementsController::PlayEvent(std::string_view event, sequencer::EventParamsOverlay overlay) {
  return ForEach([&](const std::string&, ui::Element& element) {
    return sequencer::RaiseEvent(element.GetContext(), event, overlay);
  });
}

TaskHandle LunetRootElementsController::PlayEventOn(const std::vector<std::string>& configIds, std::string_view event) {
  return ForEach([&](const std::string& id, ui::Element& element) {
    return Contains(configIds, id) ? sequencer::RaiseEvent(element.GetContext(), event) : TaskHandle();
  });
}

TaskHandle LunetRootElementsController::FastForwardEvent(std::string_view event) {
  return ForEach([event](const std::string&, ui::Element& element) {
    // Fast-forwarding can run the end of a sequence that destroys the element, and its executor
    // mustn't be asked after that.
    const Ref<ui::Element> alive = element;
    auto& events = element.GetContext().Get<IEventExecutor>();
    events.FastForwardEvent(event);
    return alive ? events.WaitForFinish(event) : TaskHandle();
  });
}

TaskHandle LunetRootElementsController::ForEach(
    const std::function<TaskHandle(const std::string&, ui::Element&)>& start) {
  std::vector<TaskHandle> started;
  // Works on a copy, as an event may add or remove elements while the loop runs.
  for (const auto& [id, element] : OrderedMap(library_)) {
    if (element) started.push_back(start(id, *element));
  }
  return started.empty() ? TaskHandle() : tasks_.Start(CoWaitBriefly(std::move(started)));
}

}  // namespace velkor::meta
