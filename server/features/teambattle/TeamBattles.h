#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

class PlayerData;
class Server;

/// The teams of Four Hands: who is in them, what everybody lends, how far each has come. People first; where nobody
/// comes for a while, neighbours take the free places, and play on in their own time.
///
/// The server keeps each team with its members' fighters. People have a copy without them in their own data, renewed
/// with every change, so that the same model answers them and us.
class TeamBattles {
 public:
  explicit TeamBattles(Server& server) : _server(server) {}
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
  int wonYesterday(PlayerData& player, const Value& team);
  /// What lies in a box that nobody has opened; the player's from now on. Empty for one that is not to be had.
  std::string openBox(PlayerData& player, int index);

  /// Neighbours come, fight and open their boxes: what has happened in a player's team since somebody looked.
  void settle(PlayerData& player);
  /// The day has turned: teams part, and a box that was earned goes by mail.
  void newDay(PlayerData& player);

 private:
  Value& teams();
  void forgetYesterday();
  Value teamOf(const PlayerData& player) const;
  /// Keeps a changed team and shows it to the people in it.
  void store(const Value& team);
  int seat(PlayerData& player, Value team);
  bool seatNeighbour(Value& team, const std::string& rid);
  bool letNeighbourCome(PlayerData& player, Value& team);
  bool letNeighboursPlay(Value& team);
  void takeBox(Value& team, const Value& member);
  static std::string slotOf(const Value& team, std::string_view rid);
  static std::string freeSlot(const Value& team);
  static void countCompany(PlayerData& player, const Value& team);
  /// A row of "Reward" that no other box of the team had.
  std::string drawReward(const Value& team);
  Server& _server;
};

}  // namespace qel
