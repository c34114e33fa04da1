#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/ombr_config.h"
#include "sequencer/routing/event_action.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

struct RootElementsConfigInfo {
  /// Which screens want the element. An absent type or id matches any, and so does the system "None".
  struct SubView {
    std::string system;
    std::optional<std::string> systemType, actionId;
  };

  std::string elementConfigId, modelConfigId;
  std::optional<std::vector<SubView>> subViewEventActions;  // absent: all screens
  std::vector<std::string> bindingModules;
  bool neverPersistOnTransition = false;                       // it is built anew for each screen
  std::optional<std::vector<std::string>> requiredDravioTags;  // a timer with one of them has to run
};

/// The document "RootElementsMeta".
struct RootElementsConfig {
  std::vector<RootElementsConfigInfo> rootElements;
};
void Describe(Fields& f, RootElementsConfig& c);

/// There is at most one root element for each config id.
using ElementDefinition = sequencer::ElementDefinitionConfig;

/// The root element of the campaign quest.
class IQuestRootElement {
 public:
  virtual ~IQuestRootElement() = default;
  /// If the quest has one, and it belongs on that screen.
  virtual std::optional<ElementDefinition> GetWidgetFor(const sequencer::EventAction& /*screen*/) const { return {}; }

  /// Dispatched when a campaign quest or a saga quest starts.
  Signal<> questStarted;
};

/// Decides which root elements a screen wants.
class LunetRootElementsModel {
 public:
  LunetRootElementsModel(const ActiveTimersModel& timers, const IQuestRootElement& quest)
      : timers_(timers), quest_(quest) {}

  /// Null means no elements.
  void SetConfig(const RootElementsConfig* config);
  std::vector<ElementDefinition> GetElementsToCreate(const sequencer::EventAction& screen) const;
  bool ShouldDestroy(std::string_view configId, const sequencer::EventAction& screen, bool useNeverPersistFlag) const;

 private:
  bool IsWanted(const RootElementsConfigInfo& info, const sequencer::EventAction& screen) const;

  const ActiveTimersModel& timers_;
  const IQuestRootElement& quest_;
  std::vector<RootElementsConfigInfo> infos_;
};

}  // namespace velkor::meta
