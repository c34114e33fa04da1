/*
 * Serves HTTP and web socket clients on the loopback address from one thread, as a chain of
 * asynchronous steps that run while `Poll` or `Run` drives `io`. An accepted connection reads a
 * request, passes it to the handler and writes the reply, at once or when its delay is over, then
 * reads the next. If the handler answers 200 to an upgrade, the socket moves to a `MessageSocket`,
 * which goes round in the same way. Connections are held by the closures that wait for them, so
 * one with no step pending is destroyed and its socket closes.
 */
#include "network/transport/http_listener.h"

#include "base/text/letter_case.h"
#include "base/time/device_clock.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket.hpp>

#include <csignal>

namespace velkor::network {

namespace asio = boost::asio;
namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

// 4 MiB, for an HTTP body and a web socket message alike. A larger one makes the read fail, which
// ends the connection.
static constexpr size_t kLargestRequest = 4 << 20;

/// A web page can make a browser send requests to a local port, directly or by DNS rebinding. The browser then names
/// the page in "Origin", or the page's domain in "Host".
static bool IsFromThisMachine(const HttpListener::Request& request) {
  const std::string_view host = request.headers["Host"], origin = request.headers["Origin"];
  const std::string_view name = host.substr(0, host.find(':'));
  if (!host.empty() && name != "127.0.0.1" && !EqualIgnoringCase(name, "localhost")) return false;
  return origin.empty() || origin == fmt::format("http://{}", host);
}

// Members are destroyed from the last one up: `delayed`, whose closures hold connections, has to
// go before `io`, which their sockets belong to. Handlers keep plain pointers and references to
// this object, so it must not move.
struct HttpListener::Loop {
  struct Delayed {
    TimeSpan due;
    std::function<void()> send;
  };

  Loop(uint16_t port, const DeviceClock& clock, Handler handler)
      : clock(clock), handler(std::move(handler)), acceptor(io, {asio::ip::address_v4::loopback(), port}) {
    Accept();
  }

  void Accept();
  void SendAfter(TimeSpan delay, std::function<void()> send);
  void SendDue();
  TimeSpan UntilNextDue() const;

  const DeviceClock& clock;
  const Handler handler;
  asio::io_context io{1};
  const asio::executor_work_guard<asio::io_context::executor_type> work{io.get_executor()};  // or `poll` ends for good
  tcp::acceptor acceptor;
  std::vector<Delayed> delayed;
};

/// Each message gets an answer before the next one is read.
class HttpListener::MessageSocket : public std::enable_shared_from_this<MessageSocket> {
 public:
  MessageSocket(Loop& loop, tcp::socket socket, Request opening)
      : loop_(loop), stream_(std::move(socket)), request_(std::move(opening)) {
    // Replaces the method of the opening request, so that the handler can tell messages from it.
    request_.method = kMessage;
    stream_.read_message_max(kLargestRequest);
  }

  void Accept(const http::request<http::string_body>& opening) {
    stream_.async_accept(opening, [self = shared_from_this()](error_code error) {
      if (!error) self->Read();
    });
  }

 private:
  void Read() {
    // Reading appends to the buffer, so the last message would otherwise stand before the next.
    buffer_.clear();
    stream_.async_read(buffer_, [self = shared_from_this()](error_code error, size_t) {
      if (!error) self->Answer();
    });
  }

  void Answer() {
    request_.body = boost::beast::buffers_to_string(buffer_.data());
    Reply reply = loop_.handler(request_);
    // A member, because `asio::buffer` doesn't copy: the text must stay unchanged until the write
    // is over, and the next message is read only after that.
    text_ = std::move(reply.body);
    loop_.SendAfter(reply.delay, [self = shared_from_this()] {
      self->stream_.async_write(asio::buffer(self->text_), [self](error_code error, size_t) {
        if (!error) self->Read();
      });
    });
  }

  Loop& loop_;
  websocket::stream<tcp::socket> stream_;
  boost::beast::flat_buffer buffer_;
  Request request_;
  std::string text_;
};

/// Lives for as long as something is awaited from its client or due to it.
class HttpListener::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Loop& loop, tcp::socket socket) : loop_(loop), socket_(std::move(socket)) {
    socket_.set_option(tcp::no_delay(true));
  }

  void Read() {
    // A parser takes just one message. `buffer_` is kept, since it may already hold the start of
    // the next request if the client didn't wait for the reply.
    parser_.emplace();
    parser_->body_limit(kLargestRequest);
    http::async_read(socket_, buffer_, *parser_, [self = shared_from_this()](error_code error, size_t) {
      if (!error) self->Answer();
    });
  }

  void Write() {
    asio::async_write(socket_, asio::buffer(text_), [self = shared_from_this()](error_code error, size_t) {
      // For a dropped reply, returning lets go of the last reference, and that closes the socket.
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
  void Answer() {
    std::optional<http::request<http::string_body>> opening;
    if (websocket::is_upgrade(parser_->get())) opening = parser_->get();
    Request request = TakeRequest();
    const Reply reply =
        IsFromThisMachine(request) ? loop_.handler(request) : Reply{403, {}, R"({"Error": "Foreign Host or Origin."})"};
    // Of a reply that opens the socket only the status matters; any other status goes back as an
    // ordinary HTTP reply.
    if (opening && reply.status == 200) {
      return std::make_shared<MessageSocket>(loop_, std::move(socket_), std::move(request))->Accept(*opening);
    }
    delivery_ = reply.delivery;
    if (delivery_ == Delivery::Nothing) return WaitForClosing();
    // Some bytes are sent even when the rest is dropped: a client may take the silent close of a kept-alive connection
    // for an idle timeout, and retry by itself.
    const size_t lost = delivery_ == Delivery::Whole ? 0 : reply.body.size() / 2 + 1;
    text_ = fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\n", reply.status,
                        std::string_view(http::obsolete_reason(http::int_to_status(reply.status))),
                        std::max(reply.body.size(), lost));
    for (const auto& [name, value] : reply.headers) text_.append(name).append(": ").append(value).append("\r\n");
    text_.append("\r\n").append(reply.body, 0, std::max(reply.body.size(), lost) - lost);
    loop_.SendAfter(reply.delay, [self = shared_from_this()] { self->Write(); });
  }

  // "/a/b?x=1" gives the path "a/b" and the query "x=1"; without a "?" the query is empty. Only
  // the body is moved out of the parser, because `Write` still asks it about `keep_alive`.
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

  // The empty handler only holds the connection. The wait ends when the client closes or sends
  // more, and then the socket closes here, too.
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
    // It fails at once for as long as the process has too many open files.
    if (error) return SendAfter(std::chrono::milliseconds(100), [this] { Accept(); });
    std::make_shared<Connection>(*this, std::move(socket))->Read();
    Accept();
  });
}

void HttpListener::Loop::SendAfter(TimeSpan delay, std::function<void()> send) {
  if (delay <= TimeSpan(0)) return send();
  delayed.push_back({clock.Uptime() + delay, std::move(send)});
}

void HttpListener::Loop::SendDue() {
  // A `send` only starts an operation, whose handler runs later from `io`. So nothing is added to
  // `delayed` while this goes through it; a `send` that did so would break the loop.
  std::erase_if(delayed, [now = clock.Uptime()](const Delayed& one) {
    if (one.due > now) return false;
    one.send();
    return true;
  });
}

TimeSpan HttpListener::Loop::UntilNextDue() const {
  // With nothing delayed, `Run` wakes up once an hour. The result may be negative when a reply is
  // overdue, and then `Run` doesn't wait.
  TimeSpan due = clock.Uptime() + std::chrono::hours(1);
  for (const Delayed& one : delayed) due = std::min(due, one.due);
  return due - clock.Uptime();
}

HttpListener::HttpListener(uint16_t port, const DeviceClock& clock, Handler handler) try
    : loop_(std::make_unique<Loop>(port, clock, std::move(handler))) {
} catch (const boost::system::system_error& error) {
  // A constructor's `catch` can't return normally, so it throws the error on with the port in its
  // text.
  throw std::system_error(error.code(), fmt::format("Port {} can't be used", port));
}
HttpListener::~HttpListener() = default;

uint16_t HttpListener::Port() const { return loop_->acceptor.local_endpoint().port(); }

void HttpListener::Poll() {
  loop_->io.poll();
  loop_->SendDue();
  // Runs the completions of what `SendDue` has begun, so that a finished write leads on to the
  // next read or the shutdown within the same call.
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
