#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "engine/net/Network.h"
#include "server/core/Accounts.h"
#include "server/core/ServerSettings.h"

namespace qel {

/// Answers what the client asks before it knows a game server (protocol/Login.h has the routes).
class LoginService {
 public:
  /// When the folder "assets" in the settings' `files` holds a set of data files, clients of another version are
  /// offered it. Throws when the set is for another edition than this server.
  LoginService(Accounts& accounts, const ServerSettings& settings);

  /// The players' present names, by role id. On the player's own device one can log in with such a name, too.
  using Names = std::function<std::vector<std::pair<std::string, Value>>()>;
  void setNames(Names names) { _names = std::move(names); }

  using Answered = std::function<void(const HttpAnswer&)>;
  /// Answers at once, but for logins with a password, which take their time.
  void answer(const HttpRequest& request, const Answered& answered);

 private:
  HttpAnswer version(std::string_view url) const;
  Value serverInfo(const std::string& refusal) const;
  void login(const HttpRequest& request, const Answered& answered);
  HttpAnswer loginOnDevice(const std::string& name, bool onlyKnown);
  std::string accountOf(const std::string& name) const;
  HttpAnswer loginAnswer(const Accounts::Login& login) const;
  HttpAnswer answerGet(std::string_view url) const;
  HttpAnswer announce() const;
  HttpAnswer file(std::string_view name) const;

  Accounts& _accounts;
  ServerSettings _settings;
  // The answer to /version for clients of this server's edition. It is made once, because it names every file of an
  // update and anybody may ask for it without a pause.
  HttpAnswer _versionForOurs;
  Names _names;
};

}  // namespace qel
