#pragma once

#include "ui/elements/params/root_event_params_factory.h"
#include "ui/forward.h"

#include <memory>

namespace velkor::ui {

/// Supplies the parameters of an element's events in place of its init data. Bound under the `InitParamsCreatorInfo`
/// that the element's "ElementData" names.
class ILunetInitParamsCreator {
 public:
  virtual ~ILunetInitParamsCreator() = default;
  virtual std::shared_ptr<sequencer::EventParams> CreateEventParams() = 0;
};

/// Creates the parameters of an element's events: the root values, the element's init data, and the values that
/// `EventParamProviders` adds for elements.
class LunetEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  using Dependencies = Uses<ISource<ElementConfig>, ISource<sequencer::InitData>>;

  INJECT(LunetEventParamsFactory(Dependencies services, FeatureRegistry& features, RootEventParamsFactory& root));

  using ICommonEventParamsFactory::CreateEventParams;
  std::shared_ptr<sequencer::EventParams> CreateEventParams() override;
  /// The overlay takes the place of the init data.
  std::shared_ptr<sequencer::EventParams> CreateEventParamsWithCustomOverlay(
      const sequencer::EventParamsOverlay& overlay) override;
  void AddData(sequencer::EventParams& params) override;

 private:
  Dependencies services_;
  const EventParamProviders& providers_;
  RootEventParamsFactory& root_;
};

}  // namespace velkor::ui
