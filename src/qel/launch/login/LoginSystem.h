#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Login.h"
#include "qel/base/Actor.h"

namespace qel {

/// A game server as the login service lists it.
struct ServerInfo {
  int sec = 0;
  std::string name, ip;
  int port = 0;
  ServerState state = ServerState::kGreen;
  int onlineFull = 0;
  Value version;  // the asset version it plays with, or one for each platform; 0 takes all
  int recommend = 0;
  template <class F>
  void fields(F& f) {
    f("sec", sec), f("name", name), f("ip", ip), f("port", port), f("state", state), f("onlineFull", onlineFull);
    f("version", version), f("recommend", recommend);
  }
};

/// Who plays and on which server: talks to the version and the login service, and remembers the choices on this device.
class LoginSystem : public Actor {
 public:
  using Actor::Actor;
  /// `problem` says in words for the player what went wrong; empty when all went well.
  using Done = std::function<void(const std::string& problem)>;

  /// Where to log in, and whether accounts have passwords. One request at a time: a new one ends the one before.
  void vmsRequest(Done done);
  void requestLogin(const std::string& account, const std::string& password, Done done);
  void requestAnnounce(Done done);

  bool hasLoginRoot() const { return !_root.empty(); }
  bool asksPassword() const { return _asksPassword; }
  bool isLoggedIn() const { return !_ticket.empty(); }
  const std::string& getUid() const { return _uid; }
  const std::string& getTicket() const { return _ticket; }
  /// Server time in seconds at which the next server opens; 0 for none.
  std::int64_t getNextOpenServerTs() const { return _nextOpenServer; }
  const std::string& getAnnounce() const { return _announce; }

  const std::vector<ServerInfo>& getServers() const { return _servers; }
  /// Null when there is none at all.
  const ServerInfo* getCurServer() const;
  void setCurServer(int sec);
  /// "" for an unknown one.
  std::string getSecNameById(int sec) const;

  std::string lastAccount() const;
  void rememberAccount(std::string_view account);
  void logOut();

 private:
  void ask(std::string method, const std::string& url, std::string body, std::function<void(const Value&)> answered,
           Done failed);

  Connection _request;
  std::string _root, _uid, _ticket, _announce;
  bool _asksPassword = true;
  std::int64_t _nextOpenServer = 0;
  std::vector<ServerInfo> _servers;
  int _chosen = 0;
};

}  // namespace qel
