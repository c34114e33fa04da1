/*
 * Fetches, deletes and sends app requests through the social network's calls and reads their JSON
 * replies. Each call hands the network an answer to fill and then awaits it. A request has one
 * free text field, so type and data travel in it as a small JSON object, which sending packs and
 * fetching unpacks. Fetching also deletes invitations and requests without data on its way.
 */
#include "social/requests/facebook_app_request_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/async/answer.h"
#include "network/transport/request.h"
#include "social/auth/social_network.h"
#include "social/provider_json.h"

namespace velkor::social {
namespace {

using GraphReply = ISocialNetwork::GraphReply;

// A missing reply becomes an empty value, so callers need no check of their own: "data" is then no
// array and the fetch fails, and "success" falls back to false.
Json JsonOf(const std::optional<GraphReply>& reply) { return reply ? ParseOrMissing(reply->text) : Json(); }

}  // namespace

Task<AppRequestController::Items> FacebookAppRequestController::CoFetch() {
  Answer<GraphReply> answer;
  network_.Get("/me/apprequests", answer.Giver());
  const Json list = JsonOf(co_await answer)["data"];
  // No array means failure, and the base keeps its cache; an empty array is a valid answer and
  // clears it.
  if (!list.IsArray()) co_return std::nullopt;
  std::vector<AppRequestItem> items;
  for (const Json& request : list.Items()) {
    if (std::optional<AppRequestItem> item = ReadRequest(request)) items.push_back(*std::move(item));
  }
  co_return items;
}

// The order of the checks decides what is deleted. Without a sender or an id, the request is
// skipped and stays on the network. Without data, or with the type of an invitation, it is
// deleted. Data that is there but doesn't parse to an object is skipped, too.
std::optional<AppRequestItem> FacebookAppRequestController::ReadRequest(const Json& request) {
  const auto text = [](const Json& value) { return std::string(value.AsText("")); };
  const Json &from = request["from"], &to = request["to"];
  if (!from.IsObject() || !request["id"]) return std::nullopt;
  const Json payload = ParseOrMissing(text(request["data"]));
  if (request["data"].IsMissing() || text(payload["Type"]) == EnumName(AppRequestType::Invite)) {
    Delete(text(request["id"]));
    return std::nullopt;
  }
  if (!payload.IsObject()) return std::nullopt;
  return AppRequestItem{text(request["id"]), text(from["id"]),         text(from["name"]),    text(to["id"]),
                        text(to["name"]),    text(request["message"]), text(payload["Data"]), text(payload["Type"])};
}

Task<bool> FacebookAppRequestController::CoDelete(std::string id) {
  Answer<GraphReply> answer;
  network_.Delete("/" + network::EscapeUri(id), answer.Giver());
  co_return JsonOf(co_await answer)["success"].AsBool(false);
}

Task<std::optional<bool>> FacebookAppRequestController::CoSendAppRequest(OutgoingAppRequest request) {
  Answer<GraphReply> answer;
  // ReadRequest looks for the same two keys, "Data" and "Type", so they must change together.
  network_.AppRequest(
      {request.message, request.title, Json::Object({{"Data", request.data}, {"Type", request.type}}).ToText(),
       request.toIds, request.filters},
      answer.Giver());
  const Json reply = JsonOf(co_await answer);
  auto& tracker = services_.Get<analytics::IEventTracker>();
  analytics::AWSBIEventDetails details;
  // A cancellation wins over an error and gives false, since the player chose it; an error gives
  // an empty result. Both are logged as failed.
  if (const Json& error = reply["error"]; reply["cancelled"] || error) {
    // The error may be an object with a message or plain text; "error" stands in when neither can
    // be read.
    details.errorString = reply["cancelled"] ? "cancelled"
                          : error.IsObject() ? error["message"].AsText("error")
                                             : error.AsText("error");
    tracker.LogEvent(analytics::BIEventsList::AppRequestFailed, details);
    co_return reply["cancelled"] ? std::optional(false) : std::nullopt;
  }
  if (!reply["request"]) co_return std::nullopt;
  // Only invitations are logged as complete here; FriendGifts logs its own sending.
  if (request.type == EnumName(AppRequestType::Invite)) {
    details.facebookRequestSentCount = static_cast<int>(reply["to"].Size());
    details.facebookAppRequestType = static_cast<int>(AppRequestType::Invite);
    tracker.LogEvent(analytics::BIEventsList::AppRequestComplete, details);
  }
  co_return true;
}

}  // namespace velkor::social
