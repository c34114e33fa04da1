/*
 * Declares the HTTP versions of the three services that the loggers send to. Each pairs a switch,
 * fixed at construction, with an outbox that does the sending, so a call returns before its record
 * is delivered. The attribution service also learns something from the replies: the id of the
 * device.
 */
#pragma once

#include "analytics/backends/services.h"
#include "analytics/backends/settings.h"
#include "analytics/forward.h"
#include "base/reflect/inject.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::analytics {

// The partners' services, called over HTTP.

class HttpDataStream final : public IDataStream {
 public:
  INJECT(HttpDataStream(const AWSSettings& settings, ConfigManager& config, network::NetworkManager& network,
                        CoroutineRunner& runner, Named<Logger, "AWS"> log));
  bool IsOn() const override { return isOn_; }
  // The record goes in as it is, without a callback for its delivery.
  void PutRecord(std::string record, Pending pending) override { outbox_.Put(std::move(record), std::move(pending)); }

 private:
  // Const: a later change of the configuration has no effect on this object.
  const bool isOn_;
  Outbox outbox_;
};

class HttpAttributionService final : public IAttributionService {
 public:
  INJECT(HttpAttributionService(const AdjustSettings& settings, ConfigManager& config, network::NetworkManager& network,
                                CoroutineRunner& runner, Named<Logger, "ADJUST"> log));
  bool IsOn() const override { return isOn_; }
  void TrackEvent(std::string_view token, const Revenue* revenue, Pending pending, OnDelivered onDelivered) override;
  // Empty until a reply brings an id. The reference follows later replies, so copy the text to
  // keep a value.
  const std::string& DeviceId() const override { return deviceId_; }

 private:
  const bool isOn_;
  // Declared before the outbox and so destroyed after it, because the outbox's onReply writes to
  // it.
  std::string deviceId_;
  Outbox outbox_;
};

// Its three kinds of records go through one outbox, and so share its limits and its pauses.
class HttpPushService final : public IPushService {
 public:
  INJECT(HttpPushService(const OtherLevelsSettings& settings, ConfigManager& config, network::NetworkManager& network,
                         CoroutineRunner& runner, Named<Logger, "OTHERLEVELS"> log));
  bool IsOn() const override { return isOn_; }
  void RegisterDevice(std::string_view token, std::string_view trackingId) override;
  void RegisterEvent(const PushEvent& event, Pending pending) override;
  void SetTagValue(const PushTag& tag, Pending pending) override;

 private:
  const bool isOn_;
  Outbox outbox_;
};

}  // namespace velkor::analytics
