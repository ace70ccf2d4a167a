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
  /// What a fight has cost; where a mode has it, payBack() is due at each login.
  using Price = std::function<Amounts(PlayerData& player, const Value& fight)>;

  /// `name` keeps it apart from the fights of other modes.
  explicit OpenFight(const std::string& name, Price price = {});

  /// Begins one in place of the last, and answers with `shown` and its seeds. `kept` stays here.
  protocol::BegunFight begin(PlayerData& player, Value shown, const Value& kept = {}) const;
  /// All that belongs to the open fight: what was shown, what was kept, its seeds. Null when there is none.
  const Value& opened(const PlayerData& player) const;
  /// Ends it without a result. What it was, for a mode that softens the loss; null when nothing was paid for it.
  Value leave(PlayerData& player) const;

  /// By what rules a fight is fought again, with the guide that stood beside it.
  struct Rules {
    BattleSetup setup;
    BattleSimulator::Wrap guide = {};
  };
  struct Fought {
    // As opened() had it.
    const Value& fight;
    BattleSimulator& battle;
    bool won;
    // Of the player's own fighters.
    int fallen;
    protocol::FightEnd end;
  };
  /// Fights it again from the reported inputs, and believes nothing else. `end` gives what it has earned; it may begin
  /// the next fight of a series.
  Answer finish(PlayerData& player, const protocol::FightReport& report,
                const std::function<Rules(const Value& fight)>& rules,
                const std::function<Answer(const Fought& fought)>& end) const;
  /// The same for games that are no battles: their worth is for `end` to find out. `reported` is the game's logicSeed.
  Answer finishGame(PlayerData& player, std::int64_t reported,
                    const std::function<Answer(const Value& fight)>& end) const;

  /// Whoever comes back without a result has lost nothing. A result that still comes pays again.
  void payBack(PlayerData& player) const;

 private:
  // Secrets; the last answer is {battle: its logicSeed, data, next: that of the fight that began with it}
  const std::string _open, _last;
  const Price _price;
};

struct FoughtAgain {
  // Null when there are no inputs, or when the player saw it end in another way.
  std::unique_ptr<BattleSimulator> battle;
  // Then it says which.
  Answer refusal;
};
/// Fights a reported battle again from its inputs, and believes nothing else. Reports that are refused are counted in
/// the fight, which `stored` finds where it is kept; the fourth ends it as if the player had left. Combos that were
/// danced in it are known from then on.
FoughtAgain fightAgain(PlayerData& player, const OpenFight::Rules& rules, const Value& fight, const Value& reported,
                       std::function<Value&(PlayerData&)> stored);

/// What began yesterday counts for yesterday: it takes none of today's tries.
bool begunToday(PlayerData& player, const Value& fight);

}  // namespace qel
