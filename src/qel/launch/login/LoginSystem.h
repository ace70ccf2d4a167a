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
  // The number of the server.
  int sec = 0;
  std::string name, ip;
  int port = 0;
  ServerState state = ServerState::kGreen;
  // 1 when nobody else can enter.
  int onlineFull = 0;
  // The version of the data files with which the server plays, or one for each platform; 0 for any.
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
  /// What an authority wants to be read on the login screen: up to four lines, with the keys "1" to "4".
  struct Approval {
    bool show = false;
    Value content;
    FIELDS(show, content)
  };
  // When `show` is false, the picture at the address in `content` takes the place of the game's own logo.
  Part logo;
  Part userAgreement;
  Approval approval;
  FIELDS(logo, userAgreement, approval)
};

/// Reads a list of servers that may come from anywhere: servers without a usable address are left out, long names are
/// cut, and the list ends after some hundred.
std::vector<ServerInfo> readServers(const Value& list);

/// Who plays and on which server: talks to the login service, and remembers the choices on this device.
class LoginSystem : public WebService {
 public:
  using WebService::WebService;
  /// `problem` says in words for the player what went wrong; empty when all went well.
  using Done = std::function<void(const std::string& problem)>;

  /// `identity` is {account, password}, or what the publisher's accounts gave. With `onlyKnown` in it no account is
  /// made for a new name: `done` tells of no problem, but isLoggedIn() is false.
  void requestLogin(const Value& identity, Done done);
  void requestAnnounce(Done done);
  /// Stops waiting for an answer; the callback for it never runs.
  void cancel() { stopAsking(); }

  bool isLoggedIn() const { return !_ticket.empty(); }
  const std::string& getUid() const { return _uid; }
  /// The account's name as the login service writes it; empty when the service doesn't say.
  const std::string& getAccount() const { return _account; }
  const std::string& getTicket() const { return _ticket; }
  /// Server time in seconds at which the next server opens; 0 for none.
  std::int64_t getNextOpenServerTs() const { return _nextOpenServer; }
  const std::string& getAnnounce() const { return _announce; }
  const ChannelInfo& getChannelLoginInfo() const { return _channel; }

  const std::vector<ServerInfo>& getServers() const { return _servers; }
  /// The server that was chosen last, or the recommended one; null when there is no server.
  const ServerInfo* getCurServer() const;
  void setCurServer(int sec);
  /// Empty for an unknown server.
  std::string getSecNameById(int sec) const;

  /// Picks a row of "Loading" that fits how far the player is. Newcomers have rows of their own.
  std::string randomLoadingView(const Value& player) const;

  /// The account that played last on this device and this server; empty for none. When the device's notes are lost, its
  /// own server still knows it.
  std::string lastAccountHere() const;
  bool hasPlayedHere() const { return !lastAccountHere().empty(); }
  /// The account that played last on this device and this server. For somebody who is new on this server it is the last
  /// name that was typed on another one, which is only a proposal.
  std::string lastAccount() const;
  void rememberAccount(std::string_view account);
  void proposeElsewhere(std::string_view name);
  /// The present name of the player with that account; the account itself while the name is not known.
  std::string lastName() const { return _nickname.empty() ? lastAccount() : _nickname; }
  void logOut();

  /// A key in local storage with the server's address behind it, for a note that says nothing about other servers.
  std::string keyWithAddress(std::string_view key) const;

 private:
  void readAnswer(const Value& answer);

  std::string _uid, _ticket, _account, _nickname, _announce;
  std::int64_t _nextOpenServer = 0;
  std::vector<ServerInfo> _servers;
  ChannelInfo _channel;
  // The number of the server that was chosen last.
  int _chosen = 0;
};

}  // namespace qel
