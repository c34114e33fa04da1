#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"
#include "server/http.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::server {

/// What goes wrong with a call. The first six lose or corrupt the reply in transit: the server has done what was asked.
/// The others come in place of an answer, and nothing has been done.
enum class Trouble {
  Delay,       // the reply comes after `Seconds`
  NoAnswer,    // the connection stays open and silent
  Dropped,     // the connection closes in the middle of the reply
  Stall,       // half of the reply comes
  BrokenJson,  // a whole reply with half of its JSON
  WrongJson,   // valid JSON with one value dropped, null, of another type or huge, as `Seed` chooses
  Status,      // `Status` with `Body`
  Redirect,
  Html,  // a web page with status 200, as from a hotel's network
  HugeBody,
  HugeHeader,
};
ENUM_NAMES(Trouble, Delay, NoAnswer, Dropped, Stall, BrokenJson, WrongJson, Status, Redirect, Html, HugeBody,
           HugeHeader)

/// Tells the server to misbehave: `{"Path": "session", "Trouble": "Status", "Status": 401,
/// "Body": {"SessionAcquiredElsewhere": true}, "Times": 2}`.
struct Misbehaviour {
  std::string path = {};  // and all below it; empty for every path
  Trouble trouble = Trouble::NoAnswer;
  int times = 1;  // 0: until it is reset
  double seconds = 1;
  uint32_t seed = 0;
  int status = 500;
  Json body = Json::Object();
};
void Describe(Fields& f, Misbehaviour& m);

/// What is still to go wrong.
class Misbehaviours {
 public:
  void Add(Misbehaviour misbehaviour) { waiting_.push_back(std::move(misbehaviour)); }
  void Clear() { waiting_.clear(); }

  /// The one that now happens to a call of that path, if any.
  std::optional<Misbehaviour> Take(std::string_view path);

 private:
  std::vector<Misbehaviour> waiting_;
};

/// The reply that comes in place of the server's answer; empty when the server answers first.
std::optional<HttpReply> ReplyInstead(const Misbehaviour& misbehaviour);
/// Applies the trouble to the reply.
void Spoil(HttpReply& reply, const Misbehaviour& misbehaviour);

}  // namespace velkor::server
