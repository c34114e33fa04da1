#include "server/players/database.h"

#include "base/files.h"

#include <sqlite3.h>

namespace velkor::server {

Database::Database(const std::filesystem::path& file, const char* schema)
    : name_(file.empty() ? ":memory:" : file.string()), handle_(nullptr, sqlite3_close) {
  if (!file.empty() && !exists(file)) {
    WriteFile(file, "");
  } else if (!file.empty() && file_size(file) == 0) {
    throw std::runtime_error(fmt::format("{} has been emptied. Restore it, or delete it to begin anew.", name_));
  }
  try {
    Open(schema);
  } catch (const std::exception&) {
    // A new one that couldn't be filled would count as emptied at the next start.
    if (!file.empty() && file_size(file) == 0) remove(file);
    throw;
  }
}

void Database::Open(const char* schema) {
  sqlite3* handle = nullptr;
  const int result = sqlite3_open_v2(name_.c_str(), &handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
  handle_.reset(handle);
  Check(result);
  sqlite3_busy_timeout(handle, 5000);
  // After a power cut the last calls may be missing, but none is there in part.
  Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA temp_store = MEMORY;");
  // Of the pages that many calls change, only the last version moves from the log to the database.
  Run("PRAGMA cache_size = -64000; PRAGMA wal_autocheckpoint = 8000;");
  Run(schema);
  // From now on, everybody else waits as well while another program has locked it.
  sqlite3_busy_timeout(handle, 100);
}

void Database::Run(const char* statements) const {
  Check(sqlite3_exec(handle_.get(), statements, nullptr, nullptr, nullptr));
}

void Database::Check(int result) const {
  if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
  throw std::runtime_error(fmt::format("{}: {}", name_, sqlite3_errmsg(handle_.get())));
}

Statement::Statement(const Database& database, std::string_view sql)
    : database_(database), handle_(nullptr, sqlite3_finalize) {
  sqlite3_stmt* handle = nullptr;
  database.Check(sqlite3_prepare_v3(database.handle_.get(), sql.data(), static_cast<int>(sql.size()),
                                    SQLITE_PREPARE_PERSISTENT, &handle, nullptr));
  handle_.reset(handle);
}

Statement::Row Statement::Run(std::initializer_list<std::string_view> values) const {
  std::vector<Row> rows = RunForAll(values);
  return rows.empty() ? Row() : std::move(rows.front());
}

std::vector<Statement::Row> Statement::RunForAll(std::initializer_list<std::string_view> values) const {
  sqlite3_stmt* handle = handle_.get();
  // A statement that isn't reset would keep its transaction open.
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> reset(handle, sqlite3_reset);
  int parameter = 0;
  for (std::string_view value : values) {
    database_.Check(sqlite3_bind_text(handle, ++parameter, value.empty() ? "" : value.data(),
                                      static_cast<int>(value.size()), SQLITE_STATIC));
  }
  std::vector<Row> rows;
  int result = 0;
  while ((result = sqlite3_step(handle)) == SQLITE_ROW) {
    Row& row = rows.emplace_back();
    for (int column = 0; column < sqlite3_column_count(handle); ++column) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(handle, column));
      row.emplace_back(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(handle, column)));
    }
  }
  database_.Check(result);
  return rows;
}

}  // namespace velkor::server
