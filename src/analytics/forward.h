/*
 * Declares the analytics types by name, so that headers can refer to them without including their
 * definitions.
 */
#pragma once

#include "config/forward.h"

namespace velkor::analytics {
class AppRatingBILogger;
struct AWSBIEventDetails;
struct BIEvent;
class BIEventFacts;
struct BoosterInfo;
struct BoosterPair;
struct EventActionContext;
class IAttributionService;
class IEventTracker;
class IPlayerState;
class IPushService;
struct Revenue;
}  // namespace velkor::analytics
