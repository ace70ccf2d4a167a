#pragma once

#include <string>

#include "engine/Device.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameupdate/VersionService.h"
#include "qel/launch/login/GameEntry.h"
#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/Countdown.h"
#include "sdk/Sdk.h"

namespace qel {

/// The entrance of the theatre: first the account, then the server and the way in. Whoever was here before is let
/// through to the second step at once, as long as no password is asked.
class LoginMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refreshServer(); }
  void onBack() override { Device::leaveFullScreen(); }

 private:
  /// The one card that is shown: "busy", "problem", "account" or "server".
  void show(std::string_view card);
  /// The busy card. Whoever waits for long may stop.
  void wait(std::string_view reason, std::function<void()> stop);
  void say(const std::string& problem);

  void findLoginRoot();
  void askForAccount();
  void showAccount();
  void awaitPassword();
  void onClickLogin();
  /// The answer shows after `least` seconds at the earliest.
  void login(const Value& identity, float least = 0);
  /// Nobody has this name yet.
  void greetNewName();
  void loginAsNew();
  /// Somebody has played here under another name, and may only have misspelt it: no account is made before he says so.
  void askWhetherNew();
  void welcome();
  void dressForChannel();
  void awaitNextServer();
  void loginAgain(float seconds);
  void refreshServer();
  /// When the first one opens, or that there is none.
  std::string whyNoServer() const;
  void refreshAgreement();
  void onClickEnterGame();
  void onOtherVersion(int version);
  void showAnnounce(bool askedFor);
  void onClickSwitchAccount();
  void addCompany();

  VersionService& _version = get<VersionService>();
  LoginSystem& _login = get<LoginSystem>();
  GameEntry& _entry = get<GameEntry>();
  Sdk& _sdk = get<Sdk>();
  std::string _account;
  // For the login that is repeated when the next server opens; never stored.
  Value _identity;
  bool _announced = false;
  std::function<void()> _stop;
  Connection _stopOffer;
  Countdown _opening;
  // Once it has opened; whoever comes or goes ends it.
  Connection _nextTry;
};

}  // namespace qel
