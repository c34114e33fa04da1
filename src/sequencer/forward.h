/*
 * Declares the sequencer's types by name only, so that headers can use them in references,
 * pointers and signatures without including their definitions. Code that creates such an object or
 * calls its methods has to include the full definition.
 */
#pragma once

#include "analytics/forward.h"

#include <cstdint>

namespace velkor::sequencer {
class ActionStartedSignal;
struct BonusGameManifestItem;
struct ButtonActionConfig;
class CachedPrefabsModel;
class ChildViewContainer;
class CoroutineWithIdTracker;
struct DialogMetaConfig;
class DictionaryParam;
class EventAction;
struct EventActionCallbackParams;
struct EventActionConfig;
// The underlying type makes the enum usable by value from here on. It must be the same in the
// definition, or the two don't compile together.
enum class EventActionPreset : int32_t;
struct EventNames;
struct EventParams;
class EventSequenceLibraries;
class EventSequenceMeta;
class EventSequenceMetaModel;
class EventSequencer;
class EventSequencerActionMap;
struct GameManifestItem;
class GameManifestModel;
class GlobalViewPools;
class IActionRouter;
class ICommonEventParamsFactory;
class IConfigVariableReplacer;
class IEventExecutor;
class IEventParamProperty;
struct InitData;
struct InitSettingConfig;
class ITessivarController;
class ListParam;
class LuaActionSequencer;
class LuaEventRunner;
class LuaScripts;
class LuaUtils;
class PassthroughParamsReplacer;
class PresetEventActionLoader;
class RequirementPassChecker;
struct TargetsParams;
class TessivarContextValidator;
class TessivarHistory;
class TessivarViewStateModel;
struct TransitionData;
struct ViewConfig;
class ViewLookup;
class ViewPools;
}  // namespace velkor::sequencer
