#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "engine/net/Network.h"
#include "server/core/Accounts.h"

namespace qel {

/// Answers what the client asks before it knows a game server (protocol/Login.h has the routes).
class LoginService {
 public:
  struct Settings {
    // Of this service, as clients reach it.
    std::string address = "http://local";
    // 0 takes every client.
    int assetVersion = 0;
    // Entries of "sec_list"
    Value servers = Value::list();
    // Only the player's own client reaches it, so nobody is asked for a password.
    bool onDevice = false;
    std::string announcement;
    // The folder behind /files; none when empty.
    std::string files;
    // Why nobody can play now; empty when the house is open.
    std::string closed;
  };

  /// A whole set of data files in the folder "assets" of `files` is offered to clients of another version. Throws when
  /// it is for another edition than this server.
  LoginService(Accounts& accounts, Settings settings);

  using Answered = std::function<void(const HttpAnswer&)>;
  /// At once, but for passwords: those take their time.
  void answer(const HttpRequest& request, const Answered& answered);

 private:
  HttpAnswer version(std::string_view url) const;
  void login(const HttpRequest& request, const Answered& answered);
  HttpAnswer loginOnDevice(const std::string& account);
  HttpAnswer welcome(const Accounts::Login& login) const;
  HttpAnswer read(std::string_view url) const;
  HttpAnswer announce() const;
  HttpAnswer file(std::string_view name) const;

  Accounts& _accounts;
  Settings _settings;
  Value _update;
};

}  // namespace qel
