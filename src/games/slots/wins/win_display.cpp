/*
 * Looks up how wins are shown from optional sections of the slot's document. `Get` returns a
 * usable reference even when the section is absent, so code that must tell real values from
 * defaults asks `HasConfig` first.
 */
#include "games/slots/wins/win_display.h"

#include "base/log/static_logger.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

namespace {

template <class Section>
const Section& OrDefaults(const std::optional<Section>& section) {
  // One instance per section type, static so that the reference returned stays valid after the
  // call.
  static const Section kDefaults;
  return section ? *section : kDefaults;
}

}  // namespace

const HighlightBoxInfo& IWinDisplay::GetHighlightEffect(const SymbolConfig& symbol) const {
  const auto& effects = Get().highlightBoxEffects;
  // A section without an effects table takes the same logged path as an unknown id.
  if (const HighlightBoxInfo* effect = effects ? effects->Find(symbol.highlightBoxEffectId) : nullptr) return *effect;
  QvLog::LogError("HighlightBoxEffects has no effect '{}'.", symbol.highlightBoxEffectId);
  static const HighlightBoxInfo kNone;
  return kNone;
}

bool PaylinesWinDisplay::HasConfig() const { return config_.Get().payline.has_value(); }

const PaylinesConfig& PaylinesWinDisplay::Get() const { return OrDefaults(config_.Get().payline); }

bool WinDisplay::HasConfig() const { return config_.Get().win.has_value(); }

const WinConfig& WinDisplay::Get() const { return OrDefaults(config_.Get().win); }

bool ScatterWinDisplay::HasConfig() const { return config_.Get().scatterWin.has_value(); }

const ScatterWinConfig& ScatterWinDisplay::Get() const { return OrDefaults(config_.Get().scatterWin); }

}  // namespace velkor::slots
