/*
 * Measures the client's side of network calls without a real server: reading a large spin reply
 * into typed records, masking secrets in the same text, and running frames while a call stays
 * unanswered. The reply is built once from the records that ReadSpinReply reads back, so both uses
 * of it see identical bytes. The last benchmark opens a listening socket of its own and drives the
 * transport through the frame loop.
 */
#include "engine/scene/frame_loop.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "network/transport/curl_transport.h"
#include "network/transport/secret_mask.h"
#include "network/transport/transaction.h"

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

namespace velkor::network {
namespace {

struct WinLine {
  int lineId = 0;
  std::vector<int> cells;
  Decimal win;
};
void Describe(Fields& f, WinLine& w) { f("LineId", w.lineId)("Cells", w.cells)("Win", w.win); }

struct Spin {
  std::string resultCode;
  std::vector<std::vector<std::string>> reels;
  std::vector<WinLine> winLines;
  Decimal totalWin;
  std::optional<CommonResponseBlock> common;
};
// Serves both to write the sample reply and to read it, so a changed name changes both together.
void Describe(Fields& f, Spin& s) {
  f("ResultCode", s.resultCode)("Reels", s.reels)("WinLines", s.winLines)("TotalWin", s.totalWin)("Common", s.common);
}

/// 20 kB, as a generous spin brings them.
const HttpReply& SpinReply() {
  static const HttpReply reply = [] {
    Spin spin{
        .resultCode = "1", .reels = {}, .winLines = {}, .totalWin = Decimal(1250), .common = CommonResponseBlock()};
    // Five reels of 60 symbols, 200 lines and 80 balance changes make up the bulk of the text.
    for (int reel = 0; reel < 5; ++reel)
      spin.reels.push_back(std::vector<std::string>(60, "HighSymbol" + std::to_string(reel)));
    for (int line = 0; line < 200; ++line) spin.winLines.push_back({line, {1, 4, 7, 10, 13}, Decimal(25)});
    // The balances are empty until this call, and the loop below writes into them.
    spin.common->balances.emplace();
    for (int i = 0; i < 80; ++i) {
      spin.common->balances->deltas.push_back(
          {Decimal(i), DeltaCurrencyType::Credits, DeltaReason::SlotsGamePlay, "milestone"});
    }
    return HttpReply{200, {{"Content-Type", "application/json"}}, Write(spin).ToText()};
  }();
  return reply;
}

void ReadSpinReply(benchmark::State& state) {
  for (auto _ : state) {
    Transaction transaction;
    // Set before Receive, so the check for this response type is there when the reply comes in.
    transaction.findMismatch = &detail::FindMismatch<Spin>;
    transaction.Receive(SpinReply(), "");
    benchmark::DoNotOptimize(transaction.GetResponse<Spin>());
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * SpinReply().body.size()));
  state.counters["bytes"] = static_cast<double>(SpinReply().body.size());
}
BENCHMARK(ReadSpinReply);

void MaskSpinReply(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(MaskSecrets(SpinReply().body));
}
BENCHMARK(MaskSpinReply);

/// A frame while a server that took the request says nothing.
void FrameWithACallInFlight(benchmark::State& state) {
  const int server = socket(AF_INET, SOCK_STREAM, 0);
  // Port 0 lets the system choose a free one; getsockname below fetches the choice for the address
  // of the request.
  sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  socklen_t size = sizeof address;
  bind(server, reinterpret_cast<sockaddr*>(&address), size);
  // Nothing ever accepts. The system completes the connection from the backlog, so the client
  // connects and sends but gets no reply.
  listen(server, 1);
  getsockname(server, reinterpret_cast<sockaddr*>(&address), &size);
  {
    // The inner scope ends the call, the transport and the loop before the socket is closed.
    FrameLoop frames;
    CurlTransport transport(frames);
    Subscription call = transport.Send(Request::Get(fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port))),
                                       [](const HttpReply&) {});
    // Untimed frames give the transport its turns to connect and send, so the loop below sees only
    // the waiting.
    for (int i = 0; i < 100; ++i) frames.Run(0.01);
    for (auto _ : state) frames.Run(0.01);
  }
  close(server);
}
BENCHMARK(FrameWithACallInFlight);

}  // namespace
}  // namespace velkor::network
