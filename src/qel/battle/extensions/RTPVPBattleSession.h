#pragma once

#include <string_view>

#include "qel/battle/controller/BattleSession.h"

namespace qel {

class World;

/// A live fight between two players, by a row of "RTPKRule". Each side's data are what battlePlayerData gives. The
/// computer plays for nobody here, unless the server switches it on.
BattleSetup rtpvpBattle(World& world, std::string_view rule, const Value& playerA, const Value& playerB);

/// A live fight as a client simulates it along with the server.
class RTPVPBattleSession : public BattleSession {
 public:
  RTPVPBattleSession(World& world, std::string_view rule, const Value& playerA, const Value& playerB,
                     std::int64_t logicSeed)
      : BattleSession(rtpvpBattle(world, rule, playerA, playerB), {.logic = logicSeed}, Sends::Records), _rule(rule) {}

 protected:
  Value makeSummary() const override {
    Value summary = BattleSession::makeSummary();
    summary.set("curSeason", _rule);
    return summary;
  }

 private:
  const std::string _rule;
};

}  // namespace qel
