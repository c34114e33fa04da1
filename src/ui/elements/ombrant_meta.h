#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "ui/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// The document "OmbrantMeta": which documents add sequences to a game's own.
class OmbrantMeta final : public ILoadable {
 public:
  INJECT(OmbrantMeta(config::ConfigsMap& configs, Named<Logger, "OMBRANT"> log)) : configs_(configs), log_(log) {}
  Task<> CoLoad() override;

  /// Their ids, each once, in the order of the document.
  std::vector<std::string> GetOmbrantConfigs(std::string_view mainConfigId) const;

 private:
  config::ConfigsMap& configs_;
  Logger& log_;
  OrderedMap<std::string, std::vector<std::string>> configIds_;
};

}  // namespace velkor::ui
