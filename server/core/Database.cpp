#include "server/core/Database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace qel {

Database::Database(const std::string& file) : _file(file) {
  try {
    if (sqlite3_open(file.c_str(), &_handle) != SQLITE_OK) fail("open");
    // Two servers on one file would each answer from their own memory, so the second one must not start. The
    // write-ahead log keeps every committed transaction when the process is killed.
    run("PRAGMA locking_mode = EXCLUSIVE");
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
    run("BEGIN IMMEDIATE");
    run("COMMIT");
  } catch (...) {
    for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
    sqlite3_close(_handle);
    throw;
  }
}

Database::~Database() {
  for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
  sqlite3_close(_handle);
}

void Database::fail(const char* what) const {
  throw std::runtime_error("Server data " + _file + ": " + (_handle ? sqlite3_errmsg(_handle) : "no memory") + " (" +
                           what + ")");
}

std::vector<Database::Row> Database::query(const char* sql, std::initializer_list<Argument> arguments) {
  sqlite3_stmt*& statement = _statements[sql];
  if (!statement && sqlite3_prepare_v3(_handle, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
    fail(sql);

  int place = 0;
  for (const Argument& argument : arguments) {
    ++place;
    if (const auto* number = std::get_if<std::int64_t>(&argument)) {
      sqlite3_bind_int64(statement, place, *number);
    } else {
      const std::string_view text = std::get<std::string_view>(argument);
      sqlite3_bind_text(statement, place, text.data() ? text.data() : "", static_cast<int>(text.size()), SQLITE_STATIC);
    }
  }

  std::vector<Row> rows;
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    Row& row = rows.emplace_back();
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      row.emplace_back(text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
    }
  }
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  if (result != SQLITE_DONE) fail(sql);
  return rows;
}

std::int64_t Database::lastId() const { return sqlite3_last_insert_rowid(_handle); }

Database::Transaction::~Transaction() {
  if (!_open) return;
  try {
    _database.run("ROLLBACK");
  } catch (const std::exception&) {
    // SQLite has undone it by itself, which is what we want.
  }
}

void Database::Transaction::commit() {
  _database.run("COMMIT");
  _open = false;
}

}  // namespace qel
