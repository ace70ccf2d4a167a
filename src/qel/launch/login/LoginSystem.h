#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Login.h"
#include "qel/base/WebService.h"

namespace qel {

/// A game server as the login service lists it.
struct ServerInfo {
  int sec = 0;
  std::string name, ip;
  int port = 0;
  ServerState state = ServerState::kGreen;
  int onlineFull = 0;
  // The asset version it plays with, or one for each platform; 0 takes all.
  Value version;
  int recommend = 0;
  FIELDS(sec, name, ip, port, state, onlineFull, version, recommend)
};

/// What a distribution channel changes about the login screen.
struct ChannelInfo {
  struct Part {
    bool show = true;
    std::string content;
    FIELDS(show, content)
  };
  /// What an authority wants to be read there: up to four lines, by "1" to "4".
  struct Approval {
    bool show = false;
    Value content;
    FIELDS(show, content)
  };
  // Not shown, ours gives way to the one that `content` is the address of.
  Part logo;
  Part userAgreement;
  Approval approval;
  FIELDS(logo, userAgreement, approval)
};

/// The servers of an answer that may come from anywhere: those that can't be reached are left out, long names are cut,
/// and nobody scrolls through more than some hundred.
std::vector<ServerInfo> readServers(const Value& list);

/// Who plays and on which server: talks to the login service, and remembers the choices on this device.
class LoginSystem : public WebService {
 public:
  using WebService::WebService;
  /// `problem` says in words for the player what went wrong; empty when all went well.
  using Done = std::function<void(const std::string& problem)>;

  /// `identity` is {account, password}, or what a publisher's accounts gave. With `onlyKnown` in it a new name is
  /// no problem, but logs nobody in.
  void requestLogin(const Value& identity, Done done);
  void requestAnnounce(Done done);
  /// The answer that is still out never comes.
  void cancel() { stopAsking(); }

  bool isLoggedIn() const { return !_ticket.empty(); }
  const std::string& getUid() const { return _uid; }
  /// As its service writes it; "" for one that doesn't say.
  const std::string& getAccount() const { return _account; }
  const std::string& getTicket() const { return _ticket; }
  /// Server time in seconds at which the next server opens; 0 for none.
  std::int64_t getNextOpenServerTs() const { return _nextOpenServer; }
  const std::string& getAnnounce() const { return _announce; }
  const ChannelInfo& getChannelLoginInfo() const { return _channel; }

  const std::vector<ServerInfo>& getServers() const { return _servers; }
  /// The one of last time, or the recommended one. Null when there is none at all.
  const ServerInfo* getCurServer() const;
  void setCurServer(int sec);
  /// "" for an unknown one.
  std::string getSecNameById(int sec) const;

  /// A row of "Loading" for the player who comes in now; newcomers have one of their own.
  std::string randomLoadingView(const Value& player) const;

  /// Who played here last. The device's own server knows it, too, when these notes are lost.
  std::string lastAccount() const;
  void rememberAccount(std::string_view account);
  /// The same player as he is called by now, as far as that is known.
  std::string lastName() const { return _nickname.empty() ? lastAccount() : _nickname; }
  void logOut();

 private:
  void take(const Value& answer);

  std::string _uid, _ticket, _account, _nickname, _announce;
  std::int64_t _nextOpenServer = 0;
  std::vector<ServerInfo> _servers;
  ChannelInfo _channel;
  int _chosen = 0;
};

}  // namespace qel
