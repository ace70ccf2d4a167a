#pragma once

#include <gtest/gtest.h>

#include <string>

#include "protocol/mailbox.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/utils/LocalStorage.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {

/// A player of the camp Tarviks with eight strong heroes, for whom the Seat War is open.
inline NewPlayer seatedPlayer() {
  NewPlayer player = newPlayer().with("player.level", 60).with("player.groupId", "Group_2").with(wonAll());
  for (const char* id : {"H002", "H007", "H009", "H012", "H014", "H016", "H026", "H035"})
    player.with(std::string("player.develop.heroes.") + id, Value::map({{"level", 60}, {"star", 5}, {"quality", 50}}));
  return player;
}

/// Opens the Seat War on a Tuesday, because on Mondays it is closed. Its introduction counts as seen.
inline void enterCampWar(TestClient& player) {
  notesOf(player.client()).set("SeatWarKnown", true);
  player.clock().advance(36 * 3600);
  player.run(1);
  ASSERT_TRUE(player.client().get<CampWarSystem>().openLink("view://campWarSingleMainView&viewType=push"));
  player.run(3);
}

/// How many letters have come from the camp; with `author` only those that have this name under them.
inline int campLetters(TestClient& player, const std::string& author = "") {
  const Value box =
      player.server().request(player.player().roleId(), protocol::mailbox::kAllMails, Value::map())["data"];
  int letters = 0;
  for (const Value& mail : box["mails"].items())
    letters += mail["mail"].text().find("Mail_CampWar_Letter") != std::string::npos &&
               (author.empty() || mail["customData"]["name"].view() == author);
  return letters;
}

}  // namespace qel
