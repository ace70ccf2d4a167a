#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class Label;
struct ServerInfo;

/// All game servers with the lamp of their state; a tap chooses one and goes back.
class ServerListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
};

/// What the theatre wants everybody to know.
class ServerAnnounceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// The rules of the house, to be read before one ticks that one has.
class LoginAgreementMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData() {
    onTap("btn_back", [this] { dismiss(); });
  }
};

/// A dot in the colour of a server's state.
void showLamp(Label& lamp, const ServerInfo& server);
/// "seats free", "closed for repairs" ...
std::string serverStateKey(const ServerInfo& server);

}  // namespace qel
