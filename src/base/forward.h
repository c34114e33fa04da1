/*
 * Declares class names for headers that need no full definitions.
 */
#pragma once

namespace velkor {
class CoroutineRunner;
class DeviceClock;
class Fields;
class FieldType;
class FrameClock;
class Json;
class Logger;
class LogHistory;
class Random;
class Workers;
}  // namespace velkor
