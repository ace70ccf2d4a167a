#pragma once

#include "engine/Stage.h"
#include "protocol/develop.h"
#include "qel/gameplay/hero/api.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {

/// A player who has won two chapters, so that all ways to raise heroes are open.
inline NewPlayer experienced() {
  return newPlayer().with("player.level", 34).with(wonUpTo("M02P08")).withItem("IR_Gold", 400'000);
}

inline int levelOf(TestClient& client, const char* hero) {
  return client.player().at(protocol::develop::heroPath(hero, "level")).asInt();
}

inline void openPage(TestClient& client, StrengthenViewType page, const char* hero = "H002") {
  client.open(kStrengthenView, {.id = hero, .tabType = static_cast<int>(page)});
}

/// Rests a finger on a node for so many seconds.
inline void hold(TestClient& client, std::string_view what, double seconds) {
  const Rect area = client.hand().require(what).worldBounds();
  const Vec2 at{area.x + area.width / 2, area.y + area.height / 2};
  client.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = at});
  client.run(seconds);
  client.client().stage().touch({.id = 7, .phase = Touch::Phase::Ended, .at = at});
}

}  // namespace qel
