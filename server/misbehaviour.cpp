/*
 * Chooses the trouble that a call meets and carries it out on the reply. Take finds the first
 * waiting trouble for the path and uses up one of its times. ReplyInstead then builds the replies
 * that replace an answer, and Spoil changes an answer that exists. Each of the two handles its own
 * kinds and lets the others pass, so a new kind of trouble needs a case in exactly one of them.
 */
#include "server/misbehaviour.h"

#include "base/random.h"

namespace velkor::server {

namespace {

/// Walks down a random path and replaces the value at its end. Missing means that the value is dropped.
Json Corrupt(const Json& json, Random& random, bool isRoot = true) {
  // Below the root, the walk stops at a value without children, or at any other with a chance of
  // one in five. The root itself is never replaced, so an empty one comes back as it was.
  if (json.Size() == 0 || (!isRoot && random.Between(0, 4) == 0)) {
    // The missing value takes two of the eight places, which makes dropping likelier than any
    // other change.
    const std::vector<Json> wrong = {Json(), Json(),        Json::Parse("null"), "busy", Json::Parse("1e40"),
                                     -1,     Json::Array(), Json::Object()};
    return isRoot ? json : random.Pick(wrong);
  }
  const int chosen = random.Between(0, static_cast<int>(json.Size()) - 1);
  int index = 0;
  // The index counts the children as they are copied, so exactly one of them is corrupted. With
  // three members and chosen 1, the second is walked into and the others are copied unchanged.
  const auto copy = [&](const Json& value) { return index++ == chosen ? Corrupt(value, random, false) : value; };
  Json result = json.IsArray() ? Json::Array() : Json::Object();
  if (json.IsArray()) {
    for (const Json& item : json.Items()) {
      if (Json kept = copy(item); !kept.IsMissing()) result.Append(std::move(kept));
    }
  } else {
    for (const auto& [key, value] : json.Members()) {
      if (Json kept = copy(value); !kept.IsMissing()) result.Set(key, std::move(kept));
    }
  }
  return result;
}

}  // namespace

void Describe(Fields& f, Misbehaviour& m) {
  f("Path", m.path)("Trouble", m.trouble)("Times", m.times)("Seconds", m.seconds)("Status", m.status)("Body", m.body);
  f("Seed", m.seed);
}

std::optional<Misbehaviour> Misbehaviours::Take(std::string_view path) {
  // The slash keeps whole path segments apart: "session" fits "session" and "session/end", but not
  // "sessions".
  const auto next = std::ranges::find_if(waiting_, [&](const Misbehaviour& one) {
    return one.path.empty() || path == one.path || path.starts_with(one.path + "/");
  });
  if (next == waiting_.end()) return std::nullopt;
  // The copy comes before the erasure, which would leave the iterator invalid. It still holds the
  // count from before this call.
  const Misbehaviour taken = *next;
  // With times 2 the first call leaves 1 and the second removes the entry. With 0 neither branch
  // applies, and it stays until Clear.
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
      // 50 << 20 is 52,428,800 characters; the quotes around them make the body one valid JSON
      // string.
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
    case Trouble::WrongJson:
      if (reply.body.starts_with('{')) {
        // The generator starts anew from the seed for each reply, so the same seed and body give
        // the same damage.
        Random random(misbehaviour.seed);
        reply.body = Corrupt(Json::Parse(reply.body), random).ToText();
      }
      break;
    case Trouble::BrokenJson:
      reply.body.resize(reply.body.size() / 2);
      break;
    default:
      break;
  }
}

}  // namespace velkor::server
