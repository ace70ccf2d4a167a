/*
 * Asks the login service for a login and an announcement, and keeps what the answers say for the
 * screens to read. The ticket decides everything: an answer with an unusable uid loses its ticket,
 * and without one nobody counts as logged in. A login is reported as done only after the
 * announcement was asked for, which needs the uid. Choices are stored under keys that carry the
 * server's address, and plain keys serve as a fallback.
 */
#include "qel/launch/login/LoginSystem.h"

#include <algorithm>

#include "common/Json.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "qel/base/LoadingView.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameupdate/VersionService.h"
#include "qel/launch/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

// Used in two ways: with the address behind it for the account that played there, and plain for a
// name that is only proposed elsewhere.
constexpr const char* kLastAccount = "lastLoginAccount";
constexpr const char* kLastServer = "lastLoginServer";
constexpr std::size_t kMostServers = 300;
constexpr int kLongestName = 24, kLongestAccount = 64;

}  // namespace

std::vector<ServerInfo> readServers(const Value& list) {
  std::vector<ServerInfo> servers;
  for (const Value& entry : list.items()) {
    ServerInfo server = readFields<ServerInfo>(entry);
    const bool known = std::ranges::any_of(servers, [&](const auto& other) { return other.sec == server.sec; });
    // Of two entries with the same number the first wins. Port 0 is let through.
    if (server.sec <= 0 || server.ip.empty() || server.port < 0 || server.port > 65535 || known) continue;
    // Relies on kGray being the lowest state and kRed the highest.
    if (server.state < ServerState::kGray || server.state > ServerState::kRed) server.state = ServerState::kGreen;
    server.name =
        server.name.empty() ? "No. " + std::to_string(server.sec) : std::string(utf8Part(server.name, 0, kLongestName));
    servers.push_back(std::move(server));
    // Only accepted servers count towards the limit; entries that were left out don't use it up.
    if (servers.size() == kMostServers) break;
  }
  return servers;
}

// The root and onlyKnown are copied into the callback, because the answer comes after this call
// has returned.
void LoginSystem::requestLogin(const Value& identity, Done done) {
  const std::string root = get<VersionService>().loginRoot();
  ask({.url = root + "/login", .method = "POST", .body = writeJson(identity)},
      [this, root, onlyKnown = identity["onlyKnown"].boolean(), done = std::move(done)](const WebAnswer& answer) {
        if (answer.status == 403) return done(text("Login_WrongPassword"));
        if (!answer.ok()) return done(problemOf(answer, root));
        readAnswer(answer.content);
        // A missing ticket is no problem only if the caller set onlyKnown and the service says the
        // name is new. The caller then sees an empty problem and must ask isLoggedIn().
        if (!isLoggedIn()) return done(onlyKnown && answer.content["isNew"].boolean() ? "" : text("Web_BadAnswer"));
        // The login succeeds even without an announcement.
        requestAnnounce([this, done](const std::string&) {
          dispatch(EVT_REQUEST_LOGIN_SUCC);
          done("");
        });
      });
}

void LoginSystem::readAnswer(const Value& answer) {
  _ticket = answer["ticket"].text();
  _uid = answer["uid"].text();
  // Role ids and addresses are made from the uid, so it may only hold plain characters.
  const bool plain = std::ranges::all_of(_uid, [](unsigned char c) { return std::isalnum(c) || c == '-'; });
  // Clearing the ticket makes the whole login fail. "a-17" passes, "a/17" doesn't.
  if (_uid.empty() || _uid.size() > 64 || !plain) _ticket.clear();
  if (isLoggedIn()) {
    _account = utf8Part(answer["account"].view(), 0, kLongestAccount);
    _nickname = utf8Part(answer["nickname"].view(), 0, kLongestName);
  }
  _nextOpenServer = answer["nextOpenServerTs"].integer();
  _servers = readServers(answer["sec_list"]);
  _channel = readFields<ChannelInfo>(answer["channel"]);
  const LocalStorage& storage = client().storage();
  // Earlier programs kept the choice under the plain key.
  _chosen = storage.integer(keyWithAddress(kLastServer), storage.integer(kLastServer));
  // The picture is fetched only when it replaces the game's logo. The login screen hears of it by
  // event, as the download may end after the login.
  if (!_channel.logo.show && isWebAddress(_channel.logo.content))
    get<Downloader>().fetchOnce(_channel.logo.content, "loginLogo",
                                bind([this](const std::string& path) { dispatch(EVT_DOWNLOAD_LOGO_SUCC, {path}); }));
}

void LoginSystem::requestAnnounce(Done done) {
  const std::string root = get<VersionService>().loginRoot();
  // The uid goes into the address unescaped, which relies on the check in readAnswer(). After a
  // failure the earlier announcement stays.
  ask({.url = root + "/announce?openId=" + _uid}, [this, root, done = std::move(done)](const WebAnswer& answer) {
    if (answer.ok()) _announce = answer.content["announce"].text();
    done(answer.ok() ? "" : problemOf(answer, root));
  });
}

// The chosen server comes first, then the first recommended one, then the first of the list. With
// servers 1, 2 and 3, of which 2 and 3 are recommended, and 9 chosen, the result is 2. _chosen
// stays 9, so that server is taken again once it is listed.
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
  client().storage().set(keyWithAddress(kLastServer), sec);
}

std::string LoginSystem::getSecNameById(int sec) const {
  for (const ServerInfo& server : _servers)
    if (server.sec == sec) return server.name;
  return {};
}

std::string LoginSystem::randomLoadingView(const Value& player) const {
  const bool knowsSouls = player["level"].integer() >= SystemKeeper(world()).getUnlockLevel("Hero_Soul");
  // Until the first chapter is won, the tips are only about fights, except for newcomers.
  const bool begins = !player["stages"]["M01"]["points"]["M01P08"]["isPass"].boolean();
  if (begins && !player.has("isNew")) return "Loading_Prompter";
  Value fitting = Value::list();
  for (const std::string& id : world().config().getKeysOfTable("Loading")) {
    const auto screen = world().config().row<"Loading">(id);
    const std::string type = screen["Type"].text();
    if (screen["FromLevel"].integer() > player["level"].integer(1) || screen["OneFight"].present()) continue;
    // Newcomers get only the rows made for them, and others get the rest, without HEROSOUL until
    // their level unlocks it.
    if ((type == "GUIDENEWBEE") == player.has("isNew") && (type != "HEROSOUL" || knowsSouls)) fitting.push(id);
  }
  return fitting.empty() ? Loading().screen : randomLoadingScreen(world(), fitting);
}

std::string LoginSystem::keyWithAddress(std::string_view key) const {
  return std::string(key) + "@" + client().versionService();
}

std::string LoginSystem::lastAccountHere() const {
  const LocalStorage& storage = client().storage();
  const std::vector<std::string>& players = get<VersionService>().players();
  const std::string noted = storage.text(keyWithAddress(kLastAccount));
  // Without a note for this address, the name under the plain key counts only if this server knows
  // it. With players "Ann" and "Bob", a plain "Bob" gives "Bob", and a plain "Cid" gives "Ann".
  if (!noted.empty() || players.empty()) return noted;
  // Earlier programs kept the account under the plain key.
  const auto earlier = std::ranges::find(players, storage.text(kLastAccount));
  return earlier == players.end() ? players.front() : *earlier;
}

std::string LoginSystem::lastAccount() const {
  return hasPlayedHere() ? lastAccountHere() : client().storage().text(kLastAccount);
}

void LoginSystem::rememberAccount(std::string_view account) {
  client().storage().set(keyWithAddress(kLastAccount), account);
}

void LoginSystem::proposeElsewhere(std::string_view name) { client().storage().set(kLastAccount, name); }

void LoginSystem::logOut() {
  // Stops first, so that a late answer can't bring the ticket back. Clearing the list ends all
  // pointers from getCurServer().
  stopAsking();
  _ticket.clear();
  _uid.clear();
  _servers.clear();
}

}  // namespace qel
