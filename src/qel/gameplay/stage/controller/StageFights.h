#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "protocol/stage.h"
#include "qel/base/Actor.h"
#include "qel/battle/view/KeptResult.h"

namespace qel {

class BaseStagePoint;
class BattleSession;
struct StageWin;

/// The fights of the campaign, from the server's permission to the last picture of their result.
///
/// A result never gets lost: it stays on this device until the server has answered it. Where the connection breaks, or
/// the game is closed, right after the last blow, it is sent again the next time the player is here.
class StageFights : public Actor {
 public:
  explicit StageFights(Client& client);

  /// Pays for the point and goes into its battle. Where two teams are asked for, one of them goes first.
  void enter(const std::string& pointId, int firstTeam = 1);

 private:
  struct Result {
    std::string pointId;
    std::int64_t battle = 0;
    Value resultData;
    template <class F>
    void fields(F& f) {
      f("pointId", pointId), f("battle", battle), f("resultData", resultData);
    }
  };

  void begin(const std::string& pointId, const Value& battle, bool guided = false);
  void report(const Result& result);
  /// The request that tells of a battle's end.
  protocol::stage::Opcode finishing(std::string_view pointId) const;
  void tryDisplayResult();
  void showResult(const Value& data);
  void sendKeptResult();
  /// The first team's win has come late, and the other team still waits. Kept until the player has chosen.
  void offerNext(const std::string& pointId, const Value& battle);
  void showLateWin(const StageWin& win);

  KeptResult _kept;
  bool _entering = false;
  bool _fighting = false;
  std::string _pointId, _mapId;  // of the battle on the screen
  std::optional<Value> _answer;  // to its result; null when none came
  bool _seen = false;            // its last picture
  bool _sending = false;         // a result of an earlier visit, until the player knows of it
};

}  // namespace qel
