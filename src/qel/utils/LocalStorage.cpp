#include "qel/utils/LocalStorage.h"

#include <sqlite3.h>

#include <filesystem>
#include <optional>

#include "common/Log.h"
#include "common/Number.h"
#include "common/Value.h"
#include "qel/base/Client.h"

namespace qel {

struct LocalStorage::Database {
  sqlite3* handle = nullptr;

  ~Database() { sqlite3_close(handle); }

  bool open(const char* path) {
    sqlite3_close(handle);
    handle = nullptr;
    return sqlite3_open(path, &handle) == SQLITE_OK &&
           run("CREATE TABLE IF NOT EXISTS storage (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID") &&
           run("PRAGMA quick_check(1)", {}) == "ok";
  }
  /// Whether open() has failed because of the file's content. Other reasons are a locked file or a full disk.
  bool isDamaged() const {
    const int error = sqlite3_errcode(handle);
    return error == SQLITE_NOTADB || error == SQLITE_CORRUPT || error == SQLITE_OK;
  }
  bool run(const char* sql) { return sqlite3_exec(handle, sql, nullptr, nullptr, nullptr) == SQLITE_OK; }

  /// Runs a statement with texts in place of its question marks; answers the first column of the first row.
  std::optional<std::string> run(const char* sql, std::initializer_list<std::string_view> texts) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(handle, sql, -1, &statement, nullptr) != SQLITE_OK) return {};
    int place = 0;
    for (const std::string_view text : texts)
      sqlite3_bind_text(statement, ++place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
    std::optional<std::string> found;
    const int result = sqlite3_step(statement);
    if (result == SQLITE_ROW)
      found.emplace(reinterpret_cast<const char*>(sqlite3_column_text(statement, 0)),
                    static_cast<std::size_t>(sqlite3_column_bytes(statement, 0)));
    else if (result != SQLITE_DONE)
      Log("storage").warn("Local storage: {}", sqlite3_errmsg(handle));
    sqlite3_finalize(statement);
    return found;
  }
};

LocalStorage::LocalStorage(const std::string& path) : _database(std::make_shared<Database>()) {
  if (!path.empty() && _database->open(path.c_str())) return;
  if (!path.empty() && _database->isDamaged()) {
    // The damaged file is kept under another name, because somebody may be able to repair it.
    std::error_code error, none;
    std::filesystem::rename(path, path + ".damaged", error);
    // The journal belongs to the damaged file, so the new one must not use it.
    std::filesystem::remove(path + "-journal", none);
    Log("storage").warn("{} is damaged; settings begin anew", path);
    if (!error && _database->open(path.c_str())) return;
  }
  if (!path.empty()) Log("storage").error("Can't keep settings in {}; they last until the end", path);
  _database->open(":memory:");
}

std::string LocalStorage::text(std::string_view key, std::string_view fallback) const {
  return _database->run("SELECT value FROM storage WHERE key = ?", {fullKey(key)}).value_or(std::string(fallback));
}

std::int64_t LocalStorage::integer(std::string_view key, std::int64_t fallback) const {
  const auto number = parseNumber(text(key));
  return number ? Value(*number).integer() : fallback;
}

bool LocalStorage::boolean(std::string_view key, bool fallback) const { return integer(key, fallback ? 1 : 0) != 0; }

void LocalStorage::set(std::string_view key, std::string_view text) {
  _database->run("INSERT OR REPLACE INTO storage VALUES (?, ?)", {fullKey(key), text});
}

void LocalStorage::erase(std::string_view key) { _database->run("DELETE FROM storage WHERE key = ?", {fullKey(key)}); }

LocalStorage LocalStorage::of(std::string_view player) const {
  LocalStorage notes = *this;
  notes._player = player;
  return notes;
}

void LocalStorage::copyNotes(std::string_view from, std::string_view to) {
  // With an "@" behind it, the id is that of the same player on another server.
  _database->run(
      "INSERT OR IGNORE INTO storage SELECT replace(key, ?1, ?2), value FROM storage "
      "WHERE instr(key, ?1) AND NOT instr(key, ?1 || '@')",
      {from, to});
}

LocalStorage notesOf(Client& client) { return client.storage().of(client.noteId()); }

}  // namespace qel
