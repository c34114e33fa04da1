#pragma once

#include "server/call.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

enum class Access { Session, Open };

/// The paths that the server knows, each with who answers it.
class Routes {
 public:
  struct Route {
    std::string name;  // "GET saga/*/leaderboard"
    std::string method;
    std::vector<std::string> segments;
    Access access;
    CallHandler handler;
  };
  struct Match {
    const Route* route;
    std::vector<std::string> arguments;
  };

  /// `On("GET saga/*/leaderboard", …)`: a * stands for any one segment, ** at the end for all that follow. Only players
  /// with a session get through.
  void On(std::string_view methodAndPath, CallHandler handler);
  /// For everybody.
  void OnOpen(std::string_view methodAndPath, CallHandler handler);

  /// Removes what a player must not reach: every route with "cheat" in its path, those below "control", and the two
  /// that replace the balances and reset the account.
  void RemoveCheats();

  const std::vector<Route>& All() const { return routes_; }
  /// Of several that fit, the one that names more segments. Throws a `Refusal` that names an unknown path.
  Match Find(std::string_view method, std::string_view path) const;

 private:
  void Add(std::string_view methodAndPath, Access access, CallHandler handler);
  std::vector<Route> routes_;
};

}  // namespace velkor::server
