#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"
#include "server/core/Server.h"
#include "server/features/ladder/LadderQueue.h"
#include "server/features/ladder/LadderSeasons.h"

namespace qel {

class LiveFight;

/// The Ladder's matches. Two players whom LadderQueue has brought together choose and arrange heroes at the same time,
/// LiveFights runs the fight, and both get a new score. For a player who is away the server chooses, so nobody waits.
///
/// Matches are in memory alone. When the server stops, they are lost and count for nothing.
class LadderHost {
 public:
  explicit LadderHost(Server& server);

  // --- before a match
  Answer season(PlayerData& player);
  Answer match(PlayerData& player);
  Answer cancel(PlayerData& player);
  /// Notes that the player is still there. False without a match or a place in the queue, which forgets silent players.
  bool noteSignOfLife(const PlayerData& player);
  /// True while somebody waits for a rival, or has a match.
  bool isBusy(std::string_view rid) const;
  Answer result(PlayerData& player, const std::string& ticket);

  // --- in a match; see protocol/live.h
  Answer join(PlayerData& player, const std::string& ticket);
  Answer pick(PlayerData& player, const std::string& hero);
  Answer ready(PlayerData& player, const std::map<std::string, std::string>& team);
  Answer secondsPassed(PlayerData& player);
  Answer pickStatus(PlayerData& player);
  /// Gives the match up. False when the player has none that could be given up.
  bool leave(PlayerData& player);

 private:
  struct Side {
    std::string rid;
    bool person = true;
    // What the rival sees of this player.
    Value info;
    LadderStanding standing;
    bool hasJoined = false;
    // Heroes that were chosen. Those in `newPicks` are of this step, and the rival doesn't see them yet.
    std::vector<std::string> picks, newPicks;
    // When a neighbour decides, by steadyMillis().
    std::int64_t decidesAt = 0;
    // The team as it is arranged; null until this side is ready.
    Value waves;
  };
  enum class Phase { kFound, kChoosing, kArranging, kFighting, kOver };
  struct Match {
    std::string ticket, map, rule;
    std::array<Side, 2> sides;
    // Hero ids that neither side can choose.
    std::vector<std::string> banned;
    Phase phase = Phase::kFound;
    int step = 0;
    // When the present phase or step began, by steadyMillis().
    std::int64_t since = 0;
  };

  std::int64_t now() const;
  int randomBetween(int from, int to) const;
  const Value& constant(std::string_view name) const;

  void poll();
  void begin(const std::string& a, const std::string& b);
  Side makeSide(const std::string& rid) const;

  Match* find(std::string_view rid) const;
  /// The real player of a side; null for a neighbour, and when the server can't read the player any more.
  PlayerData* personOf(const Side& side) const { return side.person ? _server.player(side.rid) : nullptr; }
  static Side& own(Match& match, std::string_view rid) { return match.sides[match.sides[0].rid == rid ? 0 : 1]; }
  static const Side& rivalOf(const Match& match, std::string_view rid) {
    return match.sides[match.sides[0].rid == rid ? 1 : 0];
  }
  void advance(Match& match);
  void enterStep(Match& match, int step);
  int picksOf(const Match& match) const;
  std::vector<std::string> freeFor(const Match& match, const Side& side) const;
  void chooseFor(const Match& match, Side& side);
  void choose(Match& match);
  Value stateFor(const Match& match, const Side& side) const;
  void tellAll(const Match& match, int push) const;
  void arrange(Match& match);
  void arrangeFor(Side& side) const;
  void tellReady(const Match& match) const;
  void fight(Match& match);
  void callOff(Match& match);
  void end(Match& match, std::string_view winner, const LiveFight* fight, bool pays);
  static Value describe(const Side& side, const LadderStanding& after, bool won, const LiveFight* fight);
  Value moveAndPay(const Side& side, LadderStanding after, bool won, bool pays);
  void keepResult(const Side& side, const std::string& ticket, Value data, bool pays);

  Server& _server;
  LadderSeasons& _seasons;
  LentHeroes _heroes;
  LadderQueue _queue;
  std::vector<std::unique_ptr<Match>> _matches;
  int _tickets = 0;
};

}  // namespace qel
