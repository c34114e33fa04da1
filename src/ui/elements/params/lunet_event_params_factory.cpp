/*
 * Builds the parameters that an element's events carry, in layers where a later one may overwrite
 * an earlier one. A creator that the element names, if it is bound, supplies the base; otherwise
 * the root values come first and the init data is laid over them. The element providers run last
 * on both paths, and also after a custom overlay.
 */
#include "ui/elements/params/lunet_event_params_factory.h"

#include "base/log/log.h"
#include "framework/feature_registry.h"
#include "sequencer/init_data.h"
#include "ui/elements/element_config.h"

namespace velkor::ui {

using sequencer::EventParams;

LunetEventParamsFactory::LunetEventParamsFactory(Dependencies services, FeatureRegistry& features,
                                                 RootEventParamsFactory& root)
    : services_(services), providers_(features.Table<EventParamProviders>()), root_(root) {
  for (const EventParamProviders::Setter& set : providers_.ofElementEvents) set.AddCheck(services.Container());
}

std::shared_ptr<EventParams> LunetEventParamsFactory::CreateEventParams() {
  const InitParamsCreatorInfo name = services_.Get<ISource<ElementConfig>>().Get().elementData.initParamsCreator;
  const bool isNamed = name != InitParamsCreatorInfo::Empty;
  std::shared_ptr<EventParams> params;
  // An element that names no creator goes to the root values silently; one whose name isn't bound
  // gets the same values, with an error in the log.
  if (auto* creator = isNamed ? services_.Container().TryGet<ILunetInitParamsCreator>(name) : nullptr) {
    params = creator->CreateEventParams();
  } else {
    if (isNamed)
      Logger::Get("LUNET").Error("No binding module of this element has the InitParamsCreator {}.", EnumName(name));
    params = root_.CreateEventParams();
    if (const auto& baseData = services_.Get<ISource<sequencer::InitData>>().Get().baseData) baseData(*params);
  }
  AddData(*params);
  return params;
}

std::shared_ptr<EventParams> LunetEventParamsFactory::CreateEventParamsWithCustomOverlay(
    const sequencer::EventParamsOverlay& overlay) {
  // No creator is looked up here, even if the element names one.
  std::shared_ptr<EventParams> params = root_.CreateEventParamsWithCustomOverlay(overlay);
  AddData(*params);
  return params;
}

void LunetEventParamsFactory::AddData(EventParams& params) {
  for (const EventParamProviders::Setter& set : providers_.ofElementEvents) set(services_.Container(), params);
}

}  // namespace velkor::ui
