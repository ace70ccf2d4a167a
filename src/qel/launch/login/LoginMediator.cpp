/*
 * Leads the player through a chain of cards, one visible at a time: find the login service, get an
 * account, log in, then choose a server and enter it. Each step that waits shows the busy card,
 * and its answer picks the next card. An SDK that names a source takes the place of the account
 * card; its answers come as events and join the same login() path. The identity of the latest
 * login is kept, so the login can be repeated when a server opens or when the game server refuses
 * the player as not logged in.
 */
#include "qel/launch/login/LoginMediator.h"

#include "common/Utf8.h"
#include "engine/Device.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Place.h"
#include "engine/Stage.h"
#include "engine/TapMemory.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/ResultCode.h"
#include "qel/base/AlertView.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameplay/setting/model/PlayerName.h"
#include "qel/gameplay/setting/model/RandomName.h"
#include "qel/gameupdate/GameUpdater.h"
#include "qel/launch/api.h"
#include "qel/launch/login/EntryRules.h"
#include "qel/launch/login/ServerLamp.h"
#include "qel/utils/LocalStorage.h"
#include "qel/utils/Movements.h"

namespace qel {

namespace {

constexpr const char* kAgreement = "loginAgreement";
// A new start was to bring it.
constexpr const char* kAskedVersion = "askedAssetVersion";
// Seconds until a wait can be stopped.
constexpr float kLongWait = 2.5f;
constexpr int kLongestLine = 80;
// Seconds: what comes up under one waits so long.
constexpr float kDoubleTap = 0.6f;
// Seconds until somebody whose clock is ahead asks again.
constexpr float kLateDoor = 30;

}  // namespace

void LoginMediator::enterWithData() {
  onTap("main.account.login_btn", &LoginMediator::onClickLogin);
  onTap("main.server.enter_btn", &LoginMediator::onClickEnterGame);
  onTap("main.server.server_btn", [this] {
    get<StatisticSystem>().send("select_server", "clickpoint");
    push(kServerListView);
  });
  // There may be news since the login.
  onTap("button.btn_announce",
        [this] { _login.requestAnnounce(bind([this](const std::string&) { showAnnounce(true); })); });
  onTap("button.btn_switch", &LoginMediator::onClickSwitchAccount);
  onTap("button.btn_rules", [this] { push(kLoginAgreementView); });
  onTap("main.problem.again_btn", &LoginMediator::findLoginRoot);
  // The action is moved out of _stop before it runs, so a second tap finds nothing to do, and the
  // action may start a new wait without losing the new _stop.
  onTap("main.busy.stop_btn", [this] {
    if (_stop) std::exchange(_stop, {})();
  });
  auto& name = view().child<EditBox>("main.account.account_input");
  tellInputLimits(*this, name);
  makeRoomForWriters(*this, name);
  for (const char* field : {"main.account.account_input", "main.account.password_input"})
    keep(view().child<EditBox>(field).events().connect([this](EditBox::Event event) {
      if (event == EditBox::Event::Return) onClickLogin();
    }));
  auto& agreement = view().child<CheckBox>("main.server.agreement");
  keep(agreement.changed().connect([this](bool on) { client().storage().set(kAgreement, on); }));

  // Logging in and switching accounts both end here. These handlers have to be in place before
  // askForAccount() calls the SDK below, since its answer comes as an event and not through a
  // callback.
  const auto sdkAnswered = [this](const SdkResult& result) {
    if (result.succeeded()) login(_sdk.getGlobalData());
  };
  mapEvent<SdkResult>(EVT_LOGIN, sdkAnswered);
  mapEvent<SdkResult>(EVT_SWITCH_ACCOUNT, sdkAnswered);
  mapEvent<LogoDownloaded>(EVT_DOWNLOAD_LOGO_SUCC, [this](const LogoDownloaded& logo) {
    view().child<Sprite>("channel_logo").setPicture(downloadedPicture(logo.path));
  });

  const int version = client().assetVersion();
  setText("Text_version",
          text("LOGIN_VERSION", Value::map({{"version", version == 0 ? Value("dev") : Value(version)}})));
  get<StatisticSystem>().send("login_enter_login_view", "loginflow");
  addCompany();
  // A problem that is already known is shown instead of searching again. A login root that is
  // already known skips the search.
  if (!_version.problem().empty()) return say(_version.problem());
  _version.loginRoot().empty() ? findLoginRoot() : askForAccount();
}

/// Our lead and his friends stand on the podium, and answer a tap.
void LoginMediator::addCompany() {
  struct Part {
    const char* hero;
    // From the middle of the podium.
    Vec2 place;
    float scale;
  };
  static constexpr Part kCompany[] = {{"H002", {-168, 26}, 1.1f}, {"H003", {165, 22}, 1.05f}, {"H001", {0, 0}, 1.6f}};
  Place& place = view().child<Place>("backgroundBG");
  for (const Part& part : kCompany) {
    Figure& figure = place.make<Figure>(part.hero, part.scale);
    figure.setPosition(place.podium() + part.place);
    figure.play("stand", true);
    // The area that takes taps is a node of its own, centred on the figure. Its width grows with
    // the scale: at 1.6 it is 176 wide.
    Node& area = place.make<Node>();
    area.setSize({110 * part.scale, figure.height()}).setAnchor({0.5f, 0}).setPosition(figure.position());
    onTap(area, [&figure] { figure.play("win"); });
  }
}

void LoginMediator::didFinishLaunching() {
  qel::adjustLayout(view());
  Movements::dropIn(child("title"));
  Movements::dropIn(child("main"), 0.1f);
}

// Every change of card drops the timer that reveals the stop button. Otherwise the timer of an
// earlier wait could bring up the button of a later one too soon.
void LoginMediator::show(std::string_view card) {
  _stopOffer.disconnect();
  for (const char* each : {"account", "server", "problem", "busy"})
    child(std::string("main.") + each).setVisible(card == each);
  for (const char* button : {"btn_announce", "btn_switch"})
    child(std::string("button.") + button).setVisible(card == "server");
  // Both ways in lie at one place, and nobody regrets to come in.
  if (card == "server") TapMemory::of(client().stage()).forget();
}

// The card is shown first because show() disconnects the old timer; the new one must be started
// after that. The button is hidden again each time, since an earlier wait may have left it
// visible.
void LoginMediator::wait(std::string_view reason, std::function<void()> stop) {
  show("busy");
  setText("main.busy.text", text(reason));
  child("main.busy.stop_btn").setVisible(false);
  _stop = std::move(stop);
  _stopOffer =
      client().stage().scheduler().after(kLongWait, bind([this] { child("main.busy.stop_btn").setVisible(true); }));
}

// The button on this card calls findLoginRoot(), so another try starts with the search for the
// login service, whichever step failed.
void LoginMediator::say(const std::string& problem) {
  setText("main.problem.text", problem);
  show("problem");
}

void LoginMediator::findLoginRoot() {
  wait("Login_Busy", [this] {
    // Cancelled before the card changes, so that a late answer doesn't replace the problem card.
    _version.cancel();
    say(text("Login_Stopped"));
  });
  _version.vmsRequest(bind([this] { _version.problem().empty() ? askForAccount() : say(_version.problem()); }));
}

// There are three ways on: the SDK asks for the account itself, a remembered account that needs no
// password logs in at once, or the account card comes up. A device without a remembered account
// gets a random name as a proposal.
void LoginMediator::askForAccount() {
  if (!_sdk.getSdkSource().empty()) {
    wait("Login_Busy", [this] { say(text("Login_Stopped")); });
    get<StatisticSystem>().send("login_sdk_login", "loginflow");
    return _sdk.login();
  }
  _account = _login.lastAccount();
  if (!_account.empty() && !_version.asksPassword()) return login(Value::map({{"account", _account}}));
  if (_account.empty()) _account = randomName(world(), true);
  showAccount();
}

// The field is filled from _account, so a caller that wants another name there must set _account
// first.
void LoginMediator::showAccount() {
  show("account");
  child("main.account.password_input").setVisible(_version.asksPassword());
  view().child<EditBox>("main.account.account_input").setText(_account);
}

void LoginMediator::onClickLogin() {
  get<StatisticSystem>().send("click_login", "clickpoint");
  _account = view().child<EditBox>("main.account.account_input").text();
  const std::string& password = view().child<EditBox>("main.account.password_input").text();
  if (_account.empty()) return showTip(text("LOGIN_ACCOUNT_EMPTY_TIP"));
  if (_version.asksPassword() && password.empty()) return showTip(text("Login_PasswordEmpty"));
  // The last account decides whether the service may create one. With "Ann" remembered, "Ann"
  // gives onlyKnown = false and "Anne" gives true. With none remembered, it is true only where no
  // password is asked for.
  const std::string last = _login.lastAccount();
  // On a device the name of the account becomes the player's, so a new one is looked at first.
  const bool onlyKnown = last.empty() ? !_version.asksPassword() : last != _account;
  login(Value::map({{"account", _account}, {"password", password}, {"onlyKnown", onlyKnown}}), kDoubleTap);
}

void LoginMediator::login(const Value& identity, float least) {
  _identity = identity;
  // The way back for both a failure and a stop. The request is cancelled first, so its callback
  // can't run after the card has changed. With an SDK there is no account card to return to, so
  // the problem card is shown.
  const auto back = [this](const std::string& problem) {
    _login.cancel();
    if (!_sdk.getSdkSource().empty()) return say(problem);
    showTip(problem, 3);
    showAccount();
  };
  wait("Login_Asking", [this, back] { back(text("Login_Stopped")); });
  get<StatisticSystem>().send("login_request_global_server", "loginflow");
  const auto answered = [this, back](const std::string& problem) {
    if (!problem.empty()) return back(problem);
    // No problem and yet no login means that onlyKnown was set and the service has no such
    // account.
    _login.isLoggedIn() ? welcome() : greetNewName();
  };
  // The earliest moment for showing the answer. With `least` at 0.6, an answer after 0.2 seconds
  // is held back for another 0.4, and one after 0.9 is shown at once. This keeps the second tap of
  // a double tap from hitting the card that comes next.
  const double calm = client().clock().seconds() + least;
  _login.requestLogin(identity, bind([this, answered, calm](const std::string& problem) {
                        const double early = calm - client().clock().seconds();
                        if (early <= 0) return answered(problem);
                        after(static_cast<float>(early), [answered, problem] { answered(problem); });
                      }));
}

// The name is checked here only where no password is asked for, because there it also becomes the
// player's name. With no earlier account on the device there is nothing it could be a misspelling
// of, so the account is made without a question.
void LoginMediator::greetNewName() {
  const std::string refused = _version.asksPassword() ? "" : refusedName(world(), _account);
  if (!refused.empty()) {
    showAccount();
    return showTip(text(refused), 3);
  }
  _login.lastAccount().empty() ? loginAsNew() : askWhetherNew();
}

void LoginMediator::loginAsNew() {
  // Changes the flag in the stored identity, so that the password typed with it goes along.
  // login() assigns its argument to _identity, so it is given a copy.
  _identity.set("onlyKnown", false);
  login(Value(_identity));
}

void LoginMediator::askWhetherNew() {
  showAccount();
  popup(kAlertView,
        {.title = text("Login_NewTitle"),
         .content = text("Login_New", Value::map({{"name", _account}})),
         .okText = text("Login_NewYes"),
         .cancelText = text("Login_NewNo"),
         .sureBtn = true,
         .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          // Any answer but OK puts the name of the last account back into the field.
          if (answer.response == AlertResponse::kOK) return loginAsNew();
          _account = _login.lastAccount();
          showAccount();
        });
}

void LoginMediator::welcome() {
  _sdk.setOpenId(_login.getUid());
  _login.rememberAccount(_account);
  // Who is asked in again is known.
  if (_identity.has("onlyKnown")) _identity.set("onlyKnown", false);
  // Only the field is emptied. _identity keeps what was typed, because loginAgain() needs it.
  view().child<EditBox>("main.account.password_input").setText("");
  show("server");
  dressForChannel();
  refreshServer();
  // A repeated login passes through here too; the exchange lets the announcement open by itself
  // only the first time.
  if (!std::exchange(_announced, true)) showAnnounce(false);
  awaitNextServer();
}

void LoginMediator::dressForChannel() {
  const ChannelInfo& channel = _login.getChannelLoginInfo();
  // The game's title and the channel's logo exclude each other. The picture itself is set by the
  // download event, which may come later than this.
  child("title").setVisible(channel.logo.show);
  child("channel_logo").setVisible(!channel.logo.show);
  std::string lines;
  for (const char* line : {"1", "2", "3", "4"})
    lines += std::string(utf8Part(channel.approval.content[line].text(), 0, kLongestLine)) + "\n";
  child("approval").setVisible(channel.approval.show);
  setText("approval", lines);
}

void LoginMediator::loginAgain(float seconds) {
  // The identity is read when the timer fires, not when it is set. Assigning _nextTry lets
  // switching accounts call the repeat off.
  _nextTry = client().stage().scheduler().after(seconds, bind([this] { login(_identity); }));
}

/// Whoever waits for an opening night is let in by itself, not all in the same second.
void LoginMediator::awaitNextServer() {
  _nextTry.disconnect();
  const std::int64_t opening = _login.getNextOpenServerTs();
  // Measured against the game server's time and computed afresh at each call, so a correction of
  // that time counts at once. With the opening at 1000 and the time at 940, 60 seconds are left.
  const auto left = [this, opening] { return static_cast<double>(opening - client().gameServer().remoteTimestamp()); };
  if (opening <= 0 || left() <= 0) {
    _opening.stop();
    // The opening time has passed but the service lists no server yet. The login is repeated after
    // 30 seconds and comes back here through welcome(), until a server is listed. With a server to
    // enter, nothing is repeated.
    if (opening > 0 && !_login.getCurServer()) loginAgain(kLateDoor);
    return;
  }
  // The login that follows the countdown brings a new server list and a new opening time, and
  // welcome() then calls this method again.
  _opening.start(client().stage().scheduler(), left, [this](double seconds) {
    if (seconds <= 0) loginAgain(static_cast<float>(world().random().random(10)));
  });
}

std::string LoginMediator::whyNoServer() const {
  const std::int64_t opening = _login.getNextOpenServerTs();
  if (opening <= 0) return text("Login_NoSever");
  return text("Login_Opens", Value::map({{"time", TimeUtil::localDate(dates::kMoment, opening)}}));
}

void LoginMediator::refreshServer() {
  // Points into the list of the login system, which the next login answer or a logout replaces, so
  // it is fetched anew each time and not kept. It runs on resuming too, which shows a choice made
  // in the server list.
  const ServerInfo* server = _login.getCurServer();
  setText("main.server.account_text",
          _account.empty() ? text("Login_WelcomeBack") : text("Login_Welcome", Value::map({{"name", _account}})));
  setText("main.server.server_btn.server_name",
          server ? text("Login_Theatre", Value::map({{"name", server->name}})) : whyNoServer());
  child("main.server.server_btn.lamp").setVisible(server != nullptr);
  if (server) showLamp(view().child<Label>("main.server.server_btn.lamp"), *server);
  refreshAgreement();
}

void LoginMediator::refreshAgreement() {
  auto& box = view().child<CheckBox>("main.server.agreement");
  box.setVisible(needsAgreement(Device::platform(), _login.getChannelLoginInfo()));
  box.setOn(client().storage().boolean(kAgreement));
}

void LoginMediator::onClickEnterGame() {
  const ServerInfo* server = _login.getCurServer();
  const auto& agreement = view().child<CheckBox>("main.server.agreement");
  // The question only looks at it.
  const std::string platform = Device::platform();
  // A hidden agreement box never blocks the entry, whatever its state.
  const EntryQuestion question{.server = server,
                               .platform = platform,
                               .assetVersion = client().assetVersion(),
                               .agreementMissing = agreement.visible() && !agreement.on()};
  // The server is dereferenced after the switch, so refuseEntry() may answer None only when there
  // is one.
  switch (refuseEntry(question)) {
    case EntryRefusal::None:
      break;
    case EntryRefusal::Agreement:
      return showTip(text("Login_Warning"), 2);
    case EntryRefusal::NoServer:
      return showTip(whyNoServer(), 2);
    case EntryRefusal::Maintenance:
      return popup(kAlertView, {.title = text("Login_UI6"), .content = text("LOGIN_WEIHU"), .sureBtn = true});
    case EntryRefusal::Full:
      return showTip(text("Game_onlineFull"), 2);
    case EntryRefusal::OtherPlatform:
      return showTip(text("LOGIN_VERSION_NO_MATCH"), 2);
    case EntryRefusal::OtherVersion:
      return onOtherVersion(versionOf(*server, Device::platform()).value_or(0));
  }
  wait("Login_Entering", [this] {
    _entry.cancel();
    show("server");
  });
  // A ticket runs out while the game stands at the door.
  _entry.enter(*server, bind([this] {
    // Logging in again fetches a new ticket and ends at the server card, where the player taps
    // once more. After any other failure the card returns directly.
    client().gameServer().link().refusal() == GS_NOT_LOGGED_IN ? login(Value(_identity)) : show("server");
  }));
}

/// The way to other files leads through a new start: with a set that is still here, or to fetch one. Where nobody has
/// it to give, the player is told once, and not sent in circles.
void LoginMediator::onOtherVersion(int version) {
  const bool here = get<GameUpdater>().hasVersion(version);
  // The note is written before the restart and read after it. Say the server plays version 12: the
  // first tap notes 12 and restarts. If 12 is still not here at the next tap, the note matches and
  // the player is told that nobody has it. Closing that message sets the note to 0, so a later tap
  // may try again.
  const bool inVain = !here && client().storage().integer(kAskedVersion) == version;
  popup(kAlertView,
        {.title = text("Login_OtherVersionTitle"),
         .content = text(here     ? "Login_EarlierVersion"
                         : inVain ? "Login_NoSuchVersion"
                                  : "Login_OtherVersion"),
         .sureBtn = true,
         .cancelBtn = !inVain},
        [this, version, here, inVain](const AlertAnswer& answer) {
          if (inVain) return client().storage().set(kAskedVersion, 0);
          if (answer.response != AlertResponse::kOK) return;
          if (here) return get<GameUpdater>().switchTo(version);
          client().storage().set(kAskedVersion, version);
          client().reboot();
        });
}

// An empty announcement is passed over in silence unless the player asked for it. A failed request
// leaves the earlier text in place, which is then shown.
void LoginMediator::showAnnounce(bool askedFor) {
  if (!_login.getAnnounce().empty()) return popup(kServerAnnounceView);
  if (askedFor) showTip(text("Login_NoAnnounce"));
}

/// The last name stays in the field: whoever came here by mistake goes back with one tap, and loses nothing.
void LoginMediator::onClickSwitchAccount() {
  // The countdown and the planned repeat go first: either would log the player in again with the
  // old identity.
  _opening.stop();
  _nextTry.disconnect();
  _sdk.logOut();
  _login.logOut();
  // Without an SDK, askForAccount() would log the remembered account straight in again, so the
  // card is shown directly.
  _sdk.getSdkSource().empty() ? showAccount() : askForAccount();
}

}  // namespace qel
