#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/launch/login/GameEntry.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

/// The entrance of the theatre: first the account, then the server and the way in. Whoever was here before is let
/// through to the second step at once, as long as no password is asked.
class LoginMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { refreshServer(); }
  void onBack() override {}
  std::string getMusicId() const override { return "Mus_Login_Scene"; }

 private:
  void findLoginRoot();
  void askForAccount();
  void onClickLogin();
  void login(const std::string& account, const std::string& password);
  void onLoginSucc();
  void refreshServer();
  void onClickEnterGame();
  void showAnnounce(bool askedFor);
  void onClickSwitchAccount();
  void busy(std::string_view what);
  void say(const std::string& problem);

  LoginSystem& _login = get<LoginSystem>();
  GameEntry& _entry = get<GameEntry>();
  std::string _account;
  bool _entering = false;
};

}  // namespace qel
