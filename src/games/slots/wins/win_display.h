#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/config/win_config.h"

namespace velkor::slots {

struct SymbolConfig;

/// The section of the slot's document that says how one kind of win is shown: cycle times, highlights and layers.
class IWinDisplay {
 public:
  virtual ~IWinDisplay() = default;

  virtual bool HasConfig() const = 0;
  /// Only defaults when the document lacks the section.
  virtual const WinDisplayConfig& Get() const = 0;
  /// Without a template when the section lacks the effect that the symbol names.
  const HighlightBoxInfo& GetHighlightEffect(const SymbolConfig& symbol) const;
};

/// "Payline"
class PaylinesWinDisplay final : public IWinDisplay {
 public:
  INJECT(PaylinesWinDisplay(const Source<BasicSlotsConfig>& config)) : config_(config) {}
  bool HasConfig() const override;
  const PaylinesConfig& Get() const override;

 private:
  const Source<BasicSlotsConfig>& config_;
};

/// "Win", for ways and adjacent wins.
class WinDisplay final : public IWinDisplay {
 public:
  INJECT(WinDisplay(const Source<BasicSlotsConfig>& config)) : config_(config) {}
  bool HasConfig() const override;
  const WinConfig& Get() const override;

 private:
  const Source<BasicSlotsConfig>& config_;
};

/// "ScatterWin"
class ScatterWinDisplay final : public IWinDisplay {
 public:
  INJECT(ScatterWinDisplay(const Source<BasicSlotsConfig>& config)) : config_(config) {}
  bool HasConfig() const override;
  const ScatterWinConfig& Get() const override;

 private:
  const Source<BasicSlotsConfig>& config_;
};

}  // namespace velkor::slots
