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

/// A member of a team, with the hero and the buff that he brings.
struct TeamBattleMember {
  std::string rid, nickname;
  // The hero, and the buff, a row of "Skill".
  std::string heroId, buffId;
  // The hero's HeroType.
  std::string trait;
  double combat = 0;
  // Fights that the member has won.
  int passStages = 0;
  // Whether the member is one of the server's neighbours, not a real player.
  bool isNeighbour = false;

  /// Whether the member goes when a player wants the place: neighbours only fill places that nobody wants, until they
  /// have fought.
  bool makesRoom() const { return isNeighbour && passStages == 0; }
  template <class F>
  void fields(F& f) {
    f("rid", rid), f("nickname", nickname), f("heroId", heroId), f("buffId", buffId), f("trait", trait);
    f("combat", combat), f("passStages", passStages), f("paper", isNeighbour);
  }
};

/// One of the team's four reward boxes, with the player who has opened it. A closed box has no `rid`.
struct TeamBattleBox {
  std::string rid, nickname, heroId, reward;
  FIELDS(rid, nickname, heroId, reward)
};

/// The player's team as the server last told it, and what he may do there. Reads the player's data.
class TeamBattle {
 public:
  static constexpr int kPlaces = 4;
  explicit TeamBattle(World& world) : _world(world) {}

  // --- the rivals
  std::vector<std::string> getRivals() const;
  RowOf<"TeamBattleLibrary"> getRivalConfig(std::string_view rivalId) const;
  /// The hero whom a player needs to found or join a team against this rival.
  std::string getHeroIdByRivalId(std::string_view rivalId) const;
  bool isOpenToPlayer(std::string_view rivalId) const;
  int getDifficulty(std::string_view rivalId) const;
  std::string getDifficultyName(std::string_view rivalId) const;
  /// The figure of the last enemy, after whom the rival is named.
  std::string getClubBossModel(std::string_view rivalId) const;
  std::string getClubBossName(std::string_view rivalId) const;

  // --- the team
  bool isHasJoinTeam() const { return !team()["id"].isNull(); }
  /// The id of the team; "" for a player without one.
  std::string getTeamId() const { return team()["id"].text(); }
  std::string getRivalId() const { return team()["rival"].text(); }
  std::string getCaptainId() const { return team()["captain"].text(); }
  bool getQuickEnter() const { return team()["quick"].boolean(); }
  /// The member in a slot, from 1. A free slot has no `rid`.
  TeamBattleMember getPlayerByIndex(int slot) const;
  TeamBattleMember getPlayerByRid(std::string_view rid) const;
  /// The player as a member; without a team, a member without `rid`.
  TeamBattleMember own() const;
  /// The number of free places.
  int getTeamShortNums() const;
  /// Whether another player could still join.
  bool hasRoom() const;
  bool isAlone() const { return getTeamShortNums() == kPlaces - 1; }
  bool isHasHeroForType(std::string_view heroType) const;
  // The cells on which the heroes stand, by slot.
  using Places = std::map<int, int>;
  /// `known` after changes of the team: new members get free cells, tanks in front, and members who have left lose
  /// theirs.
  Places withEverybody(const Places& known) const;
  /// Whether each member has a cell of his own. The server checks it, because clients may send anything.
  bool allows(const Places& places) const;
  /// Fights that each member has to win.
  int getChallengeTimes() const;
  bool isDone() const { return own().passStages >= getChallengeTimes(); }

  // --- the hero and the buff that the player brings
  /// The ids of the player's heroes, the strongest first.
  std::vector<std::string> getHerosForTeam() const;
  bool isOnTeamHero(std::string_view heroId) const { return own().heroId == heroId; }
  bool isOtherPlayerHero(std::string_view heroId) const;
  std::vector<std::string> getSortBuffs() const;
  bool isOtherPlayerBuff(std::string_view buffId) const;

  // --- the boxes
  TeamBattleBox getTeamBoxGetInfo(int index) const;
  /// Whether the player has opened one of the boxes.
  bool hasOpenBox() const;

  // --- the heroes met
  std::vector<TeamBattleCollect> getCollects() const;
  bool isCollectRewardToGet() const;

 private:
  const Value& team() const;
  template <class Test>
  bool isTrueOfAnotherMember(Test test) const;
  int cellCount() const;
  World& _world;
};

}  // namespace qel
