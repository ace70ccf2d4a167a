/*
 * Answers the HTTP requests a client makes before it joins the game: login, version and update,
 * announcement, and file downloads. answer() sends POST /login to login() and passes other paths
 * to answerGet(), which replies at once from the settings, the disk or the account names. The
 * constructor lists and hashes the update files a single time and stores the finished /version
 * answer for clients of this edition. The `onDevice` setting changes both halves: /version then
 * lists recent account names, and login skips the password and also accepts a player's present
 * name.
 */
#include "server/core/LoginService.h"

#include <filesystem>
#include <stdexcept>

#include "common/Digest.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "common/Number.h"
#include "common/Utf8.h"
#include "protocol/Login.h"

namespace qel {

namespace {

// Both login paths refuse with this same text.
constexpr const char* kWrongPassword = "Wrong account or password";
constexpr int kNamesOnDevice = 8;

HttpAnswer json(const Value& content, int status = 200) {
  HttpAnswer answer;
  answer.status = status;
  answer.body = writeJson(content);
  return answer;
}

// The body is {"error": text}, so a client reads the reason in the same place for each refusal.
HttpAnswer refuse(int status, std::string_view error) { return json(Value::map({{"error", error}}), status); }

/// "http://host/login?x=1" and "/login?x=1" both give "/login".
std::string_view pathOf(std::string_view url) {
  if (const std::size_t host = url.find("://"); host != std::string_view::npos) {
    const std::size_t slash = url.find('/', host + 3);
    url = slash == std::string_view::npos ? "/" : url.substr(slash);
  }
  return url.substr(0, url.find_first_of("?#"));
}

/// The value of a parameter in the URL: "7" for "version" in "/version?version=7&edition=2".
std::string_view paramOf(std::string_view url, std::string_view name) {
  // The fragment goes first, so that it can't end up in the last value.
  url = url.substr(0, url.find('#'));
  // Each round cuts off everything up to the mark, so the next '&' found is the one behind the
  // current parameter. For "edition" in "/version?version=7&edition=2", the first round sees
  // "version=7", the second "edition=2". The first match wins, and values are returned as sent,
  // without decoding %XX.
  for (std::size_t mark = url.find('?'); mark != std::string_view::npos; mark = url.find('&')) {
    url.remove_prefix(mark + 1);
    const std::string_view one = url.substr(0, url.find('&'));
    const std::size_t equals = one.find('=');
    if (equals != std::string_view::npos && one.substr(0, equals) == name) return one.substr(equals + 1);
  }
  return {};
}

/// Why a client of another edition can't play here; empty for one of this edition. Earlier clients have no text for it,
/// so they get it from here.
std::string whyRefused(std::string_view url) {
  // A missing or unreadable edition counts as 0, so such a client is treated like one with an
  // earlier edition.
  const double edition = parseNumber(paramOf(url, "edition")).value_or(0);
  if (edition == kEdition) return {};
  if (edition > kEdition)
    return "This theatre still plays an earlier Lampside than yours. Please come back when it has caught up.";
  return "This theatre plays a newer Lampside than yours. Get it from whoever gave you yours, and come back: what you "
         "own waits here.";
}

// Goes out with status 200, because a name that isn't taken is an answer and not a refusal.
HttpAnswer newName() { return json(Value::map({{"isNew", true}})); }

// A role id begins with its account's number: "12_1" belongs to account 12. Without a '_' the
// whole text is taken.
std::int64_t accountIn(const std::string& role) { return Value(role.substr(0, role.find('_'))).integer(); }

/// Whether a client can ask for a file, such as "text/en/mail.json". No step of the path may lead up.
bool isSafePath(std::string_view name) {
  // Checks "text", "en" and "mail.json" in turn. An empty path passes, so callers must still make
  // sure that it leads to a file.
  while (!name.empty()) {
    const std::size_t slash = name.find('/');
    if (!isSafeFileName(name.substr(0, slash))) return false;
    name = slash == std::string_view::npos ? std::string_view() : name.substr(slash + 1);
  }
  return true;
}

/// The name, size and hash of every file below the folder. Files that no client could fetch are left out, such as an
/// editor's "mail.json~", because no client would ever have the whole set.
Value listAssets(const std::string& folder) {
  Value files = Value::list();
  std::error_code error;
  // Because `error` is passed, a folder that doesn't exist gives an empty list instead of an
  // exception, and updateOf() turns that into a warning.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
    const std::string name = std::filesystem::relative(entry.path(), folder).generic_string();
    const auto content = isSafePath(name) ? readFile(entry.path()) : std::nullopt;
    if (!content) continue;
    // A broken table stops the server from starting, since the constructor lets this exception
    // through. Otherwise clients would download it first and fail later.
    if (entry.path().extension() == ".json")
      if (const JsonResult read = parseJson(*content); !read)
        throw std::runtime_error(entry.path().string() + " can't be offered: " + read.error);
    // Size and hash describe the content at startup, while file() hands out whatever is on the
    // disk at the time. Files changed in between no longer match the list until the server starts
    // again.
    files.push(Value::map(
        {{"name", name}, {"size", static_cast<std::int64_t>(content->size())}, {"sha256", sha256(*content)}}));
  }
  return files;
}

/// What clients are told of the update; null when there is none.
Value updateOf(const ServerSettings& settings) {
  if (settings.assetVersion == 0 || settings.files.empty()) return {};
  // This is the folder that "/files/assets" in the address below leads to, since file() looks up
  // what follows "/files/" in `files`. Change both together.
  const std::string assets = settings.files + "/assets";
  const Value files = listAssets(assets);
  if (files.empty()) {
    // Clients with another version can't play here then, because there is nothing that they could fetch.
    Log("server").warn("Version {} can't be fetched from here: there is nothing in {}", settings.assetVersion, assets);
    return {};
  }
  requireOurEdition(assets);
  return Value::map({{"version", settings.assetVersion},
                     {"edition", kEdition},
                     // The game server takes this version alone.
                     {"force", true},
                     {"address", settings.address + "/files/assets"},
                     {"files", files}});
}

}  // namespace

LoginService::LoginService(Accounts& accounts, const ServerSettings& settings)
    : _accounts(accounts), _settings(settings) {
  // serverInfo() reads `_settings`, which is initialised by now. A closed server's notice
  // therefore gets into the stored answer too, beside the update.
  Value data = serverInfo("");
  if (const Value update = updateOf(settings); !update.isNull()) data.set("update", update);
  _versionForOurs = json(Value::map({{"data", data}}));
}

void LoginService::answer(const HttpRequest& request, const Answered& answered) {
  const std::string_view path = pathOf(request.url);
  if (path == "/login" && request.method == "POST") return login(request, answered);
  // Without this line a GET for /login would reach answerGet() and be told that nothing is here.
  if (path == "/login") return answered(refuse(405, "Log in with POST"));
  answered(request.method == "GET" ? answerGet(request.url) : refuse(405, "Only GET works here"));
}

HttpAnswer LoginService::answerGet(std::string_view url) const {
  constexpr std::string_view kFiles = "/files/";
  const std::string_view path = pathOf(url);
  // Gets the whole URL, because the edition stands in the query that pathOf() cuts off.
  if (path == "/version") return version(url);
  if (path == "/announce") return announce();
  if (path.starts_with(kFiles)) return file(path.substr(kFiles.size()));
  return refuse(404, "There is nothing here");
}

HttpAnswer LoginService::version(std::string_view url) const {
  const std::string refusal = whyRefused(url);
  if (refusal.empty() && !_settings.onDevice) return _versionForOurs;
  // Offers no update: earlier programs would fetch what they can't play, and on the player's own device there is none.
  Value data = serverInfo(refusal);
  if (_settings.onDevice) {
    Value players = Value::list();
    for (const std::string& name : _accounts.lastNames(kNamesOnDevice)) players.push(name);
    data.set("players", players);
  }
  return json(Value::map({{"data", data}}));
}

Value LoginService::serverInfo(const std::string& refusal) const {
  Value data = Value::map(
      {{"webApiRoot", _settings.address}, {"version", _settings.assetVersion}, {"password", !_settings.onDevice}});
  // There is room for one text only, and a closed server matters more than a wrong edition. When
  // both are empty, "maintain" is left out.
  const std::string& shut = _settings.closed.empty() ? refusal : _settings.closed;
  if (!shut.empty()) data.set("maintain", shut);
  return data;
}

void LoginService::login(const HttpRequest& request, const Answered& answered) {
  const JsonResult asked = parseJson(request.body, kMessageLimits);
  if (!asked) return answered(refuse(400, asked.error));
  const std::string account = asked.value["account"].text();
  const bool onlyKnown = asked.value["onlyKnown"].boolean();
  // Stands before both ways to log in, so a closed server hands out no ticket and creates no
  // account.
  if (!_settings.closed.empty()) return answered(refuse(503, _settings.closed));
  if (_settings.onDevice) return answered(loginOnDevice(account, onlyKnown));
  // The result may come after this method has returned, so `answered` and the address are copied
  // instead of referring to the request. `this` must still exist by then.
  _accounts.login({account, asked.value["password"].text(), request.from, request.waits, onlyKnown},
                  [this, answered, from = request.from](Accounts::LoginResult result, const Accounts::Login& login) {
                    const auto turnAway = [&](int status, std::string_view why) {
                      Log("server").warn("A login from {} was refused: {}", from.empty() ? "this machine" : from, why);
                      answered(refuse(status, why));
                    };
                    // Each case has to call `answered` once, or the request stays without an
                    // answer. There is no default, so a new LoginResult needs a case here.
                    switch (result) {
                      case Accounts::LoginResult::kLoggedIn:
                        return answered(loginAnswer(login));
                      case Accounts::LoginResult::kUnknown:
                        return answered(newName());
                      case Accounts::LoginResult::kWrongPassword:
                        return turnAway(403, kWrongPassword);
                      case Accounts::LoginResult::kQueueFull:
                        return turnAway(429, "Many are at the door. Try again in a moment");
                      case Accounts::LoginResult::kTooManyNewAccounts:
                        return turnAway(409, "Your address has made many new accounts today");
                      case Accounts::LoginResult::kServerError:
                        return answered(refuse(500, "Something went wrong backstage"));
                    }
                  });
}

/// The account for a name that was typed at the login, which may be the player's new name instead of the account's.
std::string LoginService::accountOf(const std::string& name) const {
  // An existing account name comes before any player's present name, so nobody can take over
  // another's login by renaming. If account "anna" now plays as "Bea", typing "bea" finds no such
  // account, matches the role regardless of case and returns "anna". A name that matches nothing
  // comes back unchanged.
  if (!_names || !_accounts.isFree(name)) return name;
  for (const auto& [role, called] : _names())
    if (inSmallLetters(called.view()) == inSmallLetters(name))
      if (const std::string account = _accounts.name(accountIn(role)); !account.empty()) return account;
  return name;
}

/// The client runs in this process and must survive whatever the disk does.
HttpAnswer LoginService::loginOnDevice(const std::string& name, bool onlyKnown) {
  try {
    const std::string account = accountOf(name);
    // Asks about the resolved account, so a player's present name doesn't pass for a new one.
    if (onlyKnown && _accounts.isFree(account)) return newName();
    const auto login = _accounts.loginOnDevice(account);
    return login ? loginAnswer(*login) : refuse(403, kWrongPassword);
  } catch (const DatabaseError& error) {
    Log("server").error("{}", error.what());
    // 507 tells the client that storage is full, which the player can mend; other database errors
    // give 500.
    return refuse(error.reason == DatabaseError::kFull ? 507 : 500, error.what());
  }
}

HttpAnswer LoginService::loginAnswer(const Accounts::Login& login) const {
  std::string nickname;
  // The nickname stays empty without a source of names or a role. If an account has several roles,
  // the last one listed counts.
  if (_names)
    for (const auto& [role, called] : _names())
      if (accountIn(role) == login.id) nickname = called.text();
  // The server list has this one entry, taken from the settings.
  const Value ours = Value::map({{"recommend", 1},
                                 {"sec", _settings.id},
                                 {"ip", _settings.host},
                                 {"port", _settings.port},
                                 {"name", _settings.name},
                                 {"state", static_cast<int>(ServerState::kGreen)},
                                 {"onlineFull", 0},
                                 {"version", _settings.assetVersion}});
  return json(Value::map({{"uid", login.id},
                          {"account", _accounts.name(login.id)},
                          {"nickname", nickname},
                          {"ticket", login.ticket},
                          {"sec_list", Value::list({ours})},
                          {"nextOpenServerTs", 0},
                          {"channel", Value::map()}}));
}

HttpAnswer LoginService::announce() const { return json(Value::map({{"announce", _settings.announcement}})); }

HttpAnswer LoginService::file(std::string_view name) const {
  if (_settings.files.empty()) return refuse(404, "There are no files here");
  const std::string path = _settings.files + "/" + std::string(name);
  std::error_code error;
  // The path is checked before the disk is touched. Folders and the empty name of "/files/" fail
  // the second test, and with `error` a failed lookup becomes a 404 instead of an exception.
  if (!isSafePath(name) || !std::filesystem::is_regular_file(path, error)) return refuse(404, "There is no such file");
  // Only the path is passed on and the body stays empty, so the content isn't loaded here.
  return {.status = 200, .contentType = "application/octet-stream", .file = path};
}

}  // namespace qel
