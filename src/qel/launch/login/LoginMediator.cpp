#include "qel/launch/login/LoginMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/AlertView.h"
#include "qel/base/StatisticSystem.h"
#include "qel/launch/api.h"

namespace qel {

namespace {

/// A name for somebody who has none yet, so that a single tap is enough.
std::string suggestedName(World& world) {
  std::string name;
  for (const char* table : {"NameFirst", "NameLast"}) {
    const auto& ids = world.config().getKeysOfTable(table);
    if (ids.empty()) continue;
    const auto& id = ids[static_cast<std::size_t>(world.random().random(static_cast<int>(ids.size())) - 1)];
    name += world.config().getDataByNameIdAndKey(table, id, table).text();
  }
  return name;
}

}  // namespace

void LoginMediator::enterWithData() {
  onTap("main.account.login_btn", &LoginMediator::onClickLogin);
  onTap("main.server.enter_btn", &LoginMediator::onClickEnterGame);
  onTap("main.server.server_btn", [this] { push(kServerListView); });
  onTap("button.btn_announce", [this] { showAnnounce(true); });
  onTap("button.btn_switch", &LoginMediator::onClickSwitchAccount);
  onTap("main.problem.again_btn", &LoginMediator::findLoginRoot);
  setText(
      "Text_version",
      text("LOGIN_VERSION",
           Value::map({{"version", client().assetVersion() == 0 ? Value("dev") : Value(client().assetVersion())}})));
  get<StatisticSystem>().send("login_enter_login_view", "loginflow");
  findLoginRoot();
}

void LoginMediator::busy(std::string_view what) {
  for (const char* panel : {"account", "server", "problem", "busy"})
    child(std::string("main.") + panel).setVisible(panel == what);
  child("button").setVisible(what == "server");
}

void LoginMediator::say(const std::string& problem) {
  setText("main.problem.text", problem);
  busy("problem");
}

void LoginMediator::findLoginRoot() {
  busy("busy");
  _login.vmsRequest(bind([this](const std::string& problem) { problem.empty() ? askForAccount() : say(problem); }));
}

void LoginMediator::askForAccount() {
  const std::string last = _login.lastAccount();
  if (!last.empty() && !_login.asksPassword()) return login(last, "");
  busy("account");
  child("main.account.password_input").setVisible(_login.asksPassword());
  view().child<EditBox>("main.account.account_input").setText(last.empty() ? suggestedName(world()) : last);
}

void LoginMediator::onClickLogin() {
  const std::string account = view().child<EditBox>("main.account.account_input").text();
  if (account.empty()) return showTip(text("LOGIN_ACCOUNT_EMPTY_TIP"));
  login(account, view().child<EditBox>("main.account.password_input").text());
}

void LoginMediator::login(const std::string& account, const std::string& password) {
  _account = account;
  busy("busy");
  _login.requestLogin(account, password, bind([this](const std::string& problem) {
                        if (problem.empty()) return onLoginSucc();
                        showTip(problem, 3);
                        _login.rememberAccount("");  // so that the next try asks again
                        askForAccount();
                      }));
}

void LoginMediator::onLoginSucc() {
  _login.rememberAccount(_account);
  busy("server");
  refreshServer();
  showAnnounce(false);
}

void LoginMediator::refreshServer() {
  const ServerInfo* server = _login.getCurServer();
  setText("main.server.account_text", text("Login_Welcome", Value::map({{"name", _account}})));
  setText("main.server.server_btn", server ? server->name : text("Login_NoSever"));
}

void LoginMediator::onClickEnterGame() {
  const ServerInfo* server = _login.getCurServer();
  if (_entering) return;
  if (!server) return showTip(text("Login_NoSever"));
  if (server->state == ServerState::kGray)
    return popup(kAlertView, {.title = text("Login_UI6"), .content = text("LOGIN_WEIHU"), .sureBtn = true});
  if (const std::string reason = _entry.refusal(*server); !reason.empty()) return showTip(reason, 2);
  _entering = true;
  _entry.enter(*server, bind([this] { _entering = false; }));
}

void LoginMediator::showAnnounce(bool askedFor) {
  if (!_login.getAnnounce().empty()) return popup(kServerAnnounceView);
  if (askedFor) showTip(text("Login_NoAnnounce"));
}

void LoginMediator::onClickSwitchAccount() {
  _login.logOut();
  _login.rememberAccount("");
  askForAccount();
}

}  // namespace qel
