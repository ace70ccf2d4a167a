#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/live.h"
#include "server/features/ladder/LiveFight.h"

namespace qel {

class PlayerData;
class Server;
class World;

/// A fight to be led, by whatever mode. The sides' data are what battlePlayerData gives.
struct LivePlan {
  std::string ticket;
  // live::kLadderPvp and the like.
  std::string battleType;
  // A row of "RTPKRule"
  std::string seasonRule;
  Value playerA, playerB;
  /// How the computer plays a side, for a neighbour and for who has gone: {AiRules, autoCombo}.
  Value handA, handB;
  bool ownTeams = false;
  /// It is over; the players hear of it right after this. `match` is what clients built it from.
  std::function<void(const LiveFight& fight, const Value& match)> ended;
};

/// Says something of a match or a room that is old news a minute later; to nobody when `player` is null.
void pushNews(PlayerData* player, int push, Value news);

/// {ticket, winner, reason, detail} of a fight which is over.
Value resultOfLive(const LiveFight& fight, const Value& match);

/// All that a fight which is over can be shown from again, and its records.
Value keepLive(const LiveFight& fight, const Value& match);
Value recordsOfLive(World& world, const Value& kept);

/// All live fights of the server. They are kept in memory alone: what a stopped server leaves never was.
class LiveFights {
 public:
  explicit LiveFights(Server& server);

  void begin(LivePlan plan);
  /// Null for who is in none.
  const LiveFight* fightOf(std::string_view rid) const;
  /// Gives up. False for who is in no fight.
  bool leave(std::string_view rid);

 private:
  struct Running {
    LivePlan plan;
    Value match;
    std::vector<std::string> people;
    std::unique_ptr<LiveFight> fight;
    // Frames
    double due = 0;
    // When somebody sent his last picture, and was last told of the right battle; server ms.
    std::map<std::string, std::int64_t, std::less<>> waved, corrected;
  };
  Running* find(std::string_view rid) const;
  std::vector<PlayerData*> peopleHere(const Running& running) const;
  void wave(PlayerData& player, const std::string& emoji);
  void poll();
  void advance(Running& running, double frames);
  void end(Running& running);
  static protocol::live::CaughtUp catchUp(const Running& running, std::string_view rid, int frame);

  Server& _server;
  std::vector<std::unique_ptr<Running>> _running;
  // Server ms
  std::int64_t _polled = 0;
};

}  // namespace qel
