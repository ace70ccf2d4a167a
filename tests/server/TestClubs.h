#pragma once

#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/club.h"
#include "protocol/mailbox.h"
#include "server/features/club/ClubFinder.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

/// A server on which Ann, Bob and Cat have the level at which players may join clubs, but are in none yet.
class TestClubs : public TestServer {
 protected:
  static constexpr const char* kCat = "3_1";

  TestClubs() {
    for (const char* who : {kAnn, kBob, kCat}) reachClubLevel(who);
  }
  void reachClubLevel(const std::string& who) {
    change(who, [](PlayerData& data) { data.set("player.level", 30); });
  }
  Clubs& clubs() { return server->game().get<Clubs>(); }
  ClubFinder& finder() { return server->game().get<ClubFinder>(); }
  std::string foundClub(const std::string& who = kAnn, const char* name = "The Wet Umbrellas") {
    const Value answer = ask(protocol::club::kCreateClubFree, Value::map({{"name", name}, {"icon", "clubIcon2"}}), who);
    EXPECT_EQ(answer["resCode"].integer(), 0);
    return answer["data"]["club"]["clubId"].text();
  }
  int join(const std::string& club, const std::string& who) {
    return code(protocol::club::kApplyEnterClub, Value::map({{"clubId", club}}), who);
  }
  Value info(const std::string& who = kAnn) { return ask(protocol::club::kClubInfo, "{}", who)["data"]["club"]; }
  Value letters(const std::string& who) { return ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"]; }
  int lettersOf(const char* mail, const std::string& who = kAnn) {
    int count = 0;
    const Value all = letters(who);
    for (const Value& letter : all.items()) count += letter["mail"].view() == mail;
    return count;
  }
  /// Lets days pass. The server is polled each day, because neighbours join and act only then. Afterwards `who` logs
  /// in.
  void pass(double days, const std::string& who = kAnn) {
    for (; days > 0; days -= 1) clock.advance(std::min(days, 1.0) * 86400), server->poll();
    ask(kRequestPlayerInfo, "{}", who);
  }
  /// Makes one more player with the level at which players may join clubs. Returns the role id.
  std::string anotherPlayer(int number) {
    const std::string id = std::to_string(number) + "_1";
    reachClubLevel(id);
    return id;
  }
  /// Removes all neighbours from a club. Real players stay.
  void removeNeighbours(const std::string& id) {
    change(kAnn, [&](PlayerData&) {
      Club club = *clubs().read(id);
      std::erase_if(club.members, [](const auto& one) { return Neighbours::isNeighbour(one.first); });
      clubs().keep(club);
    });
  }
};

}  // namespace qel
