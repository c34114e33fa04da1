/*
 * Declares the framework's types by name, so that a header that merely refers to one needn't
 * include its definition.
 */
#pragma once

#include "engine/forward.h"

namespace velkor {
struct AppConfig;
class ConfigManager;
class Context;
class ContextBindingModule;
class ContextDestroyedSignal;
class ContextView;
struct EditionTraits;
class EventManager;
class FeatureRegistry;
struct GameManager;
class LoadingProgressModel;
class PlayerPrefs;
enum class PlayerPrefsKey;
class ServerTime;
enum class SocialAuthProvider;
}  // namespace velkor
