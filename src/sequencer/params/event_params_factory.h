#pragma once

#include "sequencer/params/event_params.h"

#include <memory>
#include <stdexcept>
#include <string_view>

namespace velkor::sequencer {

/// Makes the parameters that a feature's events begin with. Each feature binds one, which adds its own values to what
/// is true for the whole application.
class ICommonEventParamsFactory {
 public:
  virtual ~ICommonEventParamsFactory() = default;

  virtual std::shared_ptr<EventParams> CreateEventParams() = 0;
  /// May leave out what no sequence of that event reads. The object is always a new one.
  virtual std::shared_ptr<EventParams> CreateEventParams(std::string_view /*eventName*/) { return CreateEventParams(); }
  /// Adds the feature's own values to parameters that came from elsewhere.
  virtual void AddData(EventParams&) {}

  virtual std::shared_ptr<EventParams> CreateEventParamsWithCustomOverlay(const EventParamsOverlay& overlay) {
    if (!overlay) throw std::invalid_argument("overlay");
    std::shared_ptr<EventParams> params = CreateEventParams();
    overlay(*params);
    return params;
  }
};

/// For features without values of their own.
class EmptyCommonEventParamsFactory final : public ICommonEventParamsFactory {
 public:
  using ICommonEventParamsFactory::CreateEventParams;
  std::shared_ptr<EventParams> CreateEventParams() override { return std::make_shared<EventParams>(); }
};

}  // namespace velkor::sequencer
