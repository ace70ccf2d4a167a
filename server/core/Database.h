#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace qel {

/// One SQLite file that belongs to this process alone. Errors are exceptions that name the file.
class Database {
 public:
  using Argument = std::variant<std::int64_t, std::string_view>;
  using Row = std::vector<std::string>;

  /// ":memory:" keeps nothing.
  explicit Database(const std::string& file);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  /// run("DELETE FROM push WHERE id <= ?", {id}); `sql` must be a literal: statements are kept by their address.
  void run(const char* sql, std::initializer_list<Argument> arguments = {}) { query(sql, arguments); }
  std::vector<Row> query(const char* sql, std::initializer_list<Argument> arguments = {});
  std::int64_t lastId() const;

  /// What is not committed is undone.
  class Transaction {
   public:
    explicit Transaction(Database& database) : _database(database) { _database.run("BEGIN IMMEDIATE"); }
    ~Transaction();
    void commit();

   private:
    Database& _database;
    bool _open = true;
  };

 private:
  [[noreturn]] void fail(const char* what) const;

  std::string _file;
  sqlite3* _handle = nullptr;
  std::map<const char*, sqlite3_stmt*> _statements;
};

}  // namespace qel
