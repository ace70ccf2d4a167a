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
  /// A whole set of data files in the folder "assets" of `files` is offered to clients of another version. Throws when
  /// it is for another edition than this server.
  LoginService(Accounts& accounts, const ServerSettings& settings);

  /// How players are called by now, by role id. On their own device that is a way in, too.
  using Names = std::function<std::vector<std::pair<std::string, Value>>()>;
  void setNames(Names names) { _names = std::move(names); }

  using Answered = std::function<void(const HttpAnswer&)>;
  /// At once, but for passwords: those take their time.
  void answer(const HttpRequest& request, const Answered& answered);

 private:
  HttpAnswer version(std::string_view url) const;
  Value about(const std::string& misfit) const;
  void login(const HttpRequest& request, const Answered& answered);
  HttpAnswer loginOnDevice(const std::string& name, bool onlyKnown);
  std::string accountOf(const std::string& name) const;
  HttpAnswer welcome(const Accounts::Login& login) const;
  HttpAnswer read(std::string_view url) const;
  HttpAnswer announce() const;
  HttpAnswer file(std::string_view name) const;

  Accounts& _accounts;
  ServerSettings _settings;
  // To programs of our edition. Anybody may ask for it without a pause, and it names every file of an update.
  HttpAnswer _versionForOurs;
  Names _names;
};

}  // namespace qel
