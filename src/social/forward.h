/*
 * Names the social types so that headers can hold references and pointers to them without
 * including their definitions. Code that uses their members needs the full header.
 */
#pragma once

#include "commerce/forward.h"

namespace velkor::social {
class BraskSdk;
class BraskSdkEventPoller;
class IBraskEventTracker;
class ICrossPromoController;
class InboxApiController;
class InboxMetaModel;
class ISocialAuthFlowController;
class ISocialNetwork;
class ISocialRequestController;
class ISocialSdkController;
class SocialAccountLink;
class SocialAnalyticsTracker;
class SocialPermissionManager;
struct SocialUser;
struct TevashPlusSettings;
class TVPlugController;
}  // namespace velkor::social
