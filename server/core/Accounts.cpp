#include "server/core/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>
#include <vector>

#include "common/Digest.h"

namespace qel {

namespace {

constexpr std::int64_t kFirstAccount = 1001;
constexpr std::int64_t kTicketMillis = 30LL * 24 * 3600 * 1000;
constexpr std::size_t kLongestText = 64;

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

bool acceptable(std::string_view text) { return !text.empty() && text.size() <= kLongestText; }

}  // namespace

Accounts::Accounts(Database& database, const Clock& clock, int passwordCost)
    : _database(database), _clock(clock), _passwordCost(passwordCost) {
  _database.run(
      "CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY, name TEXT UNIQUE, salt TEXT, cost INTEGER, hash "
      "TEXT)");
  _database.run("CREATE TABLE IF NOT EXISTS ticket (hash TEXT PRIMARY KEY, account INTEGER, until INTEGER)");
}

std::optional<Accounts::Login> Accounts::login(std::string_view name, std::string_view password) {
  if (!acceptable(name) || !acceptable(password)) return {};
  Database::Transaction transaction(_database);
  std::int64_t id = 0;
  const auto found = _database.query("SELECT id, salt, cost, hash FROM account WHERE name = ?", {name});
  if (found.empty()) {
    id = add(name, password);
  } else {
    const std::string hash = hashPassword(password, found[0][1], std::stoi(found[0][2]));
    if (hash.size() != found[0][3].size() || CRYPTO_memcmp(hash.data(), found[0][3].data(), hash.size()) != 0)
      return {};
    id = std::stoll(found[0][0]);
  }
  Login login{id, makeTicket(id)};
  transaction.commit();
  return login;
}

std::int64_t Accounts::add(std::string_view name, std::string_view password) {
  const std::string salt = randomText();
  const auto last = _database.query("SELECT max(id) FROM account");
  const std::int64_t id = last[0][0].empty() ? kFirstAccount : std::stoll(last[0][0]) + 1;
  _database.run("INSERT INTO account VALUES (?, ?, ?, ?, ?)",
                {id, name, salt, std::int64_t{_passwordCost}, hashPassword(password, salt, _passwordCost)});
  return id;
}

std::optional<Accounts::Login> Accounts::loginOnDevice(std::string_view name) {
  if (!acceptable(name)) return {};
  Database::Transaction transaction(_database);
  const auto found = _database.query("SELECT id FROM account WHERE name = ?", {name});
  // Its password is a secret that nobody knows, so the account stays closed to everybody else.
  const std::int64_t id = found.empty() ? add(name, randomText()) : std::stoll(found[0][0]);
  Login login{id, makeTicket(id)};
  transaction.commit();
  return login;
}

std::string Accounts::makeTicket(std::int64_t account) {
  std::string ticket = randomText();
  const std::int64_t now = _clock.wallMillis();
  _database.run("DELETE FROM ticket WHERE until < ?", {now});
  _database.run("INSERT INTO ticket VALUES (?, ?, ?)", {sha256(ticket), account, now + kTicketMillis});
  return ticket;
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
