#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"
#include "server/core/Kept.h"

namespace qel {

/// The teams of Four Hands: who is in them, what everybody lends, how far each has come. People first; where nobody
/// comes for a while, neighbours take the free places, and play on in their own time.
///
/// The server keeps each team with its members' fighters. People have a copy without them in their own data, renewed
/// with every change, so that the same model answers them and us.
class TeamBattles {
 public:
  explicit TeamBattles(Server& server) : _server(server), _teams(server, "teambattle.team") {}
  TeamBattles(const TeamBattles&) = delete;
  TeamBattles& operator=(const TeamBattles&) = delete;

  // 0, or the ResultCode to refuse with.
  int create(PlayerData& player, std::string_view rivalId);
  int quickJoin(PlayerData& player, std::string_view rivalId);
  /// By its id: a team that is open to all, or one that has invited him.
  int join(PlayerData& player, std::string_view teamId);
  int leave(PlayerData& player);
  int forbidQuickJoin(PlayerData& player, bool forbid);
  int selectHero(PlayerData& player, std::string_view heroId);
  int selectBuff(PlayerData& player, std::string_view buffId);
  int invite(PlayerData& player, std::string_view rid);
  /// Whether somebody could come into the player's team right now.
  bool couldJoin(PlayerData& player, std::string_view rid) const;

  /// All four heroes side by side, with what each brought along, and what waits for them: {playerData, stage}.
  Value battle(PlayerData& player, const TeamBattle::Places& places) const;
  /// One fight more is won.
  void won(PlayerData& player);
  /// The same in a team that has parted since, as the player's data had it when the fight began. A box that this has
  /// earned goes by mail. How many fights are won there.
  int wonYesterday(PlayerData& player, const Value& known);
  /// What lies in a box that nobody has opened; the player's from now on. Empty for one that is not to be had.
  std::string openBox(PlayerData& player, int index);

  /// Neighbours come, fight and open their boxes: what has happened in a player's team since somebody looked.
  void letNeighboursAct(PlayerData& player);
  // For makers. What is in the way is told in words.
  /// A neighbour with this hero, on a place that no person has. Gifts count from 1.
  std::string addMember(PlayerData& player, std::string_view heroId, int buff, int place);
  std::string removeMember(PlayerData& player, int place);
  /// The player has not played today.
  void beginAnew(PlayerData& player);
  /// Nobody has.
  void partAll();

  /// The day has turned: teams part, and a box that was earned goes by mail.
  void newDay(PlayerData& player);

 private:
  struct Member : TeamBattleMember {
    // Seconds
    std::int64_t joined = 0;
    int level = 0, star = 0, quality = 0;
    // As the hero was lent; nobody but us sees it.
    Value fighter;
    template <class F>
    void fields(F& f) {
      TeamBattleMember::fields(f);
      f("joined", joined), f("level", level), f("star", star), f("quality", quality), f("fighter", fighter);
    }
    void lend(const Value& record);
  };
  struct Company {
    std::string id, rival, captain;
    // Open to all
    bool quick = true;
    // Seconds; `changed` when somebody last came or went.
    std::int64_t made = 0, changed = 0;
    std::map<std::string, Member> players;
    std::map<std::string, TeamBattleBox> boxes;
    FIELDS(id, rival, captain, quick, made, changed, players, boxes)
    /// "" when there is none.
    std::string slotOf(std::string_view rid) const;
    std::string freeSlot() const;
    /// Whether one of the members has this hero, gift or role.
    bool has(std::string TeamBattleMember::*what, std::string_view value) const;
    /// Of fighters, the one whom the team needs most.
    const Value* choose(const std::vector<Value>& fighters) const;
    std::string freeBuff(const std::vector<std::string>& buffs) const;
  };
  void forgetYesterday();
  /// One without an id for who is in none.
  Company teamOf(const PlayerData& player) const;
  /// Keeps a changed team and shows it to the people in it.
  void store(const Company& team);
  int seat(PlayerData& player, Company team);
  /// Open to all, and nobody in it ignores him, or is ignored by him.
  bool isOpenTo(const PlayerData& player, const Company& team) const;
  /// Even from a team that has fought. Whoever stays may get another captain; without people there is no team.
  void takeOut(PlayerData& player);
  bool seatNeighbour(Company& team, const std::string& rid);
  void seatNeighbour(Company& team, const std::string& slot, const std::string& rid, const Value& fighter,
                     const std::string& buff) const;
  bool letNeighbourCome(PlayerData& player, Company& team);
  bool letNeighboursPlay(Company& team);
  bool letNeighbourOpenBox(Company& team);
  void takeBox(Company& team, const Member& member);
  void countCompany(PlayerData& player, const Company& team);
  /// A row of "Reward" that no other box of the team had.
  std::string drawReward(const Company& team);

  Server& _server;
  Kept<Company> _teams;
};

}  // namespace qel
