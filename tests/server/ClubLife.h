#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "TestClubs.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {

/// A server on which Ann leads a club that has a club boss, and Bob is a member. Cat is in no club. All three have a
/// team against the boss.
class ClubLife : public TestClubs {
 protected:
  ClubLife() {
    for (const char* who : {kAnn, kBob, kCat})
      change(who, [](PlayerData& data) {
        data.set("player.level", 60);
        for (const char* id : {"H002", "H007", "H012", "H014"})
          data.set(protocol::develop::heroPath(id), json(R"({"level": 60, "quality": 40, "star": 4})"));
        data.set("player.teams.CLUB_BOSS", json(R"({"waves": [{"1": "H002", "2": "H012", "3": "H014"}], "sub": {}})"));
      });
    // The boss's health depends on this combat, so it must fit the new heroes.
    for (const char* who : {kAnn, kBob, kCat})
      change(who, [](PlayerData& data) {
        data.set("player.topHeroesCombat", CombatSystem(data.world()).topHeroesCombat());
      });
    club = foundClub();
    join(club, kBob);
    server->game().poll();
    editClub([](Club& club) {
      club.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
    });
  }
  template <class Change>
  void editClub(Change what) {
    change(kAnn, [&](PlayerData&) {
      Club now = *clubs().read(club);
      what(now);
      clubs().keep(now);
    });
  }
  bool hasNews(std::string_view key) {
    return std::ranges::any_of(clubs().read(club)->log, [key](const ClubLine& line) { return line.key == key; });
  }

  // --- the club boss
  Value boss(const std::string& who = kAnn) { return ask(protocol::club::kBossEnter, "{}", who)["data"]; }
  Value quickFight(const std::string& who = kAnn) {
    change(who, [](PlayerData& data) { data.set("player.playerClub.clubBossInfo.fought.CB01", true); });
    return ask(protocol::club::kQuickFight, R"({"pointId": "CB01"})", who);
  }
  /// Reports a fight against the boss that the player has left in the first frame, so that it is lost.
  Value loseFight(const Value& fight, const std::string& who) {
    const Value inputs = writeFields(std::vector<RecordedInput>{{1, {who, "Leave"}}});
    return ask(protocol::club::kEndFight,
               Value::map({{"battle", fight["logicSeed"]},
                           {"pointId", "CB01"},
                           {"resultData", Value::map({{"result", kBattleSideB}, {"opData", inputs}})}}),
               who);
  }
  std::string club;
};

}  // namespace qel
