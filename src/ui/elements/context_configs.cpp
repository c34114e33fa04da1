/*
 * Holds a context's documents and keeps the sequence libraries in step with the main one. CoLoad
 * leads to CoLoadMain, which fetches the document, loads its scripts and passes it to SetConfig;
 * after that the documents of child elements are gathered so that GetRequiredBundles can list
 * their bundles too. Once set, the main document sits at the front of configs_, and replaced
 * documents are kept alive in replaced_.
 */
#include "ui/elements/context_configs.h"

#include "base/log/log.h"
#include "config/documents/yendra_active_cache.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/expressions.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "ui/client_config_loader.h"
#include "ui/elements/element_config.h"

#include <algorithm>

namespace velkor::ui {
namespace {

using sequencer::EventSequences;
using sequencer::EventSequenceSource;

/// Only the child element's own model can fill it in.
bool HasVariables(std::string_view text) { return text.find('$') != text.npos; }

std::shared_ptr<const EventSequences> SequencesOf(const ContextConfigs::Config& config, EventSequenceSource source) {
  if (!config) return nullptr;
  // An aliasing shared_ptr: it points at the sequences but shares ownership of the whole document,
  // so they can't outlive it.
  if (source == EventSequenceSource::Events) return {config, &config->eventSequences};
  const auto* initable = dynamic_cast<const sequencer::OmbrantConfig*>(config.get());
  return initable ? std::shared_ptr<const EventSequences>(config, &initable->initSequences) : nullptr;
}

}  // namespace

Task<> SubConfigsLoader::CoLoadSubConfigs(std::string, std::shared_ptr<const sequencer::OmbrConfig> config,
                                          SubConfigs& loaded) {
  for (const sequencer::InstantiatableElementConfig& child : config->elements) {
    co_await CoLoadElement(child.configId, loaded);
  }
}

Task<> SubConfigsLoader::CoLoadElement(std::string configId, SubConfigs& loaded) {
  if (loaded.Contains(configId) || HasVariables(configId)) co_return;
  const auto element = co_await loader_.GetYendraConfig<ElementConfig>(configId);
  // Checked again because another load may have added the id during the await.
  if (loaded.Contains(configId)) co_return;
  // Added before its children are followed, so a cycle ends: for A, B, A the second A is found and
  // returns. A failed load is stored as null and not tried again.
  loaded.Add(configId, element);
  if (element) co_await CoLoadSubConfigs(configId, element, loaded);
}

Task<bool> ContextConfigs::CoLoadAll() {
  if (!co_await CoLoadMain()) co_return false;
  co_await services_.Get<SubConfigsLoader>().CoLoadSubConfigs(configId_, configs_.front(), subConfigs_);
  co_return true;
}

Task<bool> ContextConfigs::CoLoadMain() {
  std::shared_ptr<const void> document =
      co_await services_.Get<config::IYendraConfigLoader>().CoGetConfig(configId_, *type_);
  if (!document) {
    log_.Error("Could not load the document '{}' of this context.", configId_);
    co_return false;
  }
  const Config config = store_(std::move(document));
  // Comes before SetConfig, which makes the context ready and its sequences playable, so that the
  // scripts are loaded by then.
  co_await sequencer::CoLoadLuaScripts(services_, configId_, config->luaScriptIds);
  SetConfig(config);
  co_return true;
}

Task<> ContextConfigs::CoReload() {
  auto& cache = services_.Get<config::YendraActiveCache>();
  if (configId_.empty()) {  // an element or a dialog: the next one is made from the new document
    cache.Clear(services_.Get<ISource<sequencer::EventAction>>().Get().actionId);
    co_return;
  }
  // Without this the fetch could return the cached document.
  cache.Clear(configId_);
  co_await CoLoadMain();
}

void ContextConfigs::SetConfig(Config config) {
  if (!config) throw std::invalid_argument("config");
  // The main document takes the front even when others were added first: {A} becomes {null, A},
  // then {M, A}. A later call with N gives {N, A} and moves M to replaced_.
  if (!std::exchange(isSet_, true)) configs_.insert(configs_.begin(), nullptr);
  const Config old = std::exchange(configs_.front(), config);
  if (old) replaced_.push_back(old);

  for (const auto source : {EventSequenceSource::Events, EventSequenceSource::Init}) {
    libraries_.RemoveEventSequenceLibrary(SequencesOf(old, source));
    libraries_.AddEventSequenceLibrary(SequencesOf(config, source), source);
  }
  if (services_.Get<ClientConfigLoader>().ClientMetaConfig().requiredParamOptimizationEnabled) {
    const std::string& actionId = services_.Get<ISource<sequencer::EventAction>>().Get().actionId;
    services_.Get<sequencer::EventSequenceMetaModel>().ParseEventSequences(actionId, config->eventSequences);
  }
}

void ContextConfigs::AddConfig(Config config) {
  if (!config) throw std::invalid_argument("config");
  configs_.push_back(std::move(config));
}

void ContextConfigs::ReplaceConfig(const Config& old, const Config& config) {
  // `old` may refer to an element of configs_ that the replacement overwrites, so the comparison
  // uses this copy.
  replaced_.push_back(old);
  std::ranges::replace(configs_, replaced_.back(), config);
}

const std::vector<ContextConfigs::Config>& ContextConfigs::GetAll() const {
  // Added documents alone don't count: without the main one this throws.
  if (!isSet_) throw std::logic_error("Cannot get before loading.");
  return configs_;
}

std::vector<std::string> ContextConfigs::GetRequiredBundles() const {
  // Documents can share bundles; the set keeps each name once, compared after its variables are
  // replaced.
  std::set<std::string> bundles;
  for (const Config& config : configs_) {
    for (const std::string& name : config->GetRequiredBundles())
      bundles.insert(variables_.ReplaceVariableIfValid(name));
  }
  for (const auto& [id, config] : subConfigs_) {
    if (!config) continue;
    for (const std::string& name : config->GetRequiredBundles()) {
      if (!HasVariables(name)) bundles.insert(name);
    }
  }
  return {bundles.begin(), bundles.end()};
}

}  // namespace velkor::ui
