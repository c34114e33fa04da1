/*
 * Holds the clock and score of a timed game and puts them into the parameters of each event raised
 * through it. A raise builds fresh parameters in layers: the common factory's, then the clock,
 * score and thresholds, then the specific game's, then the caller's overlay. A later layer can
 * overwrite an earlier one.
 */
#include "games/casual/timed/casual_game_model.h"

#include "games/bonus/picker/basic_picker_model.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/views/view_lookup.h"

#include <fmt/core.h>

#include <cmath>

namespace velkor::casual {

int GetPrizeTier(std::span<const Decimal> thresholds, Decimal score) {
  // Searches from the top down, and a score equal to a threshold reaches it. With thresholds 10,
  // 20 and 50, a score of 25 fails at 50 and stops at index 1, while 5 gives -1.
  int tier = static_cast<int>(thresholds.size()) - 1;
  while (tier >= 0 && score < thresholds[tier]) --tier;
  return tier;
}

void CasualGameModel::Init() {
  services_.Get<bonus::BasicPickerModel>().Init();
  secondsRemaining = static_cast<float>(config_.Get().totalPlaySeconds);
  game_.Init();
}

int CasualGameModel::WholeSecondsRemaining() const {
  return std::max(0, static_cast<int>(std::ceil(secondsRemaining)));
}

std::shared_ptr<sequencer::EventParams> CasualGameModel::GetCommonEventParams() const {
  auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  const int seconds = WholeSecondsRemaining();
  params->timeRemaining = seconds;
  // 75 seconds become "01:15". Minutes aren't split into hours, so 3600 seconds become "60:00".
  params->formattedTimeRemaining = fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
  params->totalScore = totalScore;
  std::vector<std::string> points;
  for (const Decimal& threshold : config_.Get().totalScoreThresholds) points.push_back(threshold.ToText());
  params->points = std::make_shared<sequencer::ListParam>(std::move(points));
  game_.UpdateCommonEventParams(*params);
  return params;
}

TaskHandle CasualGameModel::Raise(sequencer::EventName event, const sequencer::EventParamsOverlay& overlay) const {
  const auto params = GetCommonEventParams();
  if (overlay) overlay(*params);
  return events_.DoEvent(event, params);
}

TaskHandle CasualGameModel::Raise(sequencer::EventName event, const GameObject& target,
                                  const sequencer::EventParamsOverlay& overlay) const {
  // Capturing by reference is fine because the other overload calls the overlay before it returns.
  return Raise(event, [&](sequencer::EventParams& params) {
    params.target = services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(target);
    if (overlay) overlay(params);
  });
}

}  // namespace velkor::casual
