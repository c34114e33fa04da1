#pragma once

#include "server/players/database.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::server {

/// The latest answers to each caller. A client that has lost the reply asks again with the same request id, and must
/// not pay or win twice. In memory it knows where the answers are.
class Answers {
 public:
  /// `schema` is "main" for answers that are saved, and "temp" for those that are only kept in memory.
  Answers(const Database& database, std::string_view schema);

  /// Empty when there is none.
  std::optional<std::string> Find(std::string_view caller, std::string_view request);
  void Keep(std::string_view caller, std::string_view request, std::string_view answer);
  /// Call it when another server has changed the database, or a change has been undone.
  void Forget() { latest_.clear(); }

 private:
  struct Kept {
    std::string request, row;
  };
  /// The oldest first.
  std::deque<Kept>& LatestOf(std::string_view caller);

  const Statement list_, load_, add_, replace_;
  std::map<std::string, std::deque<Kept>, std::less<>> latest_;  // by caller
};

}  // namespace velkor::server
