#pragma once

#include <string_view>

#include "qel/battle/controller/BattleSession.h"

namespace qel {

class World;

/// A fight between two people who are both there, by a row of "RTPKRule". Each side's data are what battlePlayerData
/// gives. Nobody plays by itself here: whose hands hold the sticks is the server's to decide.
BattleSetup rtpvpBattle(World& world, std::string_view rule, const Value& playerA, const Value& playerB);

/// Such a fight as a client plays it along.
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
