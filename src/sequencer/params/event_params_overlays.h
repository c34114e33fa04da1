#pragma once

#include "sequencer/params/event_params.h"

#include <optional>
#include <string>

// Each of these converts to an `EventParamsOverlay`. An absent member clears the value that the parameters had.
namespace velkor::sequencer {

/// For the dialog of a triggered offer. "IsFirstTimeOpen" is among the parameters of every element.
struct TriggeredOfferEventParamsOverlay {
  void operator()(EventParams& params) const {
    params.type = type;
    params.amount = amount;
  }

  std::string type;  // of the trigger
  Decimal amount;    // the chips that the player has got with it
};

/// For the dialogs of a saga zone that is completed or unlocked.
struct ZoneCompleteEventParamsOverlay {
  void operator()(EventParams& params) const {
    params.bundle = bundle;
    params.asset = asset;
    params.zoneId = zoneId;
    params.difficultyId = difficultyId;
  }

  std::optional<std::string> bundle = {}, asset = {};  // the zone's logo
  std::optional<std::string> zoneId = {}, difficultyId = {};
};

}  // namespace velkor::sequencer
