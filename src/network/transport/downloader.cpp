/*
 * Downloads one file by sending a request for each address in a chain of redirects, one after the
 * other, until a reply is no redirect or the limit is reached. Each request waits for its reply or
 * for a gap in the data that is too long, whichever comes first.
 */
#include "network/transport/downloader.h"

#include "network/transport/request.h"

namespace velkor::network {

namespace {

constexpr double kIdleTimeout = 15;  // seconds
// After five have been followed, a sixth such reply is returned with an error, say "the status is
// 302".
constexpr int kMostRedirects = 5;

}  // namespace

Task<HttpReply> Downloader::CoDownload(std::string address, OnProgress onProgress, size_t largest) const {
  for (int redirects = 0;; ++redirects) {
    HttpReply reply = co_await CoSend(address, onProgress, largest);
    const std::string_view place = reply.headers["Location"];
    if (reply.status / 100 == 3 && !place.empty() && redirects < kMostRedirects) {
      address = ResolveUri(address, place);
      continue;
    }
    if (reply.error.empty() && reply.status / 100 != 2) reply.error = fmt::format("the status is {}", reply.status);
    co_return reply;
  }
}

Task<HttpReply> Downloader::CoSend(std::string address, OnProgress onProgress, size_t largest) const {
  std::optional<HttpReply> reply;
  double lastData = clock_.RealTime();
  const Request request{
      .uri = std::move(address), .largestReply = largest, .onProgress = [&](size_t received, size_t total) {
        lastData = clock_.RealTime();
        // `total` is 0 while the length is unknown, and then there is no percentage to report.
        if (onProgress && total > 0) onProgress(static_cast<int>(received * 100 / total));
      }};
  const Subscription sending = transport_.Send(request, [&](HttpReply arrived) { reply = std::move(arrived); });
  co_await Until([&] { return reply || clock_.RealTime() - lastData > kIdleTimeout; });
  co_return reply ? *std::move(reply) : HttpReply{.error = "no data in time"};
}

}  // namespace velkor::network
