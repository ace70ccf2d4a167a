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

/// A live fight that some mode begins. The sides' data are what battlePlayerData gives.
struct LivePlan {
  std::string ticket;
  // live::kLadderPvp and the like.
  std::string battleType;
  // A row of "RTPKRule"
  std::string seasonRule;
  Value playerA, playerB;
  /// How the computer plays a side, for a neighbour or a player who is silent: {AiRules, autoCombo}.
  Value strategyA, strategyB;
  bool ownTeams = false;
  /// Called when the fight is over, just before the players hear of it. `match` is what clients built the fight from.
  std::function<void(const LiveFight& fight, const Value& match)> ended;
};

/// Sends a player a message about a match or a room, with the present time, because clients ignore it a minute later.
/// Does nothing when `player` is null.
void pushNews(PlayerData* player, int push, Value news);

/// {ticket, winner, reason, detail} of a fight which is over.
Value resultOfLive(const LiveFight& fight, const Value& match);

/// What is stored of a fight that is over, so that it can be watched again; and the records that follow from it.
Value keepLive(const LiveFight& fight, const Value& match);
Value recordsOfLive(World& world, const Value& kept);

/// All live fights of the server. They are in memory alone: when the server stops, they are lost and count for nothing.
class LiveFights {
 public:
  explicit LiveFights(Server& server);

  void begin(LivePlan plan);
  /// The fight that somebody is in; null for none.
  const LiveFight* fightOf(std::string_view rid) const;
  /// Gives up the fight that somebody is in. False for none.
  bool leave(std::string_view rid);

 private:
  struct Running {
    LivePlan plan;
    Value match;
    std::vector<std::string> people;
    std::unique_ptr<LiveFight> fight;
    // Frames that are due and have not run yet; below 0 before the fight begins.
    double due = 0;
    // When each player has last sent an emoji, and when the right battle was last sent to each: server ms.
    std::map<std::string, std::int64_t, std::less<>> lastEmoji, lastCorrection;
  };
  Running* find(std::string_view rid) const;
  std::vector<PlayerData*> peopleHere(const Running& running) const;
  void sendEmoji(PlayerData& player, const std::string& emoji);
  void poll();
  void advance(Running& running, double frames);
  void end(Running& running);
  static protocol::live::CaughtUp catchUp(const Running& running, std::string_view rid, int frame);

  Server& _server;
  std::vector<std::unique_ptr<Running>> _running;
  // When poll() ran last, in server milliseconds.
  std::int64_t _polled = 0;
};

}  // namespace qel
