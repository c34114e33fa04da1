/*
 * Pairs the client's switches with their names in the "ClientMeta" document. A member that isn't
 * listed here can't be filled from it.
 */
#include "config/client_meta_config.h"

namespace velkor::config {

void Describe(Fields& f, ClientMetaConfig& c) {
  f("InboxEnabled", c.inboxEnabled)("CrossPromoEnabled", c.crossPromoEnabled)("SwipeToSpin", c.swipeToSpin);
  f("BoosterUnlockTutorialEnabled", c.boosterUnlockTutorialEnabled)("SlotGameIntroOption", c.slotGameIntroOption);
  f("UnlockBetTiersForMonetizers", c.unlockBetTiersForMonetizers)("TurboEnabled", c.turboEnabled);
  f("GdprEnabled", c.gdprEnabled)("GoBrokeEnabled", c.goBrokeEnabled);
  // This and the batch maximum are optional, which keeps a missing value apart from a zero.
  f("YendraManifestRefreshMinimumTime", c.yendraManifestRefreshMinimumTime);
  f("FirstTimePowerMode", c.firstTimePowerMode)("CrossPromoQueryMinimumInterval", c.crossPromoQueryMinimumInterval);
  f("RequiredParamOptimizationEnabled", c.requiredParamOptimizationEnabled);
  f("YendraBatchLoadMaximum", c.yendraBatchLoadMaximum);
}

}  // namespace velkor::config
