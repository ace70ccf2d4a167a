#include "server/core/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "common/Digest.h"
#include "common/Log.h"
#include "common/Utf8.h"
#include "common/Worker.h"

namespace qel {

namespace {

constexpr std::int64_t kFirstAccount = 1001;
constexpr std::int64_t kAccountsDay = 24LL * 3600 * 1000;
constexpr std::int64_t kTicketMillis = 30 * kAccountsDay;
// Tickets of one account. Nobody has so many devices, and logging in without a pause must not fill the disk.
constexpr std::int64_t kMostTickets = 100;
// Characters that a name or a password can have, in any alphabet, as input fields count them.
constexpr std::size_t kLongestText = 64;
// With a lower cost a password is hashed at once, because that takes less time than to start a worker.
constexpr int kWorthAWorker = 10;
// Attempts that can wait in all, and from one address; as many again of accounts that have logged in from there before.
// A password takes some 50 ms.
constexpr std::size_t kLongestQueue = 100;
constexpr int kPlacesForOne = 4;
// A household, with all its networks, gets as much as this many single addresses.
constexpr int kAddressesOfAHousehold = 4;
// Entries in `_right`, and as many in `_wrong`.
constexpr std::int64_t kMostRemembered = 100'000;

std::string randomText() {
  unsigned char bytes[24];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("No random numbers for a secret");
  return toHex(bytes, sizeof bytes);
}

std::string hashPassword(std::string_view password, const std::string& salt, int cost) {
  unsigned char hash[32];
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
                     std::uint64_t{1} << cost, 8, 1, 64u << 20, hash, sizeof hash) != 1)
    throw std::runtime_error("Can't hash a password");
  return toHex(hash, sizeof hash);
}

/// What all IPv6 addresses of a household begin with: it may have hundreds of networks. An IPv4 address stays whole.
std::string householdOf(const std::string& from) {
  constexpr int kParts = 3;
  std::size_t end = from.find(':');
  for (int part = 1; part < kParts && end != std::string::npos; ++part) end = from.find(':', end + 1);
  return from.substr(0, end);
}

bool acceptable(std::string_view text) { return !text.empty() && utf8Length(text) <= kLongestText; }

}  // namespace

struct Accounts::LoginAttempt {
  LoginAttempt(LoginRequest who, Answered then)
      : visitor(std::move(who)),
        answered(std::move(then)),
        household(householdOf(visitor.from)),
        account(household + ' ' + inSmallLetters(visitor.name)) {}

  LoginRequest visitor;
  Answered answered;
  // `account` is the account's name with its household, because attempts are counted for the two together.
  std::string household, account;
  // The account has logged in from this household before.
  bool knows = false;
  StoredPassword lock;
  std::string hash;
  // Until this is true only the worker may use `hash`.
  std::atomic<bool> ready = false;
};

Accounts::Accounts(Database& database, const Clock& clock, int passwordCost, int newcomers)
    : _database(database), _clock(clock), _passwordCost(passwordCost), _newcomers(newcomers) {
  _database.run(
      "CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY, name TEXT UNIQUE, salt TEXT, cost INTEGER, hash "
      "TEXT)");
  _database.run("CREATE TABLE IF NOT EXISTS letters (account INTEGER PRIMARY KEY, small TEXT)");
  _database.run("CREATE INDEX IF NOT EXISTS letters_small ON letters (small)");
  _database.run("CREATE TABLE IF NOT EXISTS ticket (hash TEXT PRIMARY KEY, account INTEGER, until INTEGER)");
  _database.run("CREATE INDEX IF NOT EXISTS ticket_by_account ON ticket (account)");
  try {
    // Earlier versions didn't store names in small letters.
    Database::Transaction transaction(_database);
    for (const auto& row :
         _database.query("SELECT id, name FROM account WHERE id NOT IN (SELECT account FROM letters)"))
      keepLetters(std::stoll(row[0]), row[1]);
    transaction.commit();
  } catch (const DatabaseError& error) {
    // An account on a damaged page can't log in. All others can, with the exact spelling of their names.
    if (error.reason != DatabaseError::kDamaged) throw;
    Log("server").error("{}", error.what());
  }
}

/// OpenSSL, which hashes passwords, is cleared away when the program ends, so no worker may still use it then.
Accounts::~Accounts() {
  if (_trying) Worker::finish();
}

/// Stores the name in small letters to search for. SQLite itself knows the small letters of English alone.
void Accounts::keepLetters(std::int64_t id, std::string_view name) {
  _database.run("INSERT OR REPLACE INTO letters VALUES (?, ?)", {id, inSmallLetters(name)});
}

Accounts::StoredPassword Accounts::lockOf(std::string_view name) const {
  // Earlier versions made two accounts of names that differ in upper and lower case alone, so the exact name comes
  // first. That also finds a name whose small letters were stored on a machine that knows others.
  const auto found = _database.query(
      "SELECT id, salt, cost, hash FROM account "
      "WHERE name = ?1 OR id IN (SELECT account FROM letters WHERE small = ?2) "
      "ORDER BY name = ?1 DESC, name = ?1 COLLATE NOCASE DESC, id LIMIT 1",
      {name, inSmallLetters(name)});
  if (found.empty()) return {0, randomText(), "", _passwordCost};
  return {std::stoll(found[0][0]), found[0][1], found[0][3], std::stoi(found[0][2])};
}

std::optional<Accounts::Login> Accounts::open(std::string_view name, const StoredPassword& lock,
                                              const std::string& hash) {
  if (lock.id && (hash.size() != lock.hash.size() || CRYPTO_memcmp(hash.data(), lock.hash.data(), hash.size()) != 0))
    return {};
  Database::Transaction transaction(_database);
  std::int64_t id = lock.id;
  if (!id) {
    // An account that was deleted by hand leaves its tickets, its player's data and its number in "letters". The next
    // new account must not get them.
    const auto last = _database.query(
        "SELECT max(id) FROM (SELECT max(id) AS id FROM account UNION ALL SELECT max(account) FROM letters)");
    id = last[0][0].empty() ? kFirstAccount : std::stoll(last[0][0]) + 1;
    _database.run("INSERT INTO account VALUES (?, ?, ?, ?, ?)", {id, name, lock.salt, std::int64_t{lock.cost}, hash});
    keepLetters(id, name);
  }
  Login login{id, makeTicket(id)};
  transaction.commit();
  return login;
}

std::optional<Accounts::Login> Accounts::login(std::string_view name, std::string_view password) {
  if (!acceptable(name) || !acceptable(password)) return {};
  const StoredPassword lock = lockOf(name);
  return open(name, lock, hashPassword(password, lock.salt, lock.cost));
}

void Accounts::login(LoginRequest visitor, Answered answered) {
  if (!acceptable(visitor.name) || !acceptable(visitor.password)) return answered(LoginResult::kWrongPassword, {});
  std::erase_if(_queue, [](const auto& one) { return !one->visitor.waits(); });
  const auto one = std::make_shared<LoginAttempt>(std::move(visitor), std::move(answered));
  one->knows = _right.contains(one->account);
  _queue.push_back(one);
  tryNext();
  const auto isLike = [&](const LoginAttempt& other) { return other.knows == one->knows; };
  if (const std::string& from = one->visitor.from; !from.empty()) {
    giveWay(kPlacesForOne, [&](const LoginAttempt& other) { return isLike(other) && other.visitor.from == from; });
    giveWay(kAddressesOfAHousehold * kPlacesForOne,
            [&](const LoginAttempt& other) { return isLike(other) && other.household == one->household; });
  }
  giveWay(kLongestQueue, isLike);
}

/// The lowest attempt has its turn next: the one whose last try is longest ago. A wrong password counts for the whole
/// household, or somebody could guess with another account each time; not for accounts that have logged in there.
std::pair<std::int64_t, std::int64_t> Accounts::turnOf(const LoginAttempt& one) const {
  const auto last = [](const LastTries& tries, const std::string& who) {
    const auto found = tries.find(who);
    return found == tries.end() ? 0 : found->second;
  };
  if (one.knows) return {last(_right, one.account), 0};
  return {last(_wrong, one.household), last(_wrong, one.account)};
}

/// When more than `most` of the attempts that `isOne` picks are waiting, sends one of them away: the one with the last
/// turn, from the household with the most places. So everybody gets a first place.
void Accounts::giveWay(std::size_t most, const std::function<bool(const LoginAttempt&)>& isOne) {
  std::map<std::string_view, int> places;
  std::size_t waiting = 0;
  for (const auto& one : _queue)
    if (isOne(*one)) ++waiting, places[one->household] += !one->visitor.from.empty();
  if (waiting <= most) return;
  // Searches from the back, so that of equal attempts the newest is sent away.
  const auto last = std::ranges::max_element(_queue.rbegin(), _queue.rend(), {}, [&](const auto& one) {
    return std::tuple(isOne(*one), places[one->household], turnOf(*one));
  });
  const auto sentAway = std::move(*last);
  _queue.erase(std::next(last).base());
  sentAway->answered(LoginResult::kCrowded, {});
}

void Accounts::remember(const LoginAttempt& one, bool isRight) {
  if (one.visitor.from.empty()) return;
  ++_tries;
  // Forgets the oldest entries. Such an account still has its turn early, unless others in its household guess.
  for (LastTries* tries : {&_right, &_wrong})
    if (std::ssize(*tries) >= kMostRemembered)
      std::erase_if(*tries, [this](const auto& last) { return last.second <= _tries - kMostRemembered / 4; });
  // A known account loses nothing by a wrong password: people mistype it, and a whole class at school has one address.
  if (isRight || one.knows) {
    _right[one.account] = _tries;
    for (const auto& other : _queue) other->knows |= other->account == one.account;
    return;
  }
  // Unknown names are not remembered, because there is no end of them.
  if (one.lock.id != 0) _wrong[one.account] = _tries;
  _wrong[one.household] = _tries;
}

void Accounts::tryNext() {
  while (!_trying && !_queue.empty()) {
    // Accounts that have logged in before and all others take turns, because somebody who guesses passwords may come
    // from a new address each time, or with accounts of his own.
    const auto next = std::ranges::min_element(
        _queue, {}, [this](const auto& one) { return std::pair(one->knows == _lastKnew, turnOf(*one)); });
    const auto one = std::move(*next);
    _queue.erase(next);
    if (!one->visitor.waits()) continue;
    _lastKnew = one->knows;
    _trying = one;
    const auto hash = [one] {
      try {
        one->hash = hashPassword(one->visitor.password, one->lock.salt, one->lock.cost);
      } catch (const std::exception& error) {
        // The hash stays empty, and with an empty one nobody gets in.
        Log("server").error("{}", error.what());
      }
      // What OpenSSL keeps for this thread would outlive the library at the program's end.
      OPENSSL_thread_stop();
      one->ready = true;
    };
    try {
      one->lock = lockOf(one->visitor.name);
      one->lock.cost < kWorthAWorker ? hash() : Worker::run(hash);
    } catch (const std::exception& error) {
      // Without a hash nobody gets in, and the others have their turn.
      Log("server").error("{}", error.what());
      one->ready = true;
    }
  }
}

void Accounts::forgetYesterday() {
  const std::int64_t day = _clock.wallMillis() / kAccountsDay;
  if (std::exchange(_today, day) == day) return;
  _newFrom.clear();
  _newOfHousehold.clear();
}

Accounts::LoginResult Accounts::doorFor(const LoginAttempt& one, std::optional<Login>& opened) {
  const LoginRequest& visitor = one.visitor;
  const bool isNew = one.lock.id == 0, counts = isNew && _newcomers > 0 && !visitor.from.empty();
  if (one.hash.empty()) return LoginResult::kBroken;
  if (visitor.onlyKnown && isNew) return LoginResult::kUnknown;
  forgetYesterday();
  // New accounts are limited, because what they keep stays on the disk for ever.
  if (counts &&
      (_newOfHousehold[one.household] >= kAddressesOfAHousehold * _newcomers || _newFrom[visitor.from] >= _newcomers))
    return LoginResult::kManyNewcomers;
  opened = open(visitor.name, one.lock, one.hash);
  if (!opened) return LoginResult::kWrongPassword;
  if (counts) ++_newFrom[visitor.from], ++_newOfHousehold[one.household];
  return LoginResult::kOpen;
}

void Accounts::poll() {
  while (_trying && _trying->ready) {
    const auto one = std::exchange(_trying, nullptr);
    LoginResult door = LoginResult::kBroken;
    std::optional<Login> opened;
    try {
      door = doorFor(*one, opened);
    } catch (const std::exception& error) {
      Log("server").error("{}", error.what());
    }
    remember(*one, door == LoginResult::kOpen);
    one->answered(door, opened.value_or(Login()));
    tryNext();
  }
}

std::optional<Accounts::Login> Accounts::loginOnDevice(std::string_view name) {
  if (!acceptable(name)) return {};
  StoredPassword lock = lockOf(name);
  // No password has this hash, so the account stays closed to everybody else.
  if (lock.id == 0) lock.hash = randomText();
  return open(name, lock, lock.hash);
}

std::string Accounts::makeTicket(std::int64_t account) {
  std::string ticket = randomText();
  const std::int64_t now = _clock.wallMillis();
  _database.run("DELETE FROM ticket WHERE until < ?", {now});
  _database.run("INSERT INTO ticket VALUES (?, ?, ?)", {sha256(ticket), account, now + kTicketMillis});
  _database.run(
      "DELETE FROM ticket WHERE account = ? AND rowid <= "
      "(SELECT rowid FROM ticket WHERE account = ? ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
      {account, account, kMostTickets});
  return ticket;
}

bool Accounts::isFree(std::string_view name) const { return acceptable(name) && lockOf(name).id == 0; }

std::vector<std::string> Accounts::lastNames(int most) const {
  std::vector<std::string> names;
  for (auto& row : _database.query("SELECT name FROM account LEFT JOIN ticket ON ticket.account = account.id "
                                   "GROUP BY account.id ORDER BY max(until) DESC, account.id DESC LIMIT ?",
                                   {std::int64_t{most}}))
    names.push_back(std::move(row[0]));
  return names;
}

std::string Accounts::name(std::int64_t id) const {
  const auto found = _database.query("SELECT name FROM account WHERE id = ?", {id});
  return found.empty() ? std::string() : found[0][0];
}

std::optional<std::int64_t> Accounts::owner(std::string_view ticket) {
  const auto found = _database.query("SELECT account FROM ticket WHERE hash = ? AND until >= ?",
                                     {sha256(ticket), _clock.wallMillis()});
  if (found.empty()) return {};
  return std::stoll(found[0][0]);
}

}  // namespace qel
