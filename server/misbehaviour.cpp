#include "server/misbehaviour.h"

namespace velkor::server {

void Describe(Fields& f, Misbehaviour& m) {
  f("Path", m.path)("Trouble", m.trouble)("Times", m.times)("Seconds", m.seconds)("Status", m.status)("Body", m.body);
}

std::optional<Misbehaviour> Misbehaviours::Take(std::string_view path) {
  const auto next = std::ranges::find_if(waiting_, [&](const Misbehaviour& one) {
    return one.path.empty() || path == one.path || path.starts_with(one.path + "/");
  });
  if (next == waiting_.end()) return std::nullopt;
  const Misbehaviour taken = *next;
  if (next->times == 1) {
    waiting_.erase(next);
  } else if (next->times > 1) {
    --next->times;
  }
  return taken;
}

std::optional<HttpReply> ReplyInstead(const Misbehaviour& misbehaviour) {
  static const HttpHeaders kJson{{"Content-Type", "application/json"}};
  switch (misbehaviour.trouble) {
    case Trouble::Status:
      return HttpReply{misbehaviour.status, kJson, misbehaviour.body.ToText()};
    case Trouble::Redirect:
      return HttpReply{302, {{"Location", "http://127.0.0.1:9/elsewhere"}}, ""};
    case Trouble::Html:
      return HttpReply{200, {{"Content-Type", "text/html"}}, "<html><body>Welcome to our free network!</body></html>"};
    case Trouble::HugeBody:
      return HttpReply{200, kJson, '"' + std::string(50 << 20, 'x') + '"'};
    case Trouble::HugeHeader:
      return HttpReply{200, {{"Content-Type", "application/json"}, {"X-Huge", std::string(1 << 20, 'x')}}, "{}"};
    default:
      return std::nullopt;
  }
}

void Spoil(HttpReply& reply, const Misbehaviour& misbehaviour) {
  switch (misbehaviour.trouble) {
    case Trouble::Delay:
      reply.delay = FromSeconds(misbehaviour.seconds);
      break;
    case Trouble::NoAnswer:
      reply.delivery = Delivery::Nothing;
      break;
    case Trouble::Dropped:
      reply.delivery = Delivery::Dropped;
      break;
    case Trouble::Stall:
      reply.delivery = Delivery::Stalled;
      break;
    case Trouble::BrokenJson:
      reply.body.resize(reply.body.size() / 2);
      break;
    default:
      break;
  }
}

}  // namespace velkor::server
