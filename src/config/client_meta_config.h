#pragma once

#include "base/reflect/fields.h"

#include <optional>
#include <string>

namespace velkor::config {

/// The document "ClientMeta": switches for the whole client.
struct ClientMetaConfig {
  bool inboxEnabled = false, crossPromoEnabled = false, swipeToSpin = false, boosterUnlockTutorialEnabled = false;
  bool unlockBetTiersForMonetizers = false, turboEnabled = false, gdprEnabled = false, goBrokeEnabled = false;
  bool requiredParamOptimizationEnabled = false;  // event parameters are only filled where a sequence reads them
  std::string slotGameIntroOption;                // "AlwaysOff", "OncePerSession", "OncePerInstall"; else always on
  std::string firstTimePowerMode;                 // "High" or "Low"
  float crossPromoQueryMinimumInterval = 0;       // seconds
  // In the document, but without effect.
  std::optional<TimeSpan> yendraManifestRefreshMinimumTime;
  std::optional<int> yendraBatchLoadMaximum;
};
void Describe(Fields& f, ClientMetaConfig& c);

}  // namespace velkor::config
