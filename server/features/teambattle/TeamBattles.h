#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"
#include "server/core/StoredRecords.h"

namespace qel {

/// The teams of Four Hands: their members, the hero that each one lends, and how many fights each has won. When no real
/// player takes a free place for a while, a neighbour does, and plays in its own time.
///
/// The server stores each team with the members' fighters. Real players have a copy without these in their own data,
/// which every change renews, so that client and server can use the same model.
class TeamBattles {
 public:
  explicit TeamBattles(Server& server) : _server(server), _teams(server, "teambattle.team") {}
  TeamBattles(const TeamBattles&) = delete;
  TeamBattles& operator=(const TeamBattles&) = delete;

  // The following requests return 0, or the code with which they are refused.
  int create(PlayerData& player, std::string_view rivalId);
  int quickJoin(PlayerData& player, std::string_view rivalId);
  /// Joins a team that is open to all, or one that has invited the player.
  int join(PlayerData& player, std::string_view teamId);
  int leave(PlayerData& player);
  int forbidQuickJoin(PlayerData& player, bool forbid);
  int selectHero(PlayerData& player, std::string_view heroId);
  int selectBuff(PlayerData& player, std::string_view buffId);
  int invite(PlayerData& player, std::string_view rid);
  /// Whether the player `rid` could join the player's team right now.
  bool couldJoin(PlayerData& player, std::string_view rid) const;

  /// The player's next fight: all heroes of the team with their buffs, and the enemies: {playerData, stage}.
  Value battle(PlayerData& player, const TeamBattle::Places& places) const;
  /// Counts a fight that the player has won. `known` is the team as the player's data had it when the fight began.
  void won(PlayerData& player, const Value& known);
  /// Does what won() does for a team that has ended since the fight began. If this was the last fight, the box goes by
  /// mail. Returns how many fights are won.
  int wonYesterday(PlayerData& player, const Value& known);
  /// Opens a box for the player, and returns its row of "Reward"; "" when it can't be opened.
  std::string openBox(PlayerData& player, int index);

  /// Brings the player's team up to date: its neighbours join, win fights and open their boxes as time passes.
  void letNeighboursAct(PlayerData& player);
  // Debug operations. addMember and removeMember return "", or a message that says why it isn't possible.
  /// Puts a neighbour with this hero on a place that no real player has. `buff` counts from 1.
  std::string addMember(PlayerData& player, std::string_view heroId, int buff, int place);
  std::string removeMember(PlayerData& player, int place);
  /// Takes the player out of the team, as if nothing was played today.
  void beginAnew(PlayerData& player);
  /// Ends all teams, as if nobody had played today.
  void endAllTeams();

  /// Called when the player's new day begins: ends his team, and mails the box if he has earned and not opened it.
  void newDay(PlayerData& player);

 private:
  struct Member : TeamBattleMember {
    // When the member joined, in server seconds.
    std::int64_t joined = 0;
    int level = 0, star = 0, quality = 0;
    // The hero as it was lent. Clients don't see it.
    Value fighter;
    template <class F>
    void fields(F& f) {
      TeamBattleMember::fields(f);
      f("joined", joined), f("level", level), f("star", star), f("quality", quality), f("fighter", fighter);
    }
    void setFighter(const Value& record);
  };
  struct TeamRecord {
    std::string id, rival, captain;
    // Whether anybody may join without an invitation.
    bool quick = true;
    // When the team was founded, and when a member last joined or left, in server seconds.
    std::int64_t made = 0, changed = 0;
    // When a member has last invited a real player, in server seconds.
    std::int64_t invited = 0;
    std::map<std::string, Member> players;
    std::map<std::string, TeamBattleBox> boxes;
    FIELDS(id, rival, captain, quick, made, changed, invited, players, boxes)
    /// The member's place in `players`; "" for none.
    std::string slotOf(std::string_view rid) const;
    std::string freeSlot() const;
    /// If the team is full, takes out the last neighbour who makes room.
    void makeRoom();
    /// Whether one of the members has this hero, buff or role.
    bool has(std::string TeamBattleMember::*what, std::string_view value) const;
    /// The fighter whom the team needs most; null when all of them are in the team already.
    const Value* choose(const std::vector<Value>& fighters) const;
    std::string freeBuff(const std::vector<std::string>& buffs) const;
  };
  void removeYesterdaysTeams();
  /// The player's team; without a team, a record whose id is "".
  TeamRecord teamOf(const PlayerData& player) const;
  /// Stores a changed team, and shows it to the real players in it.
  void store(const TeamRecord& team);
  /// Adds the player to the team with the hero that it needs most. Returns 0, or the code with which it is refused.
  int addPlayer(PlayerData& player, TeamRecord team);
  /// True for a team that is open to all, if nobody in it ignores the player or is ignored.
  bool isOpenTo(const PlayerData& player, const TeamRecord& team) const;
  /// Takes the player out of the team, even after fights. Another real player becomes captain, and without any the team
  /// ends.
  void takeOut(PlayerData& player);
  bool addNeighbour(TeamRecord& team, const std::string& rid);
  void addNeighbour(TeamRecord& team, const std::string& slot, const std::string& rid, const Value& fighter,
                    const std::string& buff) const;
  bool letNeighbourCome(PlayerData& player, TeamRecord& team);
  bool letNeighboursPlay(TeamRecord& team);
  bool letNeighbourOpenBox(TeamRecord& team);
  void openRandomBox(TeamRecord& team, const Member& member);
  void countHeroesMet(PlayerData& player, const TeamRecord& team);
  /// A row of "Reward" that no other box of the team had.
  std::string drawReward(const TeamRecord& team);

  Server& _server;
  StoredRecords<TeamRecord> _teams;
};

}  // namespace qel
