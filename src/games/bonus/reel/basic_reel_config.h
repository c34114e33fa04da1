#pragma once

#include "games/bonus/engine/bonus_game_config.h"

#include <string>
#include <vector>

namespace velkor::bonus {

/// A single reel's events, besides those of every bonus game.
enum class BasicReelEvent { OnSpin, OnWin, PreSpin, OnCurrentSegmentUpdate };
ENUM_NAMES(BasicReelEvent, OnSpin, OnWin, PreSpin, OnCurrentSegmentUpdate)

/// The segment of one choice key.
struct ReelFormatConfig {
  std::string choiceKey;
  games::ChildViewConfig view;
  std::vector<games::ChildViewConfig> children;
};
void Describe(Fields& f, ReelFormatConfig& c);

struct ReelSpinConfig {
  int segmentWidth = 0;  // from one segment to the next
};
void Describe(Fields& f, ReelSpinConfig& c);

struct ReelStageConfig {
  ReelSpinConfig spin;
};
void Describe(Fields& f, ReelStageConfig& c);

/// In the reel's own units, and in seconds.
struct ReelSpinnerConfig {
  std::string target;
  Vector3 velocity;  // the full speed. The segments are laid out in this direction, and move against it
  float backDistance = 0, backTime = 0, accelerateTime = 0, deccelerateTime = 0, coastSpeed = 0;
};
void Describe(Fields& f, ReelSpinnerConfig& c);

struct ReelSpinButtonConfig {
  std::string target;
};
void Describe(Fields& f, ReelSpinButtonConfig& c);

/// The document of a single-reel bonus game.
struct BasicReelConfig : BonusGameConfig {
  std::vector<ReelFormatConfig> choiceKeyFormats;
  std::vector<ReelStageConfig> stages;  // one for each of the server's
  ReelSpinnerConfig reelSpinner;
  ReelSpinButtonConfig spinButton;
};
void Describe(Fields& f, BasicReelConfig& c);

}  // namespace velkor::bonus
