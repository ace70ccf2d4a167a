/*
 * Fills two login views: a list of servers to choose from and an announcement. The list clones a
 * row for each server and takes its dot and state text from the two helpers at the top, which use
 * the same test for a full server. A tap stores the choice in LoginSystem and then closes the
 * list.
 */
#include "qel/launch/login/ServerViews.h"

#include <algorithm>

#include "config/TextTemplate.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

void showLamp(Label& lamp, const ServerInfo& server) {
  constexpr const char* kStyles[] = {"quiet", "good", "gold", "bad"};
  const bool full = server.onlineFull == 1 && server.state != ServerState::kGray;
  lamp.setText("\u25CF");
  lamp.setColor(Skin::text(kStyles[full ? 3 : static_cast<int>(server.state)]).color);
}

std::string serverStateKey(const ServerInfo& server) {
  if (server.onlineFull == 1 && server.state != ServerState::kGray) return "Login_StateFull";
  return "Login_State" + std::to_string(static_cast<int>(server.state));
}

void ServerListMediator::enterWithData() {
  LoginSystem& login = get<LoginSystem>();
  Node& list = child("main.list.rows");
  const ServerInfo* current = login.getCurServer();
  for (const ServerInfo& server : login.getServers()) {
    Node& row = list.add(child("server_row").clone());
    showLamp(row.child<Label>("lamp"), server);
    row.child<Label>("name").setText(server.name);
    row.child<Label>("state").setText(text(&server == current ? "Login_StateYours" : serverStateKey(server)));
    onTap(row, [this, &login, sec = server.sec] {
      login.setCurServer(sec);
      dismiss();
    });
  }
  // Two servers share a row, rounded up: 5 servers give (5 + 1) / 2 = 3 rows, so the frame is at
  // most 3 * 80 = 240 high. No servers give 0, which shows main.empty instead.
  const std::size_t rows = (login.getServers().size() + 1) / 2;
  Node& frame = child("main.list");  // no higher than it must be
  frame.setSize({frame.size().width, std::min(frame.size().height, 80.0f * static_cast<float>(rows))});
  frame.setVisible(rows > 0);
  child("main.empty").setVisible(rows == 0);
  onTap("btn_back", [this] { dismiss(); });
}

void ServerAnnounceMediator::enterWithData() {
  const std::string& announcement = get<LoginSystem>().getAnnounce();
  // Text without "<font" is escaped as a whole, so that a "<" in it is shown and not read as
  // markup.
  const bool marked = announcement.find("<font") != std::string::npos;
  setRichText("main.list.text", marked ? announcement : escapeMarkup(announcement));
}

}  // namespace qel
