#include "server/players/answers.h"

#include "base/text/text.h"

namespace velkor::server {

namespace {

constexpr int kKeptForEachCaller = 20;

/// With its table, which the statements need.
const Database& Prepare(const Database& database, std::string_view schema) {
  database.Run(
      fmt::format("CREATE TABLE IF NOT EXISTS {0}.answers ("
                  "  caller TEXT NOT NULL, number INTEGER NOT NULL, request TEXT NOT NULL, answer TEXT NOT NULL);"
                  "CREATE INDEX IF NOT EXISTS {0}.answersByCaller ON answers (caller);",
                  schema)
          .c_str());
  return database;
}

}  // namespace

Answers::Answers(const Database& database, std::string_view schema)
    : find_(Prepare(database, schema),
            fmt::format("SELECT answer FROM {}.answers WHERE caller = ? AND request = ?", schema)),
      count_(database,
             fmt::format("SELECT count(*), min(number), max(number) FROM {}.answers WHERE caller = ?", schema)),
      add_(database, fmt::format("INSERT INTO {}.answers VALUES (?, ?, ?, ?)", schema)),
      replace_(database, fmt::format("UPDATE {}.answers SET number = ?2, request = ?3, answer = ?4 "
                                     "WHERE caller = ?1 AND number = ?5",
                                     schema)) {}

std::optional<std::string> Answers::Find(std::string_view caller, std::string_view request) const {
  std::vector<std::string> row = find_.Run({caller, request});
  return row.empty() ? std::nullopt : std::optional(std::move(row.front()));
}

void Answers::Keep(std::string_view caller, std::string_view request, std::string_view answer) const {
  const std::vector<std::string> known = count_.Run({caller});
  const std::string number = std::to_string(ParseInteger<int64_t>(known[2]).value_or(0) + 1);
  // Replacing a row changes fewer pages than removing one and adding another.
  if (ParseInteger<int>(known[0]) < kKeptForEachCaller) {
    add_.Run({caller, number, request, answer});
  } else {
    replace_.Run({caller, number, request, answer, known[1]});
  }
}

}  // namespace velkor::server
