/*
 * Turns a controller's call into one that the mobile server can run, and carries the outcome back
 * to the pending call that the caller shares. The request is made anew for each attempt, a success
 * goes through Receive, and the end fills in the status before it wakes whoever waits.
 */
#include "network/controllers/api_controller.h"

#include <stdexcept>

namespace velkor::network {

std::string ApiController::JoinPath(const std::vector<Segment>& segments) const {
  std::string path = basePath_;
  for (const Segment& segment : segments) {
    if (!segment) continue;
    // URI escaping leaves dots alone, so these two would get through it and point to another path.
    if (*segment == "." || *segment == "..") throw std::invalid_argument("'" + *segment + "' can't be part of a path.");
    // The base "gifts" with the parts 7 and "accept" gives "gifts/7/accept". A base that ends in a
    // slash gets no second one.
    if (!path.empty() && !path.ends_with('/')) path += '/';
    path += EscapeUri(*segment);
  }
  return path;
}

void ApiController::Start(const Shared<detail::PendingCall>& call, CallKind kind, RequestMaker makeRequest,
                          CallOptions options, ReplyKind replyKind, std::string (*findMismatch)(const Json& json)) {
  call->balancesVersion = api_.common.BalancesVersion();
  ServerCall served;
  served.kind = kind;
  served.showsNotice = options.showsNotice;
  served.accountId = std::move(options.accountId);
  served.getTransaction = [call, makeRequest = std::move(makeRequest), replyKind, findMismatch,
                           recovery = options.recovery] {
    Request request = makeRequest();
    // Known only once the request is made. The destructor of ApiCall reads it to stop a GET.
    call->endsWithCaller = request.method == HttpMethod::Get;
    return Transaction{.request = std::move(request),
                       .recoveryStrategy = recovery,
                       .replyKind = replyKind,
                       .findMismatch = findMismatch};
  };
  served.onSuccess = [call, &common = api_.common](const Transaction& reply) { return call->Receive(reply, common); };
  served.onFailure = std::move(options.onFailure);
  // The count of ends is copied now and compared at the end: 2 here and 3 then means that play
  // ended during the call.
  served.onEnd = [call, give = call->ended.Giver(), &server = api_.server,
                  endsOfPlay = api_.server.EndsOfPlay()](const Transaction& last) {
    call->hasEndedPlay = server.EndsOfPlay() != endsOfPlay;
    call->status = last.reply.status;
    call->requestTime = last.requestTime;
    if (!last.Success()) call->errorText = last.reply.body.empty() ? last.reply.error : last.reply.body;
    // Must come last, since the waiter reads the fields above when it resumes.
    give();
  };
  // What counts is whether headers are set at all: even an empty set goes out without a session.
  call->task = options.unauthenticated
                   ? api_.server.PerformUnauthenticatedRequest(*std::move(options.unauthenticated), std::move(served))
                   : api_.server.PerformAuthenticatedRequest(std::move(served));
}

}  // namespace velkor::network
