#pragma once

#include "config/config_loader.h"
#include "framework/source.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "ui/forward.h"

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace velkor::ui {

/// Documents that the main one refers to, by id. Null for one that failed to load.
using SubConfigs = MultipleSource<std::string, std::shared_ptr<const config::YendraConfig>>;

/// Loads the documents of child elements, depth first, so that their bundles are known. Games derive from it to follow
/// further references.
class SubConfigsLoader {
 public:
  INJECT(SubConfigsLoader(config::IYendraConfigLoader& loader)) : loader_(loader) {}
  virtual ~SubConfigsLoader() = default;

  virtual Task<> CoLoadSubConfigs(std::string configId, std::shared_ptr<const sequencer::OmbrConfig> config,
                                  SubConfigs& loaded);

 protected:
  /// One element document and all that it refers to, unless it is in `loaded`.
  Task<> CoLoadElement(std::string configId, SubConfigs& loaded);

  config::IYendraConfigLoader& loader_;
};

/// The documents of a context. Its events do nothing until the main document is set.
class ContextConfigs final : public sequencer::IReadyVerifier {
 public:
  using Dependencies =
      Uses<ClientConfigLoader, ISource<sequencer::EventAction>, sequencer::EventSequenceMetaModel,
           config::IYendraConfigLoader, sequencer::LuaScripts*, SubConfigsLoader, config::YendraActiveCache>;

  using Config = std::shared_ptr<const sequencer::OmbrConfig>;

  INJECT(ContextConfigs(Dependencies services, sequencer::EventSequenceLibraries& libraries,
                        const sequencer::IConfigVariableReplacer& variables, Named<Logger, "OMBRANT"> log))
      : services_(services), libraries_(libraries), variables_(variables), log_(log) {}

  /// Loads the main document, sets it here and in `source`, and loads its sub-configurations. False when it can't be
  /// loaded.
  template <std::derived_from<sequencer::OmbrConfig> T>
  [[clang::coro_wrapper]] Task<bool> CoLoad(std::string configId, ISource<T>& source) {
    configId_ = std::move(configId);
    type_ = &config::kConfigType<T>;
    store_ = [&source](std::shared_ptr<const void> document) {
      source.Set(config::AsConfig<T>(std::move(document)));
      return source.Share();
    };
    return CoLoadAll();
  }
  /// Fetches the document of `CoLoad` again. Views that were built stay; a failed fetch keeps the old document. Of an
  /// element, only those that are made later change.
  Task<> CoReload();

  /// The main document, when the caller has it already. Its sequences, and its init sequences, replace those of an
  /// earlier one.
  void SetConfig(Config config);
  /// A further document, whose decorations, views, pools and buttons follow those of the main one. Whoever wants its
  /// sequences played adds them to the `EventSequenceLibraries`.
  void AddConfig(Config config);
  /// Puts a reloaded document in the place of one that was added.
  void ReplaceConfig(const Config& old, const Config& config);

  bool IsReady() const override { return isSet_; }
  /// The main document first. Throws before it is set.
  const std::vector<Config>& GetAll() const;
  SubConfigs& GetSubConfigs() { return subConfigs_; }
  /// Of all documents and sub-configurations, with this context's variables filled in. Empty before the main document
  /// is set.
  std::vector<std::string> GetRequiredBundles() const;

 private:
  Task<bool> CoLoadAll();
  Task<bool> CoLoadMain();

  Dependencies services_;
  sequencer::EventSequenceLibraries& libraries_;
  const sequencer::IConfigVariableReplacer& variables_;
  Logger& log_;

  std::vector<Config> configs_;
  std::vector<Config> replaced_;  // services may still point into them
  SubConfigs subConfigs_;
  bool isSet_ = false;

  std::string configId_;
  const config::ConfigType* type_ = nullptr;
  std::function<Config(std::shared_ptr<const void> document)> store_;
};

}  // namespace velkor::ui
