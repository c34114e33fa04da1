/*
 * Prepares the meters for a game and keeps the count of losses in the player preferences. Init
 * reads that count to set the targets, and RecordResult changes it once the game is over, so a
 * result affects only the next Init.
 */
#include "games/casual/glyphwell/glyphwell_model.h"

#include "base/log/log.h"
#include "base/random.h"
#include "framework/prefs/player_prefs.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "sequencer/params/param_values.h"

namespace velkor::casual {

namespace {
constexpr std::string_view kConsecutiveLosses = "GLYConsecutiveLosses";
}

void GlyphwellModel::Init() {
  const std::string& bonusId = services_.Get<bonus::BonusGameStateSource>().Get().bonusId;
  const std::optional<int> stage = GlyphwellMana::FindStage(bonusId);
  if (!stage)
    services_.Get<Named<Logger, "OMBRANT">>().Warn("'{}' is no stage of Glyphwell; playing the first.", bonusId);
  mana = GlyphwellMana(stage.value_or(0), prefs_.GetInt(kConsecutiveLosses), services_.Get<Random>());
}

void GlyphwellModel::UpdateCommonEventParams(sequencer::EventParams& params) const {
  std::vector<std::string> texts;
  // The texts follow the order of the meters, and so of the symbols.
  for (const auto [value, target] : mana.Meters()) texts.push_back(fmt::format("{} / {}", value, target));
  params.args = std::make_shared<sequencer::ListParam>(std::move(texts));
  params.cumulativeTumble = tumbleCount;
}

void GlyphwellModel::RecordResult() {
  // One full set of meters clears the whole count, however long the run of losses.
  prefs_.SetInt(kConsecutiveLosses, mana.AreAllFull() ? 0 : prefs_.GetInt(kConsecutiveLosses) + 1);
}

}  // namespace velkor::casual
