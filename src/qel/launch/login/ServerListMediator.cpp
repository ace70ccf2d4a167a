/*
 * Clones one row for each server, fills it with lamp, name and state, and on a tap hands the
 * server's number to LoginSystem before closing.
 */
#include "qel/launch/login/ServerListMediator.h"

#include "engine/widgets/Label.h"
#include "qel/launch/login/LoginSystem.h"
#include "qel/launch/login/ServerLamp.h"

namespace qel {

void ServerListMediator::enterWithData() {
  LoginSystem& login = get<LoginSystem>();
  Node& list = child("main.list.rows");
  const ServerInfo* current = login.getCurServer();
  for (const ServerInfo& server : login.getServers()) {
    Node& row = list.add(child("server_row").clone());
    showLamp(row.child<Label>("lamp"), server);
    row.child<Label>("name").setText(
        text("Login_TheatreRow", Value::map({{"number", server.sec}, {"name", server.name}})));
    // The current server is known by its address, so getCurServer() must point into the list that
    // getServers() returns.
    row.child<Label>("state").setText(text(&server == current ? "Login_StateYours" : serverStateKey(server)));
    // The number is copied, so a later tap doesn't need the ServerInfo.
    onTap(row, [this, &login, sec = server.sec] {
      login.setCurServer(sec);
      dismiss();
    });
  }
  child("main.list").setVisible(!login.getServers().empty());
  child("main.empty").setVisible(login.getServers().empty());
  onTap("btn_back", [this] { dismiss(); });
}

}  // namespace qel
