#pragma once

#include "analytics/backends/outbox.h"
#include "analytics/bi_event.h"
#include "base/decimal.h"

#include <string>
#include <string_view>

// The partners that events go to. Phones have the partners' own libraries; elsewhere `http_services.h` replaces them.
// A service that is off isn't called.

namespace velkor::analytics {

/// The cloud data stream, where everything is evaluated.
class IDataStream {
 public:
  virtual ~IDataStream() = default;
  virtual bool IsOn() const = 0;
  virtual void PutRecord(std::string record, Pending pending) = 0;
};

struct Revenue {
  Decimal amount;
  std::string_view currency;  // ISO 4217
};

/// Tells which advertisement brought a player.
class IAttributionService {
 public:
  virtual ~IAttributionService() = default;
  virtual bool IsOn() const = 0;
  /// The token identifies the event at the partner.
  virtual void TrackEvent(std::string_view token, const Revenue* revenue, Pending pending, OnDelivered onDelivered) = 0;
  /// By which the partner knows this device; empty until it has said so.
  virtual const std::string& DeviceId() const = 0;
};

/// Sends players messages, and chooses whom by their events and tags.
class IPushService {
 public:
  virtual ~IPushService() = default;
  virtual bool IsOn() const = 0;
  /// `trackingId` is the player's account.
  virtual void RegisterDevice(std::string_view token, std::string_view trackingId) = 0;
  virtual void RegisterEvent(const PushEvent& event, Pending pending) = 0;
  virtual void SetTagValue(const PushTag& tag, Pending pending) = 0;
};

}  // namespace velkor::analytics
