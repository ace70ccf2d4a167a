#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/teambattle/model/TeamBattleCollect.h"

namespace qel {

class World;

/// A player in a team of Four Hands, with what he lends to all.
struct TeamBattleMember {
  std::string rid, nickname;
  // A hero, and a row of "Skill"
  std::string heroId, buffId;
  // Of the hero: HeroType.
  std::string trait;
  double combat = 0;
  int passStages = 0;
  // A neighbour
  bool paper = false;
  FIELDS(rid, nickname, heroId, buffId, trait, combat, passStages, paper)
};

/// One of the team's four boxes, opened by whoever is named; closed without.
struct TeamBattleBox {
  std::string rid, nickname, heroId, reward;
  FIELDS(rid, nickname, heroId, reward)
};

/// The player's team of Four Hands as the server last told it, and what he may do there. A view of the player's data.
class TeamBattle {
 public:
  static constexpr int kPlaces = 4;
  explicit TeamBattle(World& world) : _world(world) {}

  // --- the rivals
  std::vector<std::string> getRivals() const;
  RowOf<"TeamBattleLibrary"> getRivalConfig(std::string_view rivalId) const;
  /// Only who has this hero may call for a team against a rival.
  std::string getHeroIdByRivalId(std::string_view rivalId) const;
  bool isOpenToPlayer(std::string_view rivalId) const;
  int getDifficulty(std::string_view rivalId) const;
  std::string getDifficultyName(std::string_view rivalId) const;
  /// The last whom a team meets there; the rival bears his name.
  std::string getClubBossModel(std::string_view rivalId) const;
  std::string getClubBossName(std::string_view rivalId) const;

  // --- the team
  bool isHasJoinTeam() const { return !team()["id"].isNull(); }
  /// "" for who is in none.
  std::string getTeamId() const { return team()["id"].text(); }
  std::string getRivalId() const { return team()["rival"].text(); }
  std::string getCaptainId() const { return team()["captain"].text(); }
  bool getQuickEnter() const { return team()["quick"].boolean(); }
  /// Slots from 1; one without a rid is free.
  TeamBattleMember getPlayerByIndex(int slot) const;
  TeamBattleMember getPlayerByRid(std::string_view rid) const;
  TeamBattleMember own() const;
  /// Free places.
  int getTeamShortNums() const;
  bool isAlone() const { return getTeamShortNums() == kPlaces - 1; }
  bool isHasHeroForType(std::string_view heroType) const;
  // Slot to cell
  using Places = std::map<int, int>;
  /// Where everybody stands: who has come since gets a free cell, guards in front; who has left loses his.
  Places withEverybody(const Places& known) const;
  /// Everybody who is there on a cell of his own; a client may say anything.
  bool allows(const Places& places) const;
  /// Fights that each has to win.
  int getChallengeTimes() const;
  bool isDone() const { return own().passStages >= getChallengeTimes(); }

  // --- what the player lends
  /// His heroes, the strongest first.
  std::vector<std::string> getHerosForTeam() const;
  bool isOnTeamHero(std::string_view heroId) const { return own().heroId == heroId; }
  bool isOtherPlayerHero(std::string_view heroId) const;
  std::vector<std::string> getSortBuffs() const;
  bool isOtherPlayerBuff(std::string_view buffId) const;

  // --- the boxes
  TeamBattleBox getTeamBoxGetInfo(int index) const;
  bool hasOpenBox() const;

  // --- the heroes met
  std::vector<TeamBattleCollect> getCollects() const;
  bool isCollectRewardToGet() const;

 private:
  const Value& team() const;
  template <class Test>
  bool anyOther(Test test) const;
  int cells() const;
  World& _world;
};

}  // namespace qel
