#pragma once

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace velkor::server {

/// An SQLite database. Whatever fails is a `std::runtime_error` that names the file.
class Database {
 public:
  /// Without a file it is kept in memory. A new file is for its owner's eyes only. `schema` makes the tables that are
  /// missing.
  Database(const std::filesystem::path& file, const char* schema);

  /// Runs statements without parameters or results.
  void Run(const char* statements) const;
  const std::string& Name() const { return name_; }

 private:
  friend class Statement;
  void Open(const char* schema);
  void Check(int result) const;

  const std::string name_;
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle_;
};

/// One statement of a database, to be run again and again.
class Statement {
 public:
  Statement(const Database& database, std::string_view sql);

  using Row = std::vector<std::string>;

  /// Runs it with these values for its parameters. Returns the first row, which is empty when there is none.
  Row Run(std::initializer_list<std::string_view> values = {}) const;
  std::vector<Row> RunForAll(std::initializer_list<std::string_view> values) const;

 private:
  const Database& database_;
  std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> handle_;
};

}  // namespace velkor::server
