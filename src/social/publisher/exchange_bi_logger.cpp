/*
 * Turns the calls of a publisher's page into analytics events for one path, the exchange, and
 * ignores every other path. Requests and successes are parsed and cut down to the exchange's own
 * data, while a failure is passed on as text.
 */
#include "social/publisher/exchange_bi_logger.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/json/json.h"
#include "social/provider_json.h"

namespace velkor::social {

namespace BIEventsList = analytics::BIEventsList;

namespace {

constexpr std::string_view kExchangePath = "/kvt/exchange/2";

}  // namespace

void ExchangeBILogger::LogExchangeRequest(std::string_view path, const std::string& requestJson) const {
  if (path != kExchangePath) return;
  const Json request = ParseOrMissing(requestJson);
  const std::string_view type = request["type"].AsText("");
  // Incomplete or malformed requests log nothing: a parse failure makes every field missing, and
  // type is then empty.
  if (!request["chip"] || !request["game_money"] || (type != "1" && type != "2")) return;
  analytics::AWSBIEventDetails details;
  // Built anew from three fields, so whatever else the page sent stays behind.
  details.tevashExchangeProvidedData =
      Json::Object({{"type", type}, {"chip", request["chip"]}, {"game_money", request["game_money"]}});
  tracker_.LogEvent(BIEventsList::TevashExchangeRequest, details);
}

void ExchangeBILogger::LogExchangeSuccess(std::string_view path, const std::string& responseJson) const {
  if (path != kExchangePath) return;
  analytics::AWSBIEventDetails details;
  // If a step of this path is missing, the event is still logged, without exchange data.
  details.tevashExchangeProvidedData = ParseOrMissing(responseJson)["value"]["body"]["exchange"];
  tracker_.LogEvent(BIEventsList::TevashExchangeSuccess, details);
}

void ExchangeBILogger::LogExchangeFailure(std::string_view path, const std::string& responseJson) const {
  if (path != kExchangePath) return;
  analytics::AWSBIEventDetails details;
  // Kept unparsed, since a failed call may answer with something other than JSON.
  details.errorString = responseJson;
  tracker_.LogEvent(BIEventsList::TevashExchangeFailure, details);
}

}  // namespace velkor::social
