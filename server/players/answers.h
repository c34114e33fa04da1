#pragma once

#include "server/players/database.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::server {

/// The latest answers to each caller. A client that has lost the reply asks again with the same request id, and must
/// not pay or win twice.
class Answers {
 public:
  /// `schema` is "main" for answers that are saved, and "temp" for those that are only kept in memory.
  Answers(const Database& database, std::string_view schema);

  /// Empty when there is none.
  std::optional<std::string> Find(std::string_view caller, std::string_view request) const;
  void Keep(std::string_view caller, std::string_view request, std::string_view answer) const;

 private:
  Statement find_, count_, add_, replace_;
};

}  // namespace velkor::server
