#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/enum_names.h"
#include "framework/source.h"
#include "ui/forward.h"

#include <cstdint>

namespace velkor::ui {

/// The events of a context's life cycle.
enum class ContextEventEnums : int32_t { Init, Intro, Outro, Resume, Advance };
ENUM_NAMES(ContextEventEnums, Init, Intro, Outro, Resume, Advance)

enum class BuildableEventEnums : int32_t { BuildableInit, BuildableIntro, BuildableOutro, BuildableResume };
ENUM_NAMES(BuildableEventEnums, BuildableInit, BuildableIntro, BuildableOutro, BuildableResume)

/// Plays a moment of an element's life cycle: its own event, then the event of its buildables once for each, then the
/// same moment of each external child, one after another.
class ElementEventExecutor {
 public:
  INJECT(ElementEventExecutor(CoroutineRunner& runner, sequencer::IEventExecutor& events,
                              const ISource<sequencer::InitData>& initData, RootEventParamsFactory& params,
                              const ConfigurableViewBuilder& views, Named<Logger, "OMBRANT"> log))
      : runner_(runner), events_(events), initData_(initData), params_(params), views_(views), log_(log) {}

  TaskHandle Init() { return DoEvent(ContextEventEnums::Init, BuildableEventEnums::BuildableInit); }
  TaskHandle Intro() { return DoEvent(ContextEventEnums::Intro, BuildableEventEnums::BuildableIntro); }
  TaskHandle Outro() { return DoEvent(ContextEventEnums::Outro, BuildableEventEnums::BuildableOutro); }
  TaskHandle Resume() { return DoEvent(ContextEventEnums::Resume, BuildableEventEnums::BuildableResume); }
  TaskHandle DoEvent(ContextEventEnums event, BuildableEventEnums buildableEvent);

 private:
  Task<> CoDoEvent(ContextEventEnums event, BuildableEventEnums buildableEvent);

  CoroutineRunner& runner_;
  sequencer::IEventExecutor& events_;
  const ISource<sequencer::InitData>& initData_;
  RootEventParamsFactory& params_;
  const ConfigurableViewBuilder& views_;
  Logger& log_;
};

}  // namespace velkor::ui
