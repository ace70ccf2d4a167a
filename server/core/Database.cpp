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

// Milliseconds, while somebody reads the file with another program.
constexpr int kPatience = 2000;
constexpr auto kCopyPause = std::chrono::seconds(1);
// Pages of 4 KB. Whenever the log begins anew the writer copies its end and waits for the disk, so with 5,000 people
// that comes twice in a minute at most, and when the end is short: it takes some 20 ms then, and half a second for
// thousands.
constexpr int kLongLog = 64'000, kShortEnd = 300;
// On a disk with little room a shorter log is long already: half of what is free, but at least this. The file itself
// may have to grow before the log can begin anew, so a log that has taken all room would never give it back.
constexpr int kLeastLongLog = 1000;
constexpr int kPageSize = 4096;

/// The disk has no room. SQLite says SQLITE_FULL only of the file itself; of what it puts beside it, errno tells.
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
  // SQLite has no words for a full disk, nor for what keeps it from a file.
  if (reason == DatabaseError::kFull)
    why = "the disk is full";
  else if (const int cause = handle ? sqlite3_system_errno(handle) : 0; code == SQLITE_CANTOPEN && cause)
    why += ", " + std::generic_category().message(cause);
  throw DatabaseError(reason, "Server data " + file + ": " + why + " (" + what + ")");
}

bool isKept(const std::string& file) { return !file.empty() && file != ":memory:"; }

/// SQLite follows links and puts its log beside the file itself. A lock beside the link would keep nobody out.
std::string realNameOf(const std::string& file) {
  std::error_code unknown;
  const std::string name = std::filesystem::weakly_canonical(file, unknown).string();
  return unknown ? file : name;
}

/// Opens `file`, which is `data` itself or goes with it. A new one belongs to whom `data` belongs, or else its folder:
/// root may restore a backup for a server that is another user. What that user has put there may be a link to what is
/// root's, and is given to nobody.
int openBeside(const std::string& data, const std::string& file) {
  struct stat owner;
  const bool isKnown =
      stat(data.c_str(), &owner) == 0 || stat(std::filesystem::absolute(data).parent_path().c_str(), &owner) == 0;
  const int made = open(file.c_str(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0600);
  if (made < 0) return open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (isKnown) (void)!fchown(made, owner.st_uid, owner.st_gid);
  return made;
}

/// It holds private talk and the hashes of passwords. What SQLite puts beside it gets the same rights.
void makePrivate(const std::string& data, const std::string& file) {
  if (const int made = openBeside(data, file); made >= 0) close(made);
  // Whoever names a folder by mistake would lose his way into it.
  if (std::error_code unknown; !std::filesystem::is_regular_file(file, unknown)) return;
  for (const char* end : {"", "-wal", "-shm"}) (void)!chmod((file + end).c_str(), 0600);
}

/// A backup says in its head that it has no log. One that lies beside it all the same was left by a server that was
/// killed, before somebody copied the backup over its file, and SQLite would play it into that.
void removeLogOfAnother(const std::string& file) {
  constexpr int kHasLog = 18, kNo = 1;
  if (std::ifstream(file, std::ios::binary).seekg(kHasLog).get() != kNo) return;
  std::error_code problem;
  std::filesystem::remove(file + "-wal", problem);
  if (problem)
    throw DatabaseError(DatabaseError::kNoAccess,
                        "Server data " + file + ": its \"-wal\" belongs to an earlier file, and can't be removed");
}

/// While a backup reads, SQLite's index of the log outlives a server. It says how much has been copied into the file,
/// and a bad disk may have lost just that. Without its head SQLite makes the index anew from the log, and copies all of
/// it again. Whoever reads meanwhile goes on undisturbed.
void forgetWhatWasCopied(sqlite3* handle) {
  constexpr char kNoHead[96]{};
  const std::string index = sqlite3_db_filename(handle, "main") + std::string("-shm");
  std::fstream(index, std::ios::binary | std::ios::in | std::ios::out).write(kNoHead, sizeof kNoHead);
}

}  // namespace

/// Ends with the process, however that ends.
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
  /// Servers of edition 3 lock beside the `name` that they were given, which may be a link to `file`. Where nobody can
  /// write, there is none.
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
    // Only who has read something knows of the log.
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
  /// After each transaction.
  static int written(void* self, sqlite3* writer, const char*, int pages) {
    auto& copier = *static_cast<LogCopier*>(self);
    const std::lock_guard lock(copier._mutex);
    const bool isNew = !std::exchange(copier._hasWork, true), wasLong = copier.isLong();
    // Here, since between two rounds of the copier a burst could take all that is free; and now and then, since whoever
    // plays waits for the disk's answer.
    if (pages / kLeastLongLog != copier._pages / kLeastLongLog) copier._longLog = copier.longLog();
    copier._pages = pages;
    if (isNew || copier.isLong() != wasLong) copier._changed.notify_all();
    if (!copier._leavesTheEnd) return SQLITE_OK;
    // The log begins anew once all of it is copied. With writers who never rest that needs a moment in which nobody
    // writes, and this is one.
    copier.copy(writer, nullptr);
    copier._leavesTheEnd = false;
    copier._changed.notify_all();
    return SQLITE_OK;
  }

  void work() {
    // Where the server has one core, answers come first. Still a tenth of it is left for this thread, or the log would
    // grow for ever. Linux asks it of the calling thread alone.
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
      // Each round has less to copy than the one before, but where so much is written that the end never gets short.
      _leavesTheEnd = isLong() && (_pages - copied <= kShortEnd || _pages >= 4 * _longLog);
    }
  }

  /// SQLite brings the log itself to the disk first, and that can lose some, too.
  int copy(sqlite3* handle, int* copied) {
    const int result = sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, copied);
    if (sqlite3_extended_errcode(handle) == SQLITE_IOERR_FSYNC) endWithLoss();
    return result;
  }

  /// SQLite itself does it only with the end of the log, when the writer has to wait for it.
  void bringToDisk() {
    sqlite3_file* file = nullptr;
    sqlite3_file_control(_handle, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    if (file && file->pMethods && file->pMethods->xSync(file, SQLITE_SYNC_NORMAL) != SQLITE_OK) endWithLoss();
  }

  /// A disk names a loss only once, and calls the next try a success. What it has lost stands in the log alone, which
  /// must not begin anew: the next start copies all of it again.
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
  // In the log, and from how many on it is long.
  int _pages = 0, _longLog = kLongLog;
  // To the writer, after the next transaction.
  bool _leavesTheEnd = false;
  bool _ends = false;
  // The thread's own: it says so once.
  bool _fails = false;
  std::thread _thread;
};

Database::Database(const std::string& file) : _file(file) {
  try {
    if (isKept(file)) {
      // A link may lead to what isn't there yet.
      if (std::error_code unknown; !std::filesystem::exists(file, unknown)) makePrivate(file, file);
      _file = realNameOf(file);
      _lock = std::make_unique<Lock>(_file, file);
      makePrivate(_file, _file);
      removeLogOfAnother(_file);
    }
    if (sqlite3_open(_file.c_str(), &_handle) != SQLITE_OK) fail(_file, _handle, "open");
    // Before anything is read: SQLite would lose its locks on the index with this.
    if (isKept(file)) forgetWhatWasCopied(_handle);
    sqlite3_busy_timeout(_handle, kPatience);
    // The write-ahead log keeps every committed transaction when the process is killed.
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
    run("BEGIN IMMEDIATE");
    run("COMMIT");
    if (isKept(file)) _copier = std::make_unique<LogCopier>(_file, _handle);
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
  // A server would go on writing into the file that was replaced, and lose all of it.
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
      // A server plays with it, and has seen to its log. Or nobody can write there.
    }
    // Somebody may have copied a backup there by hand and not started the server yet.
    if (alone) removeLogOfAnother(file);
    // A server may start while this copies.
    alone.reset();
    // A server that a bad disk has ended needs its whole log, which the last one to close would remove.
    sqlite3_db_config(from, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    if (sqlite3_open(fresh.c_str(), &to) != SQLITE_OK) fail(fresh, to, "open");
    sqlite3_backup* work = sqlite3_backup_init(to, "main", from, "main");
    if (!work) fail(fresh, to, "copy");
    const bool whole = sqlite3_backup_step(work, -1) == SQLITE_DONE;
    if (sqlite3_backup_finish(work) != SQLITE_OK || !whole) fail(fresh, to, "copy");
    // Games that are open when this is put back have seen more than it knows: none may go on without a login. What is
    // damaged, or no world at all, is copied all the same.
    sqlite3_exec(to, "UPDATE player SET session = ''", nullptr, nullptr, nullptr);
    // See removeLogOfAnother.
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
  // Left by a server that was killed on the earlier copy, which has needed them until now. They would be played into
  // this one.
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
    // SQLite has undone it by itself, which is what we want.
  }
}

void Database::Transaction::commit() {
  _database.run("COMMIT");
  _open = false;
}

}  // namespace qel
