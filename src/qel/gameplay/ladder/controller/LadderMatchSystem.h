#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/ladder/model/LadderSeason.h"
#include "qel/gameplay/ladder/service/LadderService.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

inline constexpr Event<> EVT_LADDER_MATCH_SUCC{"EVT_LADDER_MATCH_SUCC"};
inline constexpr Event<> EVT_LADDER_MATCH_FAIL{"EVT_LADDER_MATCH_FAIL"};
inline constexpr Event<> EVT_LADDER_CANCELMATCH_SUCC{"EVT_LADDER_CANCELMATCH_SUCC"};

/// The Ladder as its screens see it: the season, the search for a rival, and what a match has changed.
class LadderMatchSystem : public Actor {
 public:
  explicit LadderMatchSystem(Client& client);

  const LadderSeason& getLadderSeason() const { return _season; }
  LadderStanding getStanding() const;
  /// Seconds left of the season.
  std::int64_t getSeasonLeft() const;
  /// What the season's rules are called, and what they are.
  std::string getRuleName() const;
  std::string getRuleDesc() const;
  struct Map {
    // `path` is its scenery.
    std::string time, city, name, path;
  };
  Map getMapInfo() const;
  /// From the search on until the result has come: nobody else may want something of the player meanwhile.
  bool isEnterPvp() const { return _season.state != LadderPlayerStatus::kIdle; }

  void refreshSeasonInfo(std::function<void()> done);
  void requestMatch();
  void requestCancelMatch();
  void refreshMatchingHeartbeat();
  /// To the battle server, for the match that was found.
  void enterRtPvp();
  void requestEnsureConnectPvp();
  /// What a match has changed; its card opens, and offers the fight again to who has `watched` it to its end.
  void requestBattleResult(const std::string& ticket, bool watched = false);
  /// Its result is there, and nobody has asked for it yet.
  bool hasEnded(const std::string& ticket) const { return !ticket.empty() && ticket == _ended; }
  /// After a lost line. `over` runs when the match has ended meanwhile: with its ticket, or "" when there was none yet.
  void refreshMatch(std::function<void(const std::string& ticket)> over);
  void requestTaskReward(const std::string& task);
  void enterLadderMainView(const std::string& tips = {});
  /// Back into the match, or the search, that a restart has torn the player out of.
  void comeBack();

 private:
  LadderService& _service = get<LadderService>();
  LadderSeason _season;
  std::string _ended;
};

}  // namespace qel
