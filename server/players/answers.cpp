/*
 * Keeps up to 200 answers for each caller in a table, while memory holds only their request ids
 * and row ids. Find and Keep both go through LatestOf, which reads a caller's list on first use.
 * When the list is full, the row of the oldest answer is overwritten with the newest. The lists
 * must be dropped with Forget whenever the table changes by other means.
 */
#include "server/players/answers.h"

#include <algorithm>

namespace velkor::server {

namespace {

/// The game may repeat one half an hour later, after a hundred spins.
constexpr size_t kKeptForEachCaller = 200;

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

// Prepare stands in the initializer of list_ because that member is declared first: the table
// exists before any of the four statements is prepared. Adding 200 to the number of a reused row
// keeps the order: of the rows 1 to 200, the first becomes 201 and so the last.
Answers::Answers(const Database& database, std::string_view schema)
    : list_(Prepare(database, schema),
            fmt::format("SELECT request, rowid FROM {}.answers WHERE caller = ? ORDER BY number", schema)),
      load_(database, fmt::format("SELECT answer FROM {}.answers WHERE rowid = ?", schema)),
      add_(database, fmt::format("INSERT INTO {}.answers VALUES (?, ?, ?, ?) RETURNING rowid", schema)),
      replace_(database, fmt::format("UPDATE {}.answers SET number = number + {}, request = ?, answer = ? "
                                     "WHERE rowid = ?",
                                     schema, kKeptForEachCaller)) {}

std::deque<Answers::Kept>& Answers::LatestOf(std::string_view caller) {
  const auto known = latest_.find(caller);
  if (known != latest_.end()) return known->second;
  // A caller without answers gets an empty list, which spares the next query.
  std::deque<Kept>& latest = latest_[std::string(caller)];
  for (auto& row : list_.RunForAll({caller})) latest.push_back({std::move(row[0]), std::move(row[1])});
  return latest;
}

std::optional<std::string> Answers::Find(std::string_view caller, std::string_view request) {
  const std::deque<Kept>& latest = LatestOf(caller);
  const auto kept = std::ranges::find(latest, request, &Kept::request);
  // Only now is the text of the answer read, by its row.
  return kept == latest.end() ? std::nullopt : std::optional(load_.Run({kept->row}).at(0));
}

// It doesn't look whether the request is already listed. Ask Find first, since of two equal ones
// it gives the older.
void Answers::Keep(std::string_view caller, std::string_view request, std::string_view answer) {
  std::deque<Kept>& latest = LatestOf(caller);
  std::string row;
  // Replacing a row changes fewer pages than removing one and adding another.
  if (latest.size() < kKeptForEachCaller) {
    row = add_.Run({caller, std::to_string(latest.size() + 1), request, answer}).at(0);
  } else {
    // The row id is taken out before its entry goes; the same row then holds the new answer.
    row = std::move(latest.front().row);
    latest.pop_front();
    replace_.Run({request, answer, row});
  }
  // The newest goes to the back, in the same order in which list_ would read them.
  latest.push_back({std::string(request), std::move(row)});
}

}  // namespace velkor::server
