/*
 * Implements the data stream, attribution and push services over HTTP. Each has an Outbox of its
 * own, to which its methods give records as text; the outbox batches, sends and repeats them.
 * Whether a service is on is settled in its constructor, and callers ask IsOn first, since the
 * methods here queue a record without asking.
 */
#include "analytics/backends/http_services.h"

#include "framework/config_manager.h"

namespace velkor::analytics {

// On only if both the configuration allows it and the settings are valid. The outbox is built in
// either case, but sends nothing until a record is put into it.
HttpDataStream::HttpDataStream(const AWSSettings& settings, ConfigManager& config, network::NetworkManager& network,
                               CoroutineRunner& runner, Named<Logger, "AWS"> log)
    : isOn_(config.Config().awsEnabled && settings.IsValid()),
      outbox_(network, runner, log, settings.url, settings.appStreamName) {}

HttpAttributionService::HttpAttributionService(const AdjustSettings& settings, ConfigManager& config,
                                               network::NetworkManager& network, CoroutineRunner& runner,
                                               Named<Logger, "ADJUST"> log)
    : isOn_(config.Config().adjustEnabled && settings.IsValid()),
      outbox_(network, runner, log, settings.url, settings.appToken) {
  // Runs for replies that aren't errors. The old id serves as the fallback, so a reply without a
  // DeviceId leaves it unchanged.
  outbox_.onReply = [this](const Json& reply) { deviceId_ = reply["DeviceId"].AsText(deviceId_); };
}

void HttpAttributionService::TrackEvent(std::string_view token, const Revenue* revenue, Pending pending,
                                        OnDelivered onDelivered) {
  // The revenue is read during the call, so the pointer needn't outlive it. Without one, the event
  // has neither an amount nor a currency.
  Json event = Json::Object({{"Token", token}});
  if (revenue) event.Set("Revenue", revenue->amount).Set("Currency", revenue->currency);
  outbox_.Put(event.ToText(), std::move(pending), std::move(onDelivered));
}

HttpPushService::HttpPushService(const OtherLevelsSettings& settings, ConfigManager& config,
                                 network::NetworkManager& network, CoroutineRunner& runner,
                                 Named<Logger, "OTHERLEVELS"> log)
    : isOn_(config.Config().otherlevelsEnabled && settings.IsValid()),
      outbox_(network, runner, log, settings.url, settings.appKey) {}

void HttpPushService::RegisterDevice(std::string_view token, std::string_view trackingId) {
  // Goes with an empty Pending and no callback: nobody is told when it arrives.
  outbox_.Put(Json::Object({{"DeviceToken", token}, {"TrackingId", trackingId}}).ToText(), {});
}

void HttpPushService::RegisterEvent(const PushEvent& event, Pending pending) {
  outbox_.Put(Json::Object({{"Event", event.type}, {"Label", event.label}}).ToText(), std::move(pending));
}

// Tags share a queue with devices and events; the receiver can tell them apart by their keys.
void HttpPushService::SetTagValue(const PushTag& tag, Pending pending) {
  const Json json = Json::Object({{"Tag", tag.name}, {"Value", tag.value}, {"Type", tag.type}});
  outbox_.Put(json.ToText(), std::move(pending));
}

}  // namespace velkor::analytics
