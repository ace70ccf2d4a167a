#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace qel {

/// A problem with the database file. `reason` tells callers what to say to the player.
struct DatabaseError : std::runtime_error {
  enum Reason { kOther, kInUse, kNoAccess, kDamaged, kFull, kNewer };
  DatabaseError(Reason reason, const std::string& message) : std::runtime_error(message), reason(reason) {}
  Reason reason;
};

/// One SQLite file that this process alone writes to: two servers on one file would each answer from their own memory.
/// The file FILE.lock keeps the second one out. Errors are DatabaseErrors that name the file.
class Database {
 public:
  using Argument = std::variant<std::int64_t, std::string_view>;
  using Row = std::vector<std::string>;

  /// With ":memory:" as the file, nothing is stored.
  explicit Database(const std::string& file);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  /// run("DELETE FROM push WHERE id <= ?", {id}); `sql` must be a literal: statements are kept by their address.
  void run(const char* sql, std::initializer_list<Argument> arguments = {}) { query(sql, arguments); }
  std::vector<Row> query(const char* sql, std::initializer_list<Argument> arguments = {});
  std::int64_t lastId() const;

  /// Writes an intact copy of what is stored at this moment, also while a server works with it. `copy` is replaced as a
  /// whole.
  static void backUp(const std::string& file, const std::string& copy);

  /// Changes that are stored together by commit(). Without it the destructor undoes them.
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
  class Lock;
  class LogCopier;

  std::string _file;
  std::unique_ptr<Lock> _lock;
  sqlite3* _handle = nullptr;
  std::map<const char*, sqlite3_stmt*> _statements;
  std::unique_ptr<LogCopier> _copier;
};

}  // namespace qel
