#pragma once

#include "base/async/task_loop.h"
#include "base/limits.h"
#include "base/reflect/inject.h"
#include "network/transport/http_transport.h"

#include <cstddef>
#include <functional>
#include <string>

namespace velkor::network {

/// Fetches files from any address: images, asset bundles. No sessions, dialogs or retries: those are up to the caller.
class Downloader {
 public:
  INJECT(Downloader(HttpTransport& transport, CoroutineRunner& runner))
      : transport_(transport), clock_(runner.Loop().Clock()) {}

  using OnProgress = std::function<void(int percent)>;
  /// Follows redirects. The reply's error is empty when it has the file. A download without data for 15 seconds ends.
  Task<HttpReply> CoDownload(std::string address, OnProgress onProgress = {}, size_t largest = limits::kDownload) const;

 private:
  Task<HttpReply> CoSend(std::string address, OnProgress onProgress, size_t largest) const;

  HttpTransport& transport_;
  const FrameClock& clock_;
};

}  // namespace velkor::network
