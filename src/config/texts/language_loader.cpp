/*
 * Fetches the remote texts for the current language and region and hands them to the localizer.
 * InitLanguageSource first settles on a language that is offered, then CoLoadTexts waits for the
 * manifest, finds a document in it, loads its fonts and imports it. The same load runs again when
 * the document in use is unloaded, or at the next screen after it failed to load.
 */
#include "config/texts/language_loader.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/configs_map.h"
#include "config/documents/yendra_model.h"
#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "engine/resources.h"
#include "engine/text/font.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"

namespace velkor::config {

LanguageLoader::LanguageLoader(CoroutineRunner& runner, EventManager& events, ConfigManager& config,
                               const YendraModel& model, IYendraConfigLoader& loader, ConfigsMap& configs,
                               IAssetBundleLoader& bundles, Resources& resources, Localizer& localizer,
                               Named<Logger, "LOC"> log)
    : events_(events),
      config_(config),
      model_(model),
      loader_(loader),
      configs_(configs),
      bundles_(bundles),
      resources_(resources),
      localizer_(localizer),
      log_(log),
      tasks_(runner),
      refreshes_(loader.ConfigsUnloadedSignal().AddListener([this](const std::vector<std::string>& configIds) {
        // loaded_ and tasks_ are declared before refreshes_, so both exist before this listener
        // can run.
        if (Contains(configIds, loaded_)) tasks_.Start(CoLoadTexts());
      })) {}

TaskHandle LanguageLoader::InitLanguageSource() { return tasks_.Start(CoInitLanguageSource()); }

Task<> LanguageLoader::CoInitLanguageSource() {
  log_.Info("Init LanguageSource Locale(LanguageCode: {}, RegionCode: {})", localizer_.CurrentLanguageCode(),
            localizer_.CurrentRegionCode());
  const auto languages = co_await configs_.GetYendraConfig<LanguageConfig>(ConfigKeys::Languages);
  // Without a list of languages or a default in it, the current language stays. The switch comes
  // before the load, which reads the code anew.
  if (languages && !languages->defaultLanguageCode.empty() &&
      !Contains(languages->availableLanguages | std::views::transform(&LanguageData::code),
                localizer_.CurrentLanguageCode())) {
    log_.Info("CurrentLanguageCode Fallback to {}", languages->defaultLanguageCode);
    localizer_.SetCurrentLanguageCode(languages->defaultLanguageCode);
  }
  co_await CoLoadTexts();
}

Task<> LanguageLoader::CoLoadTexts() {
  co_await model_.CoWaitForManifest();
  // Read only after the wait, so that a language chosen in the meantime counts.
  const Locale wanted{localizer_.CurrentLanguageCode(), localizer_.CurrentRegionCode()};
  log_.Info("Get Localization Config Current(LanguageCode: {}, RegionCode: {})", wanted.languageCode,
            wanted.regionCode);
  const auto locale = GetLocaleWithFallback(
      wanted, [this](const Locale& candidate) { return model_.HasManifestItem(GetConfigId(candidate)); });
  if (!locale) {
    log_.Error("Remote configuration has no texts, neither in {} nor in English.", wanted.languageCode);
    co_return;
  }
  // Set before the load, so that an unload of this id starts another one even if this load fails.
  loaded_ = GetConfigId(*locale);
  const auto document = co_await loader_.GetYendraConfig<LocalizationConfig>(loaded_);
  if (!document) {
    // One retry for each failure: if the next load fails too, it gets here and asks again.
    nextScreen_ = events_.subViewLoadSignal.AddOnce([this] { tasks_.Start(CoLoadTexts()); });
    co_return;
  }
  // Fonts come before the import, as that makes objects show the new texts, which need the
  // letters.
  co_await CoLoadFonts(document->fontStyles);
  if (!document->language.empty()) co_return localizer_.Import(*document);
  LocalizationConfig texts = *document;
  // The code that was found, not the wanted one: English texts that stand in for German are filed
  // as English.
  texts.language = locale->languageCode;
  localizer_.Import(texts);
}

// The fonts are taken by value, so that the coroutine has its own copy while it waits.
Task<> LanguageLoader::CoLoadFonts(FontStylesConfig fonts) {
  if (fonts.bundle.empty() || !bundles_.IsBundleValid(fonts.bundle)) co_return;
  for (const TypeValuePair& font : fonts.data) {
    if (font.type != FontStylesConfig::kFont) continue;
    Shared<Font> letters = co_await bundles_.GetAssetFromBundle<Font>({fonts.bundle, font.value}, {.persistent = true});
    const Shared<Font> helped = letters ? resources_.Load<Font>(font.value) : letters;
    // A font must not become its own fallback. Letters that failed to load leave helped null, and
    // the loop goes on.
    if (helped && helped.Get() != letters.Get()) helped->AddFallback(std::move(letters));
  }
}

// With an empty suffix, "de" and "DE" give "Localization_de_DE".
std::string LanguageLoader::GetConfigId(const Locale& locale) const {
  return fmt::format("Localization{}_{}_{}", config_.Config().edition.regionSuffix, locale.languageCode,
                     locale.regionCode);
}

}  // namespace velkor::config
