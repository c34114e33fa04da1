#pragma once

#include "base/async/signal.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

#include <string>

namespace velkor::social {

/// The resource "AdiscopeSettings".
struct AdiscopeSettings {
  INJECT(AdiscopeSettings(Resources& resources));
  std::string mediaId, mediaSecret, rewardedVideoUnitId, offerWallUnitId;
};

enum class AdEvent {
  VideoLoaded,
  VideoFailedToLoad,
  VideoOpened,
  VideoClosed,
  VideoFailedToShow,
  OfferWallOpened,
  OfferWallClosed,
  OfferWallFailedToShow
};
ENUM_NAMES(AdEvent, VideoLoaded, VideoFailedToLoad, VideoOpened, VideoClosed, VideoFailedToShow, OfferWallOpened,
           OfferWallClosed, OfferWallFailedToShow)

/// What the game uses of the ad network's library. The network tells the game server of rewards itself.
class IAdService {
 public:
  virtual ~IAdService() = default;
  virtual void Initialize(const std::string& mediaId, const std::string& mediaSecret) = 0;
  /// Throws `std::invalid_argument` when it refuses the id.
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void LoadVideo(const std::string& unitId) = 0;
  virtual bool IsVideoLoaded(const std::string& unitId) const = 0;
  virtual void ShowVideo() = 0;
  /// False when one is showing already.
  virtual bool ShowOfferWall(const std::string& unitId) = 0;

  Signal<AdEvent> events;
  Signal<Decimal /*amount*/> rewarded;
};

}  // namespace velkor::social
