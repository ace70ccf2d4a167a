#include "qel/launch/login/ServerViews.h"

#include "engine/widgets/Label.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

void ServerListMediator::enterWithData() {
  LoginSystem& login = get<LoginSystem>();
  Node& list = child("main.list");
  for (const ServerInfo& server : login.getServers()) {
    Node& row = list.add(child("server_row").clone());
    row.child<Label>("name").setText(server.name);
    row.child<Label>("state").setText(text("Login_State" + std::to_string(static_cast<int>(server.state))));
    onTap(row, [this, &login, sec = server.sec] {
      login.setCurServer(sec);
      dismiss();
    });
  }
  onTap("btn_back", [this] { dismiss(); });
}

void ServerAnnounceMediator::enterWithData() { setRichText("main.text", get<LoginSystem>().getAnnounce()); }

}  // namespace qel
