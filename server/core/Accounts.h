#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Clock.h"
#include "server/core/Database.h"

namespace qel {

/// The accounts. Passwords and tickets are stored as hashes alone, so the database file gives neither away.
class Accounts {
 public:
  struct Login {
    std::int64_t id;
    // The game server lets clients with this ticket play as the account, for 30 days.
    std::string ticket;
  };

  /// `passwordCost` is the binary logarithm of the work that one guess costs; each account keeps the cost it was made
  /// with. `newAccountsPerDay` is how many one address can make; 0 lets it make any number.
  Accounts(Database& database, const Clock& clock, int passwordCost = 14, int newAccountsPerDay = 0);
  ~Accounts();

  /// Logs in, and makes a new account for an unknown name. Upper and lower case make no difference in names. Returns
  /// nothing for a wrong password, or for a name or password that is empty or longer than 64 letters.
  std::optional<Login> login(std::string_view name, std::string_view password);

  /// An attempt to log in.
  struct LoginRequest {
    std::string name, password;
    // The client's address. It can have few places in the queue and make few new accounts; "" means no limits.
    std::string from;
    // Whether the client still waits for the answer. If not, its attempt is dropped.
    std::function<bool()> waits;
    // Answers kUnknown instead of making an account. The password is hashed all the same, so that trying names is slow.
    bool onlyKnown = false;
  };
  enum class LoginResult { kLoggedIn, kUnknown, kWrongPassword, kQueueFull, kTooManyNewAccounts, kServerError };
  /// Like the other login(), without blocking: a worker thread tries one password after the other. `answered` runs here
  /// or in a later poll(); `login` is empty unless `result` is kLoggedIn.
  using Answered = std::function<void(LoginResult result, const Login& login)>;
  void login(LoginRequest request, Answered answered);
  /// Answers the attempt whose password has been hashed, and begins with the next one. Call it once a frame.
  void poll();

  /// Logs in without a password, for a server that nobody but the player's own client can reach.
  std::optional<Login> loginOnDevice(std::string_view name);
  /// The names of accounts, the one that logged in last first.
  std::vector<std::string> lastNames(int most) const;
  /// True when no account has this name and a new one could take it.
  bool isFree(std::string_view name) const;
  /// "" for an unknown account.
  std::string name(std::int64_t id) const;
  /// The account behind a ticket that is still valid.
  std::optional<std::int64_t> owner(std::string_view ticket);

 private:
  /// An account and what its password's hash has to be.
  struct StoredPassword {
    // 0 for an unknown name. Then any password is right and a new account is made.
    std::int64_t id = 0;
    std::string salt, hash;
    int cost = 0;
  };
  struct LoginAttempt;
  // The number of the last attempt (see `_tries`), by LoginAttempt::household or by LoginAttempt::account.
  using LastTries = std::map<std::string, std::int64_t>;
  std::pair<std::int64_t, std::int64_t> turnOf(const LoginAttempt& one) const;
  void limitQueue(std::size_t most, const std::function<bool(const LoginAttempt&)>& isOne);
  void noteAttempt(const LoginAttempt& one, bool isRight);
  void tryNext();
  /// Checks the hashed password, and logs in or makes the new account.
  LoginResult finishAttempt(const LoginAttempt& one, std::optional<Login>& opened);
  void resetDailyCounts();
  void storeSmallLetters(std::int64_t id, std::string_view name);
  StoredPassword storedPasswordOf(std::string_view name) const;
  std::optional<Login> openAccount(std::string_view name, const StoredPassword& stored, const std::string& hash);
  std::string makeTicket(std::int64_t account);

  Database& _database;
  const Clock& _clock;
  int _passwordCost, _newAccountsPerDay;
  // How many accounts were made today (UTC), by address and by household: see householdOf().
  std::map<std::string, int> _newFrom, _newOfHousehold;
  std::int64_t _today = 0;
  // `_right` has the accounts that once logged in from their household. `_wrong` has the failed attempts of all others,
  // by account and by household.
  LastTries _right, _wrong;
  // All attempts so far.
  std::int64_t _tries = 0;
  // Whether the last attempt was by an account in `_right`: these and all others take turns.
  bool _lastWasKnown = false;
  // Waiting attempts, the oldest first.
  std::deque<std::shared_ptr<LoginAttempt>> _queue;
  // The attempt whose password the worker thread hashes; null when there is none.
  std::shared_ptr<LoginAttempt> _trying;
};

}  // namespace qel
