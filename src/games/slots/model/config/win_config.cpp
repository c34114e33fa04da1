/*
 * Finds a symbol's highlight layers and reads paylines from either of their two forms.
 */
#include "games/slots/model/config/win_config.h"

namespace velkor::slots {

const SymbolHighlightLayerConfig& WinDisplayConfig::GetLayers(std::string_view symbolId) const {
  const SymbolHighlightLayerConfig* own = symbolLayers.Find(symbolId);
  return own ? *own : *this;
}

std::optional<std::vector<PaylineConfig>> PaylinesConfig::PaylinesConfigs() const {
  if (lineConfigs || !lines) return lineConfigs;
  std::vector<PaylineConfig> configs;
  // Only the rows are filled in; `id`, `styleId` and `material` stay empty.
  for (const std::vector<int>& rows : *lines) configs.emplace_back().pos = rows;
  return configs;
}

int PaylinesConfig::LineCount() const {
  if (lineConfigs) return static_cast<int>(lineConfigs->size());
  return lines ? static_cast<int>(lines->size()) : 0;
}

const std::vector<int>* PaylinesConfig::FindLine(int index) const {
  // With neither form the count is 0, so this also keeps the next line from dereferencing an
  // absent `lines`.
  if (index < 0 || index >= LineCount()) return nullptr;
  // Points into this configuration, so replacing or resizing the list invalidates it.
  return lineConfigs ? &(*lineConfigs)[index].pos : &(*lines)[index];
}

}  // namespace velkor::slots
