#pragma once

#include <string_view>

#include "qel/battle/controller/BattleSession.h"

namespace qel {

class World;

/// The setup of a live fight between two players, by a row of "RTPKRule". `playerA` and `playerB` are the data that
/// battlePlayerData() gives. The computer plays for nobody.
BattleSetup rtpvpBattle(World& world, std::string_view rule, const Value& playerA, const Value& playerB);

/// A live fight on a client, which simulates the same battle as the server.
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
