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
// Tickets that an account can have. Nobody has so many devices, and somebody who logs in without a pause must not fill
// the disk.
constexpr std::int64_t kMostTickets = 100;
// Characters that a name or a password can have, in any alphabet, as input fields count them.
constexpr std::size_t kLongestText = 64;
// With a lower cost a password is hashed at once, because that takes less time than to start a worker.
constexpr int kLeastCostForWorker = 10;
// Login attempts that can wait in all, and from one address. There is as much room again for accounts that have logged
// in from their address before. Checking a password takes some 50 ms.
constexpr std::size_t kLongestQueue = 100;
constexpr int kPlacesForOne = 4;
// A household, with all its networks, gets as much as this many single addresses.
constexpr int kAddressesOfAHousehold = 4;
// How many accounts are remembered for a successful login, and how many accounts and households for a failed one.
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
      : request(std::move(who)),
        answered(std::move(then)),
        household(householdOf(request.from)),
        account(household + ' ' + inSmallLetters(request.name)) {}

  LoginRequest request;
  Answered answered;
  // `household` is the address of the client's home, see householdOf(). `account` is that and the account's name,
  // because attempts are counted for the two together.
  std::string household, account;
  // The account has logged in from this household before.
  bool isKnown = false;
  StoredPassword stored;
  std::string hash;
  // Until this is true only the worker may use `hash`.
  std::atomic<bool> ready = false;
};

Accounts::Accounts(Database& database, const Clock& clock, int passwordCost, int newAccountsPerDay)
    : _database(database), _clock(clock), _passwordCost(passwordCost), _newAccountsPerDay(newAccountsPerDay) {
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
      storeSmallLetters(std::stoll(row[0]), row[1]);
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
void Accounts::storeSmallLetters(std::int64_t id, std::string_view name) {
  _database.run("INSERT OR REPLACE INTO letters VALUES (?, ?)", {id, inSmallLetters(name)});
}

Accounts::StoredPassword Accounts::storedPasswordOf(std::string_view name) const {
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

std::optional<Accounts::Login> Accounts::openAccount(std::string_view name, const StoredPassword& stored,
                                                     const std::string& hash) {
  if (stored.id &&
      (hash.size() != stored.hash.size() || CRYPTO_memcmp(hash.data(), stored.hash.data(), hash.size()) != 0))
    return {};
  Database::Transaction transaction(_database);
  std::int64_t id = stored.id;
  if (!id) {
    // An account that was deleted by hand leaves its tickets, its player's data and its number in "letters". The next
    // new account must not get them.
    const auto last = _database.query(
        "SELECT max(id) FROM (SELECT max(id) AS id FROM account UNION ALL SELECT max(account) FROM letters)");
    id = last[0][0].empty() ? kFirstAccount : std::stoll(last[0][0]) + 1;
    _database.run("INSERT INTO account VALUES (?, ?, ?, ?, ?)",
                  {id, name, stored.salt, std::int64_t{stored.cost}, hash});
    storeSmallLetters(id, name);
  }
  Login login{id, makeTicket(id)};
  transaction.commit();
  return login;
}

std::optional<Accounts::Login> Accounts::login(std::string_view name, std::string_view password) {
  if (!acceptable(name) || !acceptable(password)) return {};
  const StoredPassword stored = storedPasswordOf(name);
  return openAccount(name, stored, hashPassword(password, stored.salt, stored.cost));
}

void Accounts::login(LoginRequest request, Answered answered) {
  if (!acceptable(request.name) || !acceptable(request.password)) return answered(LoginResult::kWrongPassword, {});
  std::erase_if(_queue, [](const auto& one) { return !one->request.waits(); });
  const auto one = std::make_shared<LoginAttempt>(std::move(request), std::move(answered));
  one->isKnown = _right.contains(one->account);
  _queue.push_back(one);
  tryNext();
  const auto isLike = [&](const LoginAttempt& other) { return other.isKnown == one->isKnown; };
  if (const std::string& from = one->request.from; !from.empty()) {
    limitQueue(kPlacesForOne, [&](const LoginAttempt& other) { return isLike(other) && other.request.from == from; });
    limitQueue(kAddressesOfAHousehold * kPlacesForOne,
               [&](const LoginAttempt& other) { return isLike(other) && other.household == one->household; });
  }
  limitQueue(kLongestQueue, isLike);
}

/// The attempt with the lowest turn is checked next: the one whose last try is longest ago. A wrong password delays the
/// whole household, because somebody could guess with another account each time, but no accounts that have logged in
/// there before.
std::pair<std::int64_t, std::int64_t> Accounts::turnOf(const LoginAttempt& one) const {
  const auto last = [](const LastTries& tries, const std::string& who) {
    const auto found = tries.find(who);
    return found == tries.end() ? 0 : found->second;
  };
  if (one.isKnown) return {last(_right, one.account), 0};
  return {last(_wrong, one.household), last(_wrong, one.account)};
}

/// When more than `most` of the attempts that `isOne` picks are waiting, sends one of them away: the one with the last
/// turn, from the household with the most places. So everybody gets a first place.
void Accounts::limitQueue(std::size_t most, const std::function<bool(const LoginAttempt&)>& isOne) {
  std::map<std::string_view, int> places;
  std::size_t waiting = 0;
  for (const auto& one : _queue)
    if (isOne(*one)) ++waiting, places[one->household] += !one->request.from.empty();
  if (waiting <= most) return;
  // Searches from the back, so that of equal attempts the newest is sent away.
  const auto last = std::ranges::max_element(_queue.rbegin(), _queue.rend(), {}, [&](const auto& one) {
    return std::tuple(isOne(*one), places[one->household], turnOf(*one));
  });
  const auto sentAway = std::move(*last);
  _queue.erase(std::next(last).base());
  sentAway->answered(LoginResult::kQueueFull, {});
}

void Accounts::noteAttempt(const LoginAttempt& one, bool isRight) {
  if (one.request.from.empty()) return;
  ++_tries;
  // Forgets the oldest entries. A forgotten account still has an early turn, unless others in its household guess
  // passwords.
  for (LastTries* tries : {&_right, &_wrong})
    if (std::ssize(*tries) >= kMostRemembered)
      std::erase_if(*tries, [this](const auto& last) { return last.second <= _tries - kMostRemembered / 4; });
  // A known account loses nothing by a wrong password: people mistype it, and a whole class at school has one address.
  if (isRight || one.isKnown) {
    _right[one.account] = _tries;
    for (const auto& other : _queue) other->isKnown |= other->account == one.account;
    return;
  }
  // Unknown names are not remembered, because there is no end of them.
  if (one.stored.id != 0) _wrong[one.account] = _tries;
  _wrong[one.household] = _tries;
}

void Accounts::tryNext() {
  while (!_trying && !_queue.empty()) {
    // Accounts that have logged in before and all others take turns, because somebody who guesses passwords may come
    // from a new address each time, or with accounts of his own.
    const auto next = std::ranges::min_element(
        _queue, {}, [this](const auto& one) { return std::pair(one->isKnown == _lastWasKnown, turnOf(*one)); });
    const auto one = std::move(*next);
    _queue.erase(next);
    if (!one->request.waits()) continue;
    _lastWasKnown = one->isKnown;
    _trying = one;
    const auto hash = [one] {
      try {
        one->hash = hashPassword(one->request.password, one->stored.salt, one->stored.cost);
      } catch (const std::exception& error) {
        // The hash stays empty, and with an empty one nobody gets in.
        Log("server").error("{}", error.what());
      }
      // What OpenSSL keeps for this thread would outlive the library at the program's end.
      OPENSSL_thread_stop();
      one->ready = true;
    };
    try {
      one->stored = storedPasswordOf(one->request.name);
      one->stored.cost < kLeastCostForWorker ? hash() : Worker::run(hash);
    } catch (const std::exception& error) {
      // Without a hash this login fails, and the next one has its turn.
      Log("server").error("{}", error.what());
      one->ready = true;
    }
  }
}

void Accounts::resetDailyCounts() {
  const std::int64_t day = _clock.wallMillis() / kAccountsDay;
  if (std::exchange(_today, day) == day) return;
  _newFrom.clear();
  _newOfHousehold.clear();
}

Accounts::LoginResult Accounts::finishAttempt(const LoginAttempt& one, std::optional<Login>& opened) {
  const LoginRequest& request = one.request;
  const bool isNew = one.stored.id == 0, counts = isNew && _newAccountsPerDay > 0 && !request.from.empty();
  if (one.hash.empty()) return LoginResult::kServerError;
  if (request.onlyKnown && isNew) return LoginResult::kUnknown;
  resetDailyCounts();
  // New accounts are limited, because what they keep stays on the disk for ever.
  if (counts && (_newOfHousehold[one.household] >= kAddressesOfAHousehold * _newAccountsPerDay ||
                 _newFrom[request.from] >= _newAccountsPerDay))
    return LoginResult::kTooManyNewAccounts;
  opened = openAccount(request.name, one.stored, one.hash);
  if (!opened) return LoginResult::kWrongPassword;
  if (counts) ++_newFrom[request.from], ++_newOfHousehold[one.household];
  return LoginResult::kLoggedIn;
}

void Accounts::poll() {
  while (_trying && _trying->ready) {
    const auto one = std::exchange(_trying, nullptr);
    LoginResult result = LoginResult::kServerError;
    std::optional<Login> opened;
    try {
      result = finishAttempt(*one, opened);
    } catch (const std::exception& error) {
      Log("server").error("{}", error.what());
    }
    noteAttempt(*one, result == LoginResult::kLoggedIn);
    one->answered(result, opened.value_or(Login()));
    tryNext();
  }
}

std::optional<Accounts::Login> Accounts::loginOnDevice(std::string_view name) {
  if (!acceptable(name)) return {};
  StoredPassword stored = storedPasswordOf(name);
  // No password has this hash, so the account stays closed to everybody else.
  if (stored.id == 0) stored.hash = randomText();
  return openAccount(name, stored, stored.hash);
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

bool Accounts::isFree(std::string_view name) const { return acceptable(name) && storedPasswordOf(name).id == 0; }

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
