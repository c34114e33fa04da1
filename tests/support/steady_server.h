#pragma once

#include "tests/support/simulated_program.h"

namespace velkor {

/// For tests that measure the heap, which the server shares: from the next start on, the server keeps neither analytics
/// records nor replies.
inline void KeepServerFromGrowing(SimulatedProgram& program) {
  program.interceptor = [&program](server::HttpRequest request) {
    request.headers.Remove(network::kRequestIdHeader);
    if (request.path != "analytics/records") return program.server.Answer(request);
    server::HttpReply reply;
    reply.headers.Set("Content-Type", "application/json");
    reply.body = R"({"Refused": []})";
    return reply;
  };
}

}  // namespace velkor
