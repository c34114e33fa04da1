#pragma once

#include "base/async/task_loop.h"
#include "base/containers/ordered_map.h"
#include "engine/scene/ref.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "meta/overlays/root_elements_model.h"
#include "sequencer/params/event_params.h"
#include "ui/navigation/i_root_elements.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// Keeps the root elements in step with the screen, the timers and the quests. One that is broken or slow holds up no
/// change of screen; it is logged, and built again at the next step.
class LunetRootElementsController final : public ui::IRootElements, public ILoadable {
 public:
  using Dependencies = Uses<ui::ElementFactory, ui::IMainView, config::IYendraConfigLoader>;

  INJECT(LunetRootElementsController(CoroutineRunner& runner, Dependencies services, config::ConfigsMap& configs,
                                     ActiveTimersModel& timers, IQuestRootElement& quest, Named<Logger, "LUNET"> log));

  Task<> CoLoad() override;

  TaskHandle Outro() override;
  TaskHandle FastForwardOutro() override { return FastForwardEvent("Outro"); }
  TaskHandle TransitionDestroy(const sequencer::EventAction& action) override;
  std::vector<std::string> GetActiveBundleDependencies() const override;
  TaskHandle TransitionCreate(const sequencer::EventAction& action) override;
  TaskHandle Intro() override;
  TaskHandle PlayEvent(std::string_view event, sequencer::EventParamsOverlay overlay) override;
  TaskHandle FastForwardEvent(std::string_view event) override;
  /// On the live ones among these config ids.
  TaskHandle PlayEventOn(const std::vector<std::string>& configIds, std::string_view event);

 private:
  void DestroyUnwanted(bool playsOutro, bool useNeverPersistFlag);
  std::vector<TaskHandle> CreateWanted();
  Task<> CoCreate(ElementDefinition definition);
  Task<Ref<ui::Element>> CoInstantiate(const ElementDefinition& definition);
  Task<> CoLeave(Ref<ui::Element> element, bool playsOutro);
  Task<> CoWaitOnThisScreen(TaskHandle event);
  Task<> CoWaitBriefly(std::vector<TaskHandle> tasks);
  TaskHandle ForEach(const std::function<TaskHandle(const std::string& configId, ui::Element& element)>& start);

  CoroutineRunner& runner_;
  Dependencies services_;
  config::ConfigsMap& configs_;
  Logger& log_;
  LunetRootElementsModel model_;
  std::optional<sequencer::EventAction> screen_;  // of the latest step
  int changesOfScreen_ = 0;
  bool isShown_ = false;  // between a screen's intro and its outro
  OrderedMap<std::string, Ref<ui::Element>> library_;
  OrderedMap<std::string, TaskHandle> building_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::meta
