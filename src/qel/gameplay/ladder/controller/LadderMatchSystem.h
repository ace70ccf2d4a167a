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
    // `path` is the scenery, a name for the class Backdrop.
    std::string time, city, name, path;
  };
  Map getMapInfo() const;
  /// Whether the player is in a match, from the search for a rival to the result. He must not be disturbed meanwhile.
  bool isEnterPvp() const { return _season.state != LadderPlayerStatus::kIdle; }

  void refreshSeasonInfo(std::function<void()> done);
  void requestMatch();
  void requestCancelMatch();
  void refreshMatchingHeartbeat();
  /// Connects to the battle server for the match that was found.
  void enterRtPvp();
  void requestEnsureConnectPvp();
  /// Asks for a match's result and shows it. `watched`: the player has seen the fight to its end, so he can replay it.
  void requestBattleResult(const std::string& ticket, bool watched = false);
  /// Whether the match has a result that nobody has asked for yet.
  bool hasEnded(const std::string& ticket) const { return !ticket.empty() && ticket == _ended; }
  /// Call this after a lost connection. `over` runs when the match has ended meanwhile: with its ticket, or "" when no
  /// rival was found yet.
  void refreshMatch(std::function<void(const std::string& ticket)> over);
  void requestTaskReward(const std::string& task);
  void enterLadderMainView(const std::string& tips = {});
  /// Leads back into the match or the search, after a restart of the client.
  void comeBack();

 private:
  LadderService& _service = get<LadderService>();
  LadderSeason _season;
  // The ticket of the last match whose result has come; "" for none.
  std::string _ended;
};

}  // namespace qel
