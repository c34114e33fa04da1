/*
 * Answers which root elements belong on a screen, from the configured entries, the running timers
 * and the quest's widget. GetElementsToCreate gathers the wanted definitions, and ShouldDestroy
 * asks for that same list, so creation and removal follow one rule. Nothing is remembered between
 * calls except the configuration, which means that a change in timers or quests shows up at the
 * next question.
 */
#include "meta/overlays/root_elements_model.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/reflect/json_forms.h"
#include "meta/timers/active_timers_model.h"

#include <algorithm>
#include <set>

namespace velkor::meta {

using sequencer::EventAction;

static void Describe(Fields& f, RootElementsConfigInfo::SubView& s) {
  f("System", s.system)("SystemType", s.systemType)("ActionId", s.actionId);
}

static void Describe(Fields& f, RootElementsConfigInfo& i) {
  f("ElementConfigId", i.elementConfigId)("SubViewEventActions", i.subViewEventActions);
  f("ModelConfigId", i.modelConfigId)("BindingModules", i.bindingModules);
  f("NeverPersistOnTransition", i.neverPersistOnTransition);
  f("RequiredDravioTags", i.requiredDravioTags, Names<"tag">);
}

void Describe(Fields& f, RootElementsConfig& c) { f("RootElements", c.rootElements); }

void LunetRootElementsModel::SetConfig(const RootElementsConfig* config) {
  infos_ = config ? config->rootElements : std::vector<RootElementsConfigInfo>();
}

// Both conditions have to hold, but within each list a single match is enough.
bool LunetRootElementsModel::IsWanted(const RootElementsConfigInfo& info, const EventAction& screen) const {
  const auto matches = [&screen](const RootElementsConfigInfo::SubView& wanted) {
    // An absent type or id takes the screen's own value and so equals it. System "None" with only
    // ActionId "shop" matches every screen whose action id is "shop".
    return (wanted.system == "None" || wanted.system == EnumName(screen.system)) &&
           wanted.systemType.value_or(screen.systemType) == screen.systemType &&
           wanted.actionId.value_or(screen.actionId) == screen.actionId;
  };
  const auto runs = [this](const std::string& tag) { return timers_.IsAnyTimerActiveWithTag(tag); };
  // Absent and empty lists differ: an absent one sets no condition, while an empty one has nothing
  // that could match, so the element is never wanted through its entry.
  return (!info.subViewEventActions || std::ranges::any_of(*info.subViewEventActions, matches)) &&
         (!info.requiredDravioTags || std::ranges::any_of(*info.requiredDravioTags, runs));
}

std::vector<ElementDefinition> LunetRootElementsModel::GetElementsToCreate(const EventAction& screen) const {
  std::vector<ElementDefinition> elements;
  std::set<std::string> ids;
  const auto add = [&](ElementDefinition element) {
    // The first definition of an id wins. Configured entries come before the quest's widget, which
    // therefore can't replace one that is already wanted.
    if (ids.insert(element.configId).second) elements.push_back(std::move(element));
  };
  for (const RootElementsConfigInfo& info : infos_) {
    if (IsWanted(info, screen)) add({info.elementConfigId, info.modelConfigId, info.bindingModules});
  }
  if (auto widget = quest_.GetWidgetFor(screen)) {  // which may be named by its id alone
    // The entry is looked up among all of them, wanted here or not, and only fills what the widget
    // leaves empty. The default module is used when neither names any.
    const auto* info = FindBy(infos_, widget->configId, &RootElementsConfigInfo::elementConfigId);
    if (info && widget->modelId.empty()) widget->modelId = info->modelConfigId;
    if (info && widget->bindingModules.empty()) widget->bindingModules = info->bindingModules;
    if (widget->bindingModules.empty()) widget->bindingModules = {"campaignquestwidget"};
    add(*std::move(widget));
  }
  return elements;
}

bool LunetRootElementsModel::ShouldDestroy(std::string_view configId, const EventAction& screen,
                                           bool useNeverPersistFlag) const {
  const auto* info = FindBy(infos_, configId, &RootElementsConfigInfo::elementConfigId);
  // Holds even if the new screen wants the element too; it is removed and then built again.
  if (useNeverPersistFlag && info && info->neverPersistOnTransition) return true;
  const std::vector<ElementDefinition> wanted = GetElementsToCreate(screen);
  // An element without an entry stays only as long as the quest wants it on this screen.
  return !FindBy(wanted, configId, &ElementDefinition::configId);
}

}  // namespace velkor::meta
