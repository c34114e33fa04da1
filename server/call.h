#pragma once

#include "base/containers/ordered_map.h"
#include "base/json/json.h"
#include "server/http.h"
#include "server/players/player.h"

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace velkor::server {

/// One request, as an area of the server sees it.
struct Call {
  const HttpRequest& request;
  std::vector<std::string> arguments;  // what stands for each * of the path
  OrderedMap<std::string, std::string> query;
  Json body;                     // missing when the request has none
  std::optional<Player> player;  // on open paths there is none
  HttpReply reply;               // for what isn't plain JSON with status 200
};

/// Answers the call with an error. What the call has done to accounts is undone, other changes stay.
class Refusal : public std::runtime_error {
 public:
  Refusal(int status, const std::string& message, Json body = Json::Object())
      : runtime_error(message), status(status), body(std::move(body.Set("Error", message))) {}
  const int status;
  const Json body;
};

/// Answers the reply's JSON, or a missing value when `call.reply` has the whole reply.
using CallHandler = std::function<Json(Call& call)>;

}  // namespace velkor::server
