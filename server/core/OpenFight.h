#pragma once

#include <functional>
#include <string>

#include "protocol/fight.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Server.h"

namespace qel {

/// A player's fight from its permission to its result, the same for every mode. A mode brings its team, its rules and
/// its rewards:
///
///   const OpenFight kFight("tower");
///   entering    return kFight.begin(player, Value::map({{"playerData", team}}), Value::map({{"floor", 3}}));
///   finishing   return kFight.finish(player, report, rules, reward);
///
/// A player has one open fight of a mode.
class OpenFight {
 public:
  /// What a fight has cost. A mode that names it has to call payBack() at each login.
  using Price = std::function<Amounts(PlayerData& player, const Value& fight)>;

  /// `name` keeps the mode's fights apart from those of other modes.
  explicit OpenFight(const std::string& name, Price price = {});

  /// Begins a fight, which replaces an open one. Returns `shown` with the fight's seeds; `kept` is never sent.
  protocol::BegunFight begin(PlayerData& player, Value shown, const Value& kept = {}) const;
  /// All that belongs to the open fight: what was shown, what was kept, its seeds. Null when there is none.
  const Value& opened(const PlayerData& player) const;
  /// Ends the open fight without a result. Returns it for modes that give back some of its price; null when there was
  /// none, or when its price was given back already.
  Value leave(PlayerData& player) const;

  /// What a fight is simulated with. `guide` is the tutorial that ran in the player's battle, if any.
  struct Rules {
    BattleSetup setup;
    BattleSimulator::Wrap guide = {};
  };
  struct Fought {
    // What opened() returned.
    const Value& fight;
    BattleSimulator& battle;
    bool won;
    // How many of the player's own fighters have died.
    int fallen;
    protocol::FightEnd end;
  };
  /// Ends the open fight: simulates it again from the reported inputs, and believes nothing else. `end` gives the
  /// rewards; it may begin the next fight of a series.
  Answer finish(PlayerData& player, const protocol::FightReport& report,
                const std::function<Rules(const Value& fight)>& rules,
                const std::function<Answer(const Fought& fought)>& end) const;
  /// Ends an open game that is no battle. `end` has to find out what the game was worth. `reported` is the
  /// logicSeed that the client has sent back.
  Answer finishGame(PlayerData& player, std::int64_t reported,
                    const std::function<Answer(const Value& fight)>& end) const;

  /// Gives back the price of the open fight, at a login without its result. If the result still comes, the price is
  /// taken again.
  void payBack(PlayerData& player) const;

 private:
  // Keys of secrets. The last answer is {battle: the fight's logicSeed, data: the answer, next: the logicSeed of the
  // fight that it began}.
  const std::string _open, _last;
  const Price _price;
};

struct VerifiedFight {
  // Null when the report has no inputs, or when the player saw the battle end in another way.
  std::unique_ptr<BattleSimulator> battle;
  // What to answer when `battle` is null.
  Answer refusal;
};
/// Simulates a reported battle again from its inputs, and believes nothing else. Refused reports are counted in the
/// stored fight, which `stored` returns. The fourth one ends the fight as if the player had left. Combos that were made
/// in the battle become known to the player.
VerifiedFight verifyReport(PlayerData& player, const OpenFight::Rules& rules, const Value& fight, const Value& reported,
                           std::function<Value&(PlayerData&)> stored);

/// Whether the fight began today. One of yesterday takes none of today's tries.
bool begunToday(PlayerData& player, const Value& fight);

}  // namespace qel
