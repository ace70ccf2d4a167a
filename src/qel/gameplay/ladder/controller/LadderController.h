#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/ladder/model/LadderSeason.h"
#include "qel/gameplay/ladder/service/RTPVPService.h"

namespace qel {

/// LadderController::choice() has changed: somebody has chosen, or the next step has begun.
inline constexpr Event<> EVT_LADDER_PICK_HERO{"EVT_LADDER_PICK_HERO"};
inline constexpr Event<> EVT_LADDER_BANPICK_START{"EVT_LADDER_BANPICK_START"};
inline constexpr Event<> EVT_LADDER_TEAMUP_START{"EVT_LADDER_TEAMUP_START"};
struct LadderReady {
  // The role ids of the players who are ready.
  std::vector<std::string> ready;
};
inline constexpr Event<LadderReady> EVT_LADDER_EMBATTLE_READY{"EVT_LADDER_EMBATTLE_READY"};

/// Leads the player through a match of the Ladder: he chooses heroes, arranges them and fights. Each step has its
/// screen, and the server says when it begins.
class LadderController : public Actor {
 public:
  explicit LadderController(Client& client);

  const LadderChoice& choice() const { return _choice; }
  std::vector<std::string> getPickHeroes(const std::string& rid) const;

  void pick(const std::string& heroId);
  void ready(const std::map<std::string, std::string>& waves);
  /// Asks how many seconds of the present step have gone by.
  void requestPickTime(std::function<void(int seconds)> callback) { askTime(protocol::live::kPickTime, callback); }
  void requestEmbattleTime(std::function<void(int seconds)> callback) {
    askTime(protocol::live::kEmbattleTime, callback);
  }
  /// Shows the screen of the step that the match has reached.
  void requestPickStatus();

 private:
  void askTime(const Ask<Nothing, protocol::live::StepTime>& ask, std::function<void(int)> callback);
  void setChoice(const Value& told) { _choice = readFields<LadderChoice>(told); }

  RTPVPService& _service = get<RTPVPService>();
  LadderChoice _choice;
};

}  // namespace qel
