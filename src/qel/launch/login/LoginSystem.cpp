#include "qel/launch/login/LoginSystem.h"

#include "common/Json.h"
#include "common/Log.h"
#include "engine/net/Network.h"
#include "qel/launch/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

const Log kLog("login");
constexpr const char* kLastAccount = "lastLoginAccount";
constexpr const char* kLastServer = "lastLoginServer";

}  // namespace

void LoginSystem::ask(std::string method, const std::string& url, std::string body,
                      std::function<void(const Value&)> answered, Done failed) {
  HttpRequest request;
  request.method = std::move(method);
  request.url = url;
  request.body = std::move(body);
  request.maxBytes = 1u << 20;
  _request = client().network().request(std::move(request), [this, url, answered = std::move(answered),
                                                             failed = std::move(failed)](const HttpAnswer& answer) {
    const JsonResult read = parseJson(answer.body);
    if (answer.ok() && read && read.value.isMap()) return answered(read.value);
    // The address alone goes into the log: bodies may hold what is nobody's business.
    kLog.warn("{}: status {}, {}", url, answer.status, answer.error.empty() ? read.error : answer.error);
    failed(text(answer.status == 0     ? "Login_NoConnection"
                : answer.status == 403 ? "Login_WrongPassword"
                                       : "Login_BadAnswer"));
  });
}

void LoginSystem::vmsRequest(Done done) {
  const int version = client().assetVersion();
  const std::string name = version == 0 ? "dev" : std::to_string(version);
  ask(
      "GET", client().versionService() + "/version?version=" + name, {},
      [this, done](const Value& answer) {
        _root = answer["data"]["webApiRoot"].text();
        _asksPassword = !answer["data"].contains("password") || answer["data"].has("password");
        done(_root.empty() ? text("Login_BadAnswer") : "");
      },
      done);
}

void LoginSystem::requestLogin(const std::string& account, const std::string& password, Done done) {
  ask(
      "POST", _root + "/login", writeJson(Value::map({{"account", account}, {"password", password}})),
      [this, done](const Value& answer) {
        const std::string ticket = answer["ticket"].text(), uid = answer["uid"].text();
        if (ticket.empty() || uid.empty()) return done(text("Login_BadAnswer"));
        _ticket = ticket;
        _uid = uid;
        _nextOpenServer = answer["nextOpenServerTs"].integer();
        _servers = readFields<std::vector<ServerInfo>>(answer["sec_list"]);
        _chosen = client().storage().integer(kLastServer);
        requestAnnounce([this, done](const std::string&) {  // without an announcement the game goes on
          dispatch(EVT_REQUEST_LOGIN_SUCC);
          done("");
        });
      },
      done);
}

void LoginSystem::requestAnnounce(Done done) {
  ask(
      "GET", _root + "/announce?openId=" + _uid, {},
      [this, done](const Value& answer) {
        _announce = answer["announce"].text();
        done("");
      },
      done);
}

const ServerInfo* LoginSystem::getCurServer() const {
  const ServerInfo* best = nullptr;
  for (const ServerInfo& server : _servers) {
    if (server.sec == _chosen) return &server;
    if (!best || (server.recommend && !best->recommend)) best = &server;
  }
  return best;
}

void LoginSystem::setCurServer(int sec) {
  _chosen = sec;
  client().storage().set(kLastServer, sec);
}

std::string LoginSystem::getSecNameById(int sec) const {
  for (const ServerInfo& server : _servers)
    if (server.sec == sec) return server.name;
  return {};
}

std::string LoginSystem::lastAccount() const { return client().storage().text(kLastAccount); }

void LoginSystem::rememberAccount(std::string_view account) { client().storage().set(kLastAccount, account); }

void LoginSystem::logOut() {
  _request.disconnect();
  _ticket.clear();
  _uid.clear();
  _servers.clear();
}

}  // namespace qel
