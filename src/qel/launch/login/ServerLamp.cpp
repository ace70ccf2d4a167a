/*
 * Maps a server's state to the colour of a dot and to a text key; fullness overrides the state in
 * both, except for a gray server.
 */
#include "qel/launch/login/ServerLamp.h"

#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

void showLamp(Label& lamp, const ServerInfo& server) {
  constexpr const char* kStyles[] = {"quiet", "good", "gold", "bad"};
  const bool full = server.onlineFull == 1 && server.state != ServerState::kGray;
  lamp.setText("\u25CF");
  // The state's number is the index, so it must lie within 0 to 3.
  lamp.setColor(Skin::text(kStyles[full ? 3 : static_cast<int>(server.state)]).color);
}

std::string serverStateKey(const ServerInfo& server) {
  if (server.onlineFull == 1 && server.state != ServerState::kGray) return "Login_StateFull";
  return "Login_State" + std::to_string(static_cast<int>(server.state));
}

}  // namespace qel
