#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"

namespace velkor::meta {

/// Reports a new level with its awards, its unlocks and the game in which it was reached.
class LevelUpAnalytics {
 public:
  INJECT(LevelUpAnalytics(analytics::IEventTracker& tracker, const social::SocialAnalyticsTracker& socialTracker,
                          const player::UnlockablesManager& unlockables, const sequencer::GameManifestModel& games,
                          const ui::IMainController& navigation))
      : tracker_(tracker),
        socialTracker_(socialTracker),
        unlockables_(unlockables),
        games_(games),
        navigation_(navigation) {}

  void LogLevelUp(int level, const network::Balances& balances) const;

 private:
  analytics::IEventTracker& tracker_;
  const social::SocialAnalyticsTracker& socialTracker_;
  const player::UnlockablesManager& unlockables_;
  const sequencer::GameManifestModel& games_;
  const ui::IMainController& navigation_;
};

}  // namespace velkor::meta
