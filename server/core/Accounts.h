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

/// Who may play which roles. Passwords and tickets are kept as hashes alone, so the file gives neither away.
class Accounts {
 public:
  struct Login {
    std::int64_t id;
    // Opens the game server to this account for some weeks.
    std::string ticket;
  };

  /// `passwordCost` is the binary logarithm of the work that one guess costs; each account keeps the cost it was made
  /// with. So many new accounts can one address make in a day; 0 lets it make any number.
  Accounts(Database& database, const Clock& clock, int passwordCost = 14, int newcomers = 0);
  ~Accounts();

  /// An unknown name becomes a new account with this password; capital letters make no other name. Nothing for a wrong
  /// password, or for a name or password that is empty or longer than 64 letters.
  std::optional<Login> login(std::string_view name, std::string_view password);

  /// Somebody at the door.
  struct Visitor {
    std::string name, password;
    // An address, which gets few places in the queue and few new accounts; "" gets any number.
    std::string from;
    // Whoever has gone need not be let in.
    std::function<bool()> waits;
    // An unknown name makes no account. To hear of one costs as much as to try a password.
    bool onlyKnown = false;
  };
  enum class Door { kOpen, kUnknown, kWrongPassword, kCrowded, kManyNewcomers, kBroken };
  /// The same while others play on. A worker tries one password after the other, and `answered` runs here or in a later
  /// poll(); `login` is empty unless the door is open.
  using Answered = std::function<void(Door door, const Login& login)>;
  void login(Visitor visitor, Answered answered);
  void poll();

  /// The same without a password, for a server that nobody but the player's own client can reach.
  std::optional<Login> loginOnDevice(std::string_view name);
  /// The names of those who have played, the last one first.
  std::vector<std::string> lastNames(int most) const;
  /// Nobody has this name, and somebody could take it.
  bool isFree(std::string_view name) const;
  /// "" for an unknown account.
  std::string name(std::int64_t id) const;
  /// The account behind a ticket that is still valid.
  std::optional<std::int64_t> owner(std::string_view ticket);

 private:
  /// An account and what its password's hash has to be.
  struct Lock {
    // 0 for a new account, which takes whatever comes.
    std::int64_t id = 0;
    std::string salt, hash;
    int cost = 0;
  };
  struct Try;
  // Their numbers, by who it was.
  using LastTries = std::map<std::string, std::int64_t>;
  std::pair<std::int64_t, std::int64_t> turnOf(const Try& one) const;
  void giveWay(std::size_t most, const std::function<bool(const Try&)>& isOne);
  void remember(const Try& one, bool isRight);
  void tryNext();
  Door doorFor(const Try& one, std::optional<Login>& opened);
  void forgetYesterday();
  void keepLetters(std::int64_t id, std::string_view name);
  Lock lockOf(std::string_view name) const;
  std::optional<Login> open(std::string_view name, const Lock& lock, const std::string& hash);
  std::string makeTicket(std::int64_t account);

  Database& _database;
  const Clock& _clock;
  int _passwordCost, _newcomers;
  // Accounts that an address and a household have made since midnight.
  std::map<std::string, int> _newFrom, _newOfHousehold;
  std::int64_t _today = 0;
  // Of accounts that were right from a household once; and the wrong ones of others, for the household, too.
  LastTries _right, _wrong;
  std::int64_t _tries = 0;
  bool _lastKnew = false;
  // As they came.
  std::deque<std::shared_ptr<Try>> _queue;
  // The worker has it.
  std::shared_ptr<Try> _trying;
};

}  // namespace qel
