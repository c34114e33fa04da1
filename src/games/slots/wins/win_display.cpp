#include "games/slots/wins/win_display.h"

#include "base/exceptions.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

namespace {

template <class Section>
const Section& Require(const std::optional<Section>& section, const char* message) {
  if (!section) throw ConfigException(message);
  return *section;
}

}  // namespace

const HighlightBoxInfo& IWinDisplay::GetHighlightEffect(const SymbolConfig& symbol) const {
  const auto& effects = Get().highlightBoxEffects;
  if (const HighlightBoxInfo* effect = effects ? effects->Find(symbol.highlightBoxEffectId) : nullptr) return *effect;
  throw ConfigException(fmt::format("HighlightBoxEffects has no effect '{}'.", symbol.highlightBoxEffectId));
}

bool PaylinesWinDisplay::HasConfig() const { return config_.Get().payline.has_value(); }

const PaylinesConfig& PaylinesWinDisplay::Get() const {
  return Require(config_.Get().payline, "Cannot get PaylinesWinDisplay because Paylines is null.");
}

bool WinDisplay::HasConfig() const { return config_.Get().win.has_value(); }

const WinConfig& WinDisplay::Get() const {
  return Require(config_.Get().win, "Cannot get WinDisplay because Win is null.");
}

bool ScatterWinDisplay::HasConfig() const { return config_.Get().scatterWin.has_value(); }

const ScatterWinConfig& ScatterWinDisplay::Get() const {
  return Require(config_.Get().scatterWin, "Cannot get ScatterWinDisplay because Win is null.");
}

}  // namespace velkor::slots
