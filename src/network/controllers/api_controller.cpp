#include "network/controllers/api_controller.h"

#include <stdexcept>

namespace velkor::network {

std::string ApiController::JoinPath(const std::vector<Segment>& segments) const {
  std::string path = basePath_;
  for (const Segment& segment : segments) {
    if (!segment) continue;
    if (*segment == "." || *segment == "..") throw std::invalid_argument("'" + *segment + "' can't be part of a path.");
    if (!path.empty() && !path.ends_with('/')) path += '/';
    path += EscapeUri(*segment);
  }
  return path;
}

namespace {

/// Whether the server may have changed balances without telling the client the latest. An error status up to 499 means
/// that it has refused.
bool MayHideChanges(const Transaction& last) {
  const bool isLost = !last.Success() && last.ErrorCode().value_or(500) >= 500;
  return last.request.method != HttpMethod::Get && (isLost || last.isRepeat);
}

}  // namespace

void ApiController::Start(const Shared<detail::PendingCall>& call, CallKind kind, std::function<Request()> makeRequest,
                          CallOptions options, bool (*isAnswer)(const Json& json)) {
  call->balancesVersion = api_.common.BalancesVersion();
  ServerCall served;
  served.kind = kind;
  served.showsNotice = options.showsNotice;
  served.getTransaction = [call, makeRequest = std::move(makeRequest), isAnswer, recovery = options.recovery] {
    Request request = makeRequest();
    call->endsWithCaller = request.method == HttpMethod::Get;
    return Transaction{.request = std::move(request), .recoveryStrategy = recovery, .isAnswer = isAnswer};
  };
  served.onSuccess = [call, &common = api_.common](const Transaction& reply) { return call->Receive(reply, common); };
  served.onFailure = std::move(options.onFailure);
  served.onEnd = [call, give = call->ended.Giver(), &server = api_.server, &common = api_.common,
                  isPlayersWish = kind == CallKind::Interactive && !options.unauthenticated,
                  endsOfPlay = api_.server.EndsOfPlay()](const Transaction& last) {
    call->hasEndedPlay = server.EndsOfPlay() != endsOfPlay;
    if (isPlayersWish && MayHideChanges(last)) common.DoubtBalances(last.isResumed);
    call->status = last.reply.status;
    call->requestTime = last.requestTime;
    if (!last.Success()) call->errorText = last.reply.body.empty() ? last.reply.error : last.reply.body;
    give();
  };
  call->task = options.unauthenticated
                   ? api_.server.PerformUnauthenticatedRequest(*std::move(options.unauthenticated), std::move(served))
                   : api_.server.PerformAuthenticatedRequest(std::move(served));
}

}  // namespace velkor::network
