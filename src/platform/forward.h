/*
 * Declares names only, so that headers can hold references and pointers to these classes without
 * including their definitions.
 */
#pragma once

#include "ui/forward.h"

namespace velkor::platform {
class DeeplinkManager;
class HelpshiftCallback;
class HelpshiftManager;
class ILocalNotificationScheduler;
class INotificationPlugin;
class ISocialController;
class ISupportDesk;
class NativeBridge;
class NativeShareController;
class NotificationBILogger;
class NotificationManager;
class QualityManager;
}  // namespace velkor::platform
