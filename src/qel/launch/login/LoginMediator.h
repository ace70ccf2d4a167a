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

/// The login screen: first the account, then the server and the button that enters it. A player who was here before
/// gets to the second step at once, unless a password is needed.
class LoginMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refreshServer(); }
  void onBack() override { Device::leaveFullScreen(); }

 private:
  /// Shows one of the cards "busy", "problem", "account" and "server", and hides the others.
  void show(std::string_view card);
  /// Shows the busy card. When it takes long, the card has a button that calls `stop`.
  void wait(std::string_view reason, std::function<void()> stop);
  /// Shows the problem with a button to try again.
  void showProblem(const std::string& problem);

  void findLoginRoot();
  void askForAccount();
  void showAccount();
  void focusPassword();
  void onClickLogin();
  /// Logs in. The answer is shown after `least` seconds at the earliest.
  void login(const Value& identity, float least = 0);
  /// Whether a name that no account has may be that of an earlier player, only misspelt.
  bool mayBeMisspelt() const;
  /// No account has this name yet: tells what is wrong with the name, or goes on to make the account.
  void checkNewName();
  void loginAsNew();
  /// Asks before an account is made; see mayBeMisspelt().
  void askWhetherNew();
  void onLoggedIn();
  void applyChannel();
  void awaitNextServer();
  void loginAgain(float seconds);
  void refreshServer();
  /// What the player reads in place of a server's name: when the first one opens, or that there is none.
  std::string whyNoServer() const;
  void refreshAgreement();
  void onClickEnterGame();
  void onOtherVersion(int version);
  void showAnnounce(bool askedFor);
  void onClickSwitchAccount();
  void addHeroes();

  VersionService& _version = get<VersionService>();
  LoginSystem& _login = get<LoginSystem>();
  GameEntry& _entry = get<GameEntry>();
  Sdk& _sdk = get<Sdk>();
  std::string _account;
  // The name with which the player logs in, if it is not that of the last account; empty once that has succeeded.
  std::string _newName;
  // What the player has logged in with, for the login that is repeated when the next server opens; never stored.
  Value _identity;
  // The announcement was shown since the player has logged in.
  bool _announced = false;
  // What the button on the busy card does.
  std::function<void()> _stop;
  // Shows that button after a while.
  Connection _stopButtonTimer;
  // Runs until the next server opens.
  Countdown _untilOpening;
  // Repeats the login once the next server has opened.
  Connection _nextTry;
};

}  // namespace qel
