/*
 * Takes away the process's last free file descriptor and checks that the listener's poll still
 * returns, and that the waiting client is served once descriptors and time allow it. Listener and
 * client share one thread, so the test polls the one between its looks at the other.
 */
#include "network/transport/http_listener.h"

#include "base/time/device_clock.h"
#include "tests/support/happens_soon.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

namespace velkor::network {
namespace {

TEST(HttpListenerTest, WithoutAFreeFileItWaitsBeforeItTakesTheNextConnection) {
  ManualClock clock;
  HttpListener listener(0, clock, [](const auto&) { return HttpListener::Reply{.body = "here"}; });
  // Its first poll makes what a sanitizer needs files for to check.
  listener.Poll();
  const int client = socket(AF_INET, SOCK_STREAM, 0);
  // dup gives the lowest free number, and the limit is one above the highest number allowed. If it
  // gives 5, then 0 to 4 go on working and the next accept fails.
  const int firstFree = dup(client);
  close(firstFree);
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  const rlimit none{static_cast<rlim_t>(firstFree), files.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);

  const sockaddr_in address{
      .sin_family = AF_INET, .sin_port = htons(listener.Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  // Succeeds before any accept, as the system completes connections for a listening socket by
  // itself.
  EXPECT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  const std::string request = "GET / HTTP/1.1\r\n\r\n";
  EXPECT_EQ(write(client, request.data(), request.size()), std::ssize(request));
  listener.Poll();  // returns

  setrlimit(RLIMIT_NOFILE, &files);
  clock.Advance(std::chrono::seconds(1));
  char reply[200];
  ssize_t size = -1;
  EXPECT_TRUE(HappensSoon([&] {
    listener.Poll();
    // Must not block, since the reply depends on the next poll of this same thread.
    size = recv(client, reply, sizeof reply, MSG_DONTWAIT);
    return size >= 0;
  }));
  EXPECT_TRUE(std::string_view(reply, std::max<ssize_t>(size, 0)).ends_with("here"));
  close(client);
}

}  // namespace
}  // namespace velkor::network
