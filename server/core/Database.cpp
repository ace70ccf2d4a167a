#include "server/core/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include "common/Log.h"

namespace qel {
namespace {

// Milliseconds to wait while another program has locked the file.
constexpr int kPatience = 2000;
constexpr auto kCopyPause = std::chrono::seconds(1);
// Pages of 4 KB. When the log has kLongLog pages it begins anew, for which the writer copies its end and waits for the
// disk. That takes some 20 ms when at most kShortEnd pages are left, and half a second for thousands. With 5,000 people
// it happens twice in a minute at most.
constexpr int kLongLog = 64'000, kShortEnd = 300;
// On a disk with little room the log begins anew earlier: when it is half as large as what is free, but not with fewer
// pages than this. The file itself may have to grow first, so a log that has taken all room would never give it back.
constexpr int kLeastLongLog = 1000;
constexpr int kPageSize = 4096;

/// Whether the disk has no room. SQLite says SQLITE_FULL only of the file itself; for the files beside it, errno tells.
bool isFull(sqlite3* handle, int code) {
  const int reason = handle ? sqlite3_system_errno(handle) : 0;
  return code == SQLITE_FULL ||
         ((code == SQLITE_IOERR || code == SQLITE_CANTOPEN) && (reason == ENOSPC || reason == EDQUOT));
}

[[noreturn]] void fail(const std::string& file, sqlite3* handle, const char* what) {
  const int code = handle ? sqlite3_errcode(handle) & 0xFF : SQLITE_NOMEM;
  const auto reason = code == SQLITE_BUSY || code == SQLITE_LOCKED      ? DatabaseError::kInUse
                      : isFull(handle, code)                            ? DatabaseError::kFull
                      : code == SQLITE_CORRUPT || code == SQLITE_NOTADB ? DatabaseError::kDamaged
                      : code == SQLITE_CANTOPEN || code == SQLITE_READONLY || code == SQLITE_PERM
                          ? DatabaseError::kNoAccess
                          : DatabaseError::kOther;
  std::string why = handle ? sqlite3_errmsg(handle) : "no memory";
  // SQLite's message names neither a full disk nor the reason why a file can't be opened.
  if (reason == DatabaseError::kFull)
    why = "the disk is full";
  else if (const int cause = handle ? sqlite3_system_errno(handle) : 0; code == SQLITE_CANTOPEN && cause)
    why += ", " + std::generic_category().message(cause);
  throw DatabaseError(reason, "Server data " + file + ": " + why + " (" + what + ")");
}

bool isOnDisk(const std::string& file) { return !file.empty() && file != ":memory:"; }

/// SQLite follows links and puts its log beside the file itself. A lock beside the link would keep nobody out.
std::string realNameOf(const std::string& file) {
  std::error_code unknown;
  const std::string name = std::filesystem::weakly_canonical(file, unknown).string();
  return unknown ? file : name;
}

/// Opens `file`, which is `data` itself or a file beside it. A new file gets the owner of `data`, or else of its
/// folder, because root may restore a backup for a server that runs as another user. A file that exists keeps its
/// owner, because it may be a link that this user has made to a file of root's.
int openBeside(const std::string& data, const std::string& file) {
  struct stat owner;
  const bool isKnown =
      stat(data.c_str(), &owner) == 0 || stat(std::filesystem::absolute(data).parent_path().c_str(), &owner) == 0;
  const int made = open(file.c_str(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0600);
  if (made < 0) return open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (isKnown) (void)!fchown(made, owner.st_uid, owner.st_gid);
  return made;
}

/// Lets only the owner read the file, and those that SQLite puts beside it: they hold private talk and password hashes.
void makePrivate(const std::string& data, const std::string& file) {
  if (const int made = openBeside(data, file); made >= 0) close(made);
  // A folder that was named by mistake keeps its rights. With those of a file nobody could open it.
  if (std::error_code unknown; !std::filesystem::is_regular_file(file, unknown)) return;
  for (const char* end : {"", "-wal", "-shm"}) (void)!chmod((file + end).c_str(), 0600);
}

/// Removes a log that belongs to another file. A backup says in its head that it has none. One that lies beside it was
/// left by a killed server whose file the backup has replaced, and SQLite would write it into the backup.
void removeLogOfAnother(const std::string& file) {
  constexpr int kHasLog = 18, kNo = 1;
  if (std::ifstream(file, std::ios::binary).seekg(kHasLog).get() != kNo) return;
  std::error_code problem;
  std::filesystem::remove(file + "-wal", problem);
  if (problem)
    throw DatabaseError(DatabaseError::kNoAccess,
                        "Server data " + file + ": its \"-wal\" belongs to an earlier file, and can't be removed");
}

/// Makes SQLite copy the whole log into the file once more, because a bad disk may have lost what was copied before.
/// How much was copied stands in the log's index, which outlives a server while a backup reads. Without the index's
/// head SQLite makes it anew from the log. Other programs that read the file go on undisturbed.
void forgetWhatWasCopied(sqlite3* handle) {
  constexpr char kNoHead[96]{};
  const std::string index = sqlite3_db_filename(handle, "main") + std::string("-shm");
  std::fstream(index, std::ios::binary | std::ios::in | std::ios::out).write(kNoHead, sizeof kNoHead);
}

}  // namespace

/// Keeps a second server away from the file. The lock ends with the process, however that ends.
class Database::Lock {
 public:
  explicit Lock(const std::string& file) : _file(openBeside(file, file + ".lock")) {
    if (_file < 0)
      throw DatabaseError(errno == ENOSPC || errno == EDQUOT ? DatabaseError::kFull : DatabaseError::kNoAccess,
                          "Server data " + file + ".lock: " + std::generic_category().message(errno));
    if (flock(_file, LOCK_EX | LOCK_NB) == 0) return;
    close(_file);
    throw DatabaseError(DatabaseError::kInUse, "Server data " + file + ": another server uses it");
  }
  /// Also locks beside `name`, the path as it was given, which may be a link to `file`: servers of edition 3 lock
  /// there. Where nobody can write, no such server runs.
  Lock(const std::string& file, const std::string& name) : Lock(file) {
    if (std::error_code missing; std::filesystem::equivalent(file + ".lock", name + ".lock", missing)) return;
    try {
      _besideLink = std::make_unique<Lock>(name);
    } catch (const DatabaseError& error) {
      if (error.reason == DatabaseError::kInUse) throw;
    }
  }
  ~Lock() { close(_file); }
  Lock(const Lock&) = delete;
  Lock& operator=(const Lock&) = delete;

 private:
  int _file;
  std::unique_ptr<Lock> _besideLink;
};

/// Brings what the write-ahead log has into the file itself. That waits for the disk, so it has a thread of its own:
/// by itself SQLite would do it inside somebody's request. With 1,000 people the slowest answers come within 60 ms
/// instead of 100.
class Database::LogCopier {
 public:
  LogCopier(const std::string& file, sqlite3* writer) : _file(file) {
    // The handle learns of the log only by reading something.
    try {
      if (sqlite3_open_v2(file.c_str(), &_handle, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK ||
          sqlite3_exec(_handle, "SELECT count(*) FROM sqlite_schema", nullptr, nullptr, nullptr) != SQLITE_OK)
        fail(file, _handle, "open a second time");
    } catch (...) {
      sqlite3_close(_handle);
      throw;
    }
    _thread = std::thread([this] { work(); });
    sqlite3_wal_hook(writer, &LogCopier::written, this);
  }
  ~LogCopier() {
    {
      const std::lock_guard lock(_mutex);
      _ends = true;
    }
    _changed.notify_all();
    _thread.join();
    sqlite3_close(_handle);
  }
  LogCopier(const LogCopier&) = delete;
  LogCopier& operator=(const LogCopier&) = delete;

 private:
  /// SQLite calls this after each transaction. `pages` is the length of the log.
  static int written(void* self, sqlite3* writer, const char*, int pages) {
    auto& copier = *static_cast<LogCopier*>(self);
    const std::lock_guard lock(copier._mutex);
    const bool isNew = !std::exchange(copier._hasWork, true), wasLong = copier.isLong();
    // The free room is measured here, because a burst could take all of it between two rounds of the copier. It is
    // measured only once in kLeastLongLog pages, because players wait meanwhile.
    if (pages / kLeastLongLog != copier._pages / kLeastLongLog) copier._longLog = copier.longLog();
    copier._pages = pages;
    if (isNew || copier.isLong() != wasLong) copier._changed.notify_all();
    if (!copier._leavesTheEnd) return SQLITE_OK;
    // The log begins anew once all of it is copied, in a moment in which nobody writes. When writers never rest, this
    // is the only such moment, so the writer copies the end itself.
    copier.copy(writer, nullptr);
    copier._leavesTheEnd = false;
    copier._changed.notify_all();
    return SQLITE_OK;
  }

  void work() {
    // With a lower priority, answers come first where the server has one core. A tenth of it is still left for this
    // thread, or the log would grow for ever. On Linux nice() changes the calling thread alone.
    (void)!nice(10);
    std::unique_lock lock(_mutex);
    while (true) {
      _changed.wait(lock, [this] { return _ends || (_hasWork && !_leavesTheEnd); });
      _changed.wait_for(lock, kCopyPause, [this] { return _ends || isLong(); });
      if (_ends) return;
      _hasWork = false;
      lock.unlock();
      // What fails now, as on a full disk, is tried again after the next transaction. Nothing is lost meanwhile.
      int copied = 0;
      const int result = copy(_handle, &copied);
      const bool fails = result != SQLITE_OK && result != SQLITE_BUSY;
      if (fails && !_fails) Log("server").error("Server data {}: {} (copy the log)", _file, sqlite3_errmsg(_handle));
      _fails = fails;
      if (!fails) bringToDisk();
      lock.lock();
      // Each round leaves a shorter end, unless too much is written. Then the writer copies it at four times the limit.
      _leavesTheEnd = isLong() && (_pages - copied <= kShortEnd || _pages >= 4 * _longLog);
    }
  }

  /// Copies the log into the file. SQLite first brings the log itself to the disk, and that can lose something, too.
  int copy(sqlite3* handle, int* copied) {
    const int result = sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, copied);
    if (sqlite3_extended_errcode(handle) == SQLITE_IOERR_FSYNC) endWithLoss();
    return result;
  }

  /// Waits until the file is on the disk. SQLite itself does so only with the end of the log, while the writer waits.
  void bringToDisk() {
    sqlite3_file* file = nullptr;
    sqlite3_file_control(_handle, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    if (file && file->pMethods && file->pMethods->xSync(file, SQLITE_SYNC_NORMAL) != SQLITE_OK) endWithLoss();
  }

  /// Ends the process after the disk has lost something, which a disk reports only once. The lost part stands in the
  /// log alone, which must not begin anew: the next start copies all of it again.
  [[noreturn]] void endWithLoss() {
    Log("server").fatal("Server data {}: the disk has lost some of it. The next start mends that", _file);
    std::_Exit(EXIT_FAILURE);
  }

  int longLog() const {
    std::error_code unknown;
    const std::uintmax_t free = std::filesystem::space(_file, unknown).available / kPageSize;
    return static_cast<int>(std::clamp<std::uintmax_t>(free / 2, kLeastLongLog, kLongLog));
  }
  bool isLong() const { return _pages >= _longLog; }

  const std::string _file;
  sqlite3* _handle = nullptr;
  std::mutex _mutex;
  std::condition_variable _changed;
  bool _hasWork = false;
  // Pages in the log, and from how many on it counts as long.
  int _pages = 0, _longLog = kLongLog;
  // The writer copies the end of the log after its next transaction.
  bool _leavesTheEnd = false;
  bool _ends = false;
  // Whether the last copy failed, so that an error is logged only once. Used by the thread alone.
  bool _fails = false;
  std::thread _thread;
};

Database::Database(const std::string& file) : _file(file) {
  try {
    if (isOnDisk(file)) {
      // `file` may be a link to a file that isn't there yet.
      if (std::error_code unknown; !std::filesystem::exists(file, unknown)) makePrivate(file, file);
      _file = realNameOf(file);
      _lock = std::make_unique<Lock>(_file, file);
      makePrivate(_file, _file);
      removeLogOfAnother(_file);
    }
    if (sqlite3_open(_file.c_str(), &_handle) != SQLITE_OK) fail(_file, _handle, "open");
    // Must run before anything is read: it opens and closes the log's index, and with that a process loses all locks
    // that SQLite holds on this file.
    if (isOnDisk(file)) forgetWhatWasCopied(_handle);
    sqlite3_busy_timeout(_handle, kPatience);
    // The write-ahead log keeps every committed transaction when the process is killed.
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
    run("BEGIN IMMEDIATE");
    run("COMMIT");
    if (isOnDisk(file)) _copier = std::make_unique<LogCopier>(_file, _handle);
  } catch (...) {
    for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
    sqlite3_close(_handle);
    throw;
  }
}

Database::~Database() {
  _copier.reset();
  for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
  sqlite3_close(_handle);
}

void Database::backUp(const std::string& nameOfFile, const std::string& nameOfCopy) {
  const std::string file = realNameOf(nameOfFile), copy = realNameOf(nameOfCopy);
  // If a file became its own copy, a running server would go on writing into the replaced one, and lose all of that.
  if (std::error_code missing; std::filesystem::equivalent(file, copy, missing))
    throw DatabaseError(DatabaseError::kInUse, "Server data " + file + ": can't be its own copy");
  const Lock unused(copy, nameOfCopy);
  const std::string fresh = copy + ".new";
  std::remove(fresh.c_str());
  makePrivate(copy, fresh);
  sqlite3 *from = nullptr, *to = nullptr;
  try {
    if (sqlite3_open_v2(file.c_str(), &from, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK) fail(file, from, "open");
    sqlite3_busy_timeout(from, kPatience);
    std::unique_ptr<Lock> alone;
    try {
      alone = std::make_unique<Lock>(file, nameOfFile);
    } catch (const DatabaseError&) {
      // A server uses the file and has checked its log, or nobody can write there.
    }
    // Somebody may have copied a backup over the file by hand and not started the server yet.
    if (alone) removeLogOfAnother(file);
    // The lock must not keep a server from starting while this copies.
    alone.reset();
    // Keeps the log when this closes last, because a server that a bad disk has ended needs all of it.
    sqlite3_db_config(from, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    if (sqlite3_open(fresh.c_str(), &to) != SQLITE_OK) fail(fresh, to, "open");
    sqlite3_backup* work = sqlite3_backup_init(to, "main", from, "main");
    if (!work) fail(fresh, to, "copy");
    const bool whole = sqlite3_backup_step(work, -1) == SQLITE_DONE;
    if (sqlite3_backup_finish(work) != SQLITE_OK || !whole) fail(fresh, to, "copy");
    // Clients that are open when the backup is put back know more than it does, so they all have to log in again.
    // Errors don't matter: a file that is damaged, or has no players, is copied all the same.
    sqlite3_exec(to, "UPDATE player SET session = ''", nullptr, nullptr, nullptr);
    // The copy has to say in its head that it has no log: see removeLogOfAnother().
    if (sqlite3_exec(to, "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr) != SQLITE_OK)
      fail(fresh, to, "end its log");
  } catch (...) {
    sqlite3_close(from);
    sqlite3_close(to);
    std::remove(fresh.c_str());
    throw;
  }
  sqlite3_close(from);
  sqlite3_close(to);
  if (std::rename(fresh.c_str(), copy.c_str()) != 0) {
    const std::string why = std::generic_category().message(errno);
    std::remove(fresh.c_str());
    throw DatabaseError(DatabaseError::kNoAccess, "Server data " + copy + ": " + why);
  }
  // These files belong to the earlier copy, where a killed server left them. SQLite would write them into the new copy.
  for (const char* log : {"-wal", "-shm", "-journal"}) std::remove((copy + log).c_str());
}

std::vector<Database::Row> Database::query(const char* sql, std::initializer_list<Argument> arguments) {
  sqlite3_stmt*& statement = _statements[sql];
  if (!statement && sqlite3_prepare_v3(_handle, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
    fail(_file, _handle, sql);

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
  if (result != SQLITE_DONE) fail(_file, _handle, sql);
  return rows;
}

std::int64_t Database::lastId() const { return sqlite3_last_insert_rowid(_handle); }

Database::Transaction::~Transaction() {
  if (!_open) return;
  try {
    _database.run("ROLLBACK");
  } catch (const std::exception&) {
    // SQLite has already undone the transaction by itself.
  }
}

void Database::Transaction::commit() {
  _database.run("COMMIT");
  _open = false;
}

}  // namespace qel
