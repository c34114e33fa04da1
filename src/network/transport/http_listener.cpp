#include "network/transport/http_listener.h"

#include "base/device_clock.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>

#include <csignal>

namespace velkor::network {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::system::error_code;

struct HttpListener::Loop {
  struct Delayed {
    TimeSpan due;
    std::shared_ptr<Connection> connection;
  };

  Loop(uint16_t port, const DeviceClock& clock, Handler handler)
      : clock(clock), handler(std::move(handler)), acceptor(io, {asio::ip::address_v4::loopback(), port}) {
    Accept();
  }

  void Accept();
  void SendDue();
  TimeSpan UntilNextDue() const;

  const DeviceClock& clock;
  const Handler handler;
  asio::io_context io{1};
  tcp::acceptor acceptor;
  std::vector<Delayed> delayed;
};

/// Lives for as long as something is awaited from its client or due to it.
class HttpListener::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Loop& loop, tcp::socket socket) : loop_(loop), socket_(std::move(socket)) {
    socket_.set_option(tcp::no_delay(true));
  }

  void Read() {
    parser_.emplace();
    parser_->body_limit(kLargestRequest);
    http::async_read(socket_, buffer_, *parser_, [self = shared_from_this()](error_code error, size_t) {
      if (!error) self->Answer();
    });
  }

  void Write() {
    asio::async_write(socket_, asio::buffer(text_), [self = shared_from_this()](error_code error, size_t) {
      if (error || self->delivery_ == Delivery::Dropped) return;
      if (self->delivery_ == Delivery::Stalled) {
        self->WaitForClosing();
      } else if (self->parser_->get().keep_alive()) {
        self->Read();
      } else {
        self->socket_.shutdown(tcp::socket::shutdown_send, error);
      }
    });
  }

 private:
  static constexpr size_t kLargestRequest = 4 << 20;

  void Answer() {
    const Reply reply = loop_.handler(TakeRequest());
    delivery_ = reply.delivery;
    if (delivery_ == Delivery::Nothing) return WaitForClosing();
    // Something is sent even when the rest gets lost: clients may take a silent end of a kept connection for its age,
    // and ask again unseen.
    const size_t lost = delivery_ == Delivery::Whole ? 0 : reply.body.size() / 2 + 1;
    text_ = fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\n", reply.status,
                        std::string_view(http::obsolete_reason(http::int_to_status(reply.status))),
                        std::max(reply.body.size(), lost));
    for (const auto& [name, value] : reply.headers) text_.append(name).append(": ").append(value).append("\r\n");
    text_.append("\r\n").append(reply.body, 0, std::max(reply.body.size(), lost) - lost);
    if (reply.delay > TimeSpan(0)) {
      loop_.delayed.push_back({loop_.clock.Uptime() + reply.delay, shared_from_this()});
    } else {
      Write();
    }
  }

  Request TakeRequest() {
    auto& message = parser_->get();
    std::string_view target(message.target());
    if (target.starts_with('/')) target.remove_prefix(1);
    const size_t mark = std::min(target.find('?'), target.size());
    std::vector<HttpHeaders::Entry> headers;
    for (const auto& field : message) headers.emplace_back(field.name_string(), field.value());
    return {.method = std::string(message.method_string()),
            .path = std::string(target.substr(0, mark)),
            .query = std::string(target.substr(std::min(mark + 1, target.size()))),
            .headers = HttpHeaders(std::move(headers)),
            .body = std::move(message.body())};
  }

  void WaitForClosing() {
    socket_.async_wait(tcp::socket::wait_read, [self = shared_from_this()](error_code) {});
  }

  Loop& loop_;
  tcp::socket socket_;
  boost::beast::flat_buffer buffer_;
  std::optional<http::request_parser<http::string_body>> parser_;
  std::string text_;
  Delivery delivery_ = Delivery::Whole;
};

void HttpListener::Loop::Accept() {
  acceptor.async_accept([this](error_code error, tcp::socket socket) {
    if (!error) std::make_shared<Connection>(*this, std::move(socket))->Read();
    Accept();
  });
}

void HttpListener::Loop::SendDue() {
  std::erase_if(delayed, [now = clock.Uptime()](const Delayed& one) {
    if (one.due > now) return false;
    one.connection->Write();
    return true;
  });
}

TimeSpan HttpListener::Loop::UntilNextDue() const {
  TimeSpan due = clock.Uptime() + std::chrono::hours(1);
  for (const Delayed& one : delayed) due = std::min(due, one.due);
  return due - clock.Uptime();
}

HttpListener::HttpListener(uint16_t port, const DeviceClock& clock, Handler handler)
    : loop_(std::make_unique<Loop>(port, clock, std::move(handler))) {}
HttpListener::~HttpListener() = default;

uint16_t HttpListener::Port() const { return loop_->acceptor.local_endpoint().port(); }

void HttpListener::Poll() {
  loop_->io.poll();
  loop_->SendDue();
  loop_->io.poll();
}

void HttpListener::Run() {
  bool isOver = false;
  asio::signal_set signals(loop_->io, SIGINT, SIGTERM);
  signals.async_wait([&](error_code, int) { isOver = true; });
  while (!isOver) {
    loop_->io.run_one_for(loop_->UntilNextDue());
    loop_->SendDue();
  }
}

}  // namespace velkor::network
