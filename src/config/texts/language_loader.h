#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/forward.h"
#include "config/locale.h"

#include <string>

namespace velkor::config {

struct FontStylesConfig;

/// Brings the localizer the texts that remote configuration has for the player's language and region.
class LanguageLoader {
 public:
  INJECT(LanguageLoader(CoroutineRunner& runner, EventManager& events, ConfigManager& config, const YendraModel& model,
                        IYendraConfigLoader& loader, ConfigsMap& configs, IAssetBundleLoader& bundles,
                        Resources& resources, Localizer& localizer, Named<Logger, "LOC"> log));

  /// At the start, and after a change of language. Whatever fails to load, the game goes on with the texts that it has,
  /// and the next screen tries again.
  TaskHandle InitLanguageSource();

 private:
  Task<> CoInitLanguageSource();
  Task<> CoLoadTexts();
  Task<> CoLoadFonts(FontStylesConfig fonts);
  std::string GetConfigId(const Locale& locale) const;

  EventManager& events_;
  ConfigManager& config_;
  const YendraModel& model_;
  IYendraConfigLoader& loader_;
  ConfigsMap& configs_;
  IAssetBundleLoader& bundles_;
  Resources& resources_;
  Localizer& localizer_;
  Logger& log_;
  std::string loaded_;  // the id of the document in use
  TaskScope tasks_;
  Subscription refreshes_, nextScreen_;
};

}  // namespace velkor::config
