#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/core/BattleRecords.h"

namespace qel {

/// A fighter as the record has told of it so far. What draws a fighter reads this; nothing else is kept of it, so that
/// a battle that was skipped looks as one that was watched.
class BattleRoleModel {
 public:
  enum class Life : std::uint8_t { Standing, Fallen, Reviving, Gone };

  struct Buff {
    std::string id, group;
    std::vector<std::string> displays;
    double begins = 0;
    // Battle time in milliseconds; 0 if the buff has no time limit.
    double ends = 0;
  };
  struct Card {
    std::string id, skill;
    // The card's place in the fighter's hand, from 1.
    int place = 0;
    // In points of energy.
    int cost = 0;
    // How many buffs seal the card. A sealed card can't be played.
    int seals = 0;
    int level = 1;
    // A skill has brought the card back.
    bool isBroughtBack = false;
    CardStatus status = CardStatus::Normal;
  };

  void appear(const record::UnitInfo& info);

  // --- health (hp) and rage (rp)
  double hp = 0, hpMax = 0, rp = 0, rpMax = 0, shield = 0;
  // The full health with which the fighter came. What has changed it ends when the fighter falls.
  double ownHpMax = 0;
  double health() const { return hpMax > 0 ? std::clamp(hp / hpMax, 0.0, 1.0) : 0; }
  double rage() const { return rpMax > 0 ? std::clamp(rp / rpMax, 0.0, 1.0) : 0; }
  // How many deadly blows the fighter's buffs let it survive.
  double extraLives = 0;
  /// One extra life is enough for all hits of a skill run; `blow` is 0 for damage that no hit does.
  void survive(RunId blow) {
    if (!blow || _survived.insert(blow).second) extraLives = std::max(0.0, extraLives - 1);
  }

  // --- buffs
  void addBuff(const record::AddBuff& event, double time);
  void clearBuff(const record::ClearedBuff& cleared);
  void clearBuffs();
  const std::vector<Buff>& buffs() const { return _buffs; }
  /// Battle time. All buffs of one group last as long as the longest of them.
  double endOf(const Buff& buff) const;
  bool has(Status status) const { return _statuses.contains(statusName(status)); }
  /// Whether one of the buffs has this display name.
  bool shows(std::string_view display) const;
  /// How much larger buffs make the figure: 0 for its normal size.
  double growth() const { return _growth; }

  // --- cards
  void refreshCards(const record::SCWRefresh& event);
  void removeCard(std::string_view id);
  void removeCards() { _cards.clear(), windows = 0; }
  Card* card(std::string_view id);
  const Card* card(std::string_view id) const { return const_cast<BattleRoleModel*>(this)->card(id); }
  const std::vector<Card>& cards() const { return _cards; }
  // How many cards the fighter can hold.
  int windows = 0;

  // The id of the fighter's line in the record. It stays the same when the fighter transforms.
  std::string id;
  std::string proto, figure, name, owner, trait;
  BattlePosition home;
  int cell = 0, level = 0, star = 0;
  // The wave of its player with which the fighter came.
  int wave = 0;
  // The number of skills that the fighter is playing. Until all are over it plays no card.
  int runningSkills = 0;
  // Battle time at which the latest skill ends; 0 if that is unknown.
  double freeAt = 0;
  void setBusyFor(double duration, double time) { freeAt = duration > 0 ? time + duration : 0; }
  bool hasUnique = false;
  // The energy that it costs to interrupt the rival with the unique skill, in thousandths of a point.
  double interruptCost = 0;
  // Who made the latest hit; empty for damage without an attacker.
  std::string struckBy;
  Life life = Life::Standing;

  bool standing() const { return life == Life::Standing; }
  bool uniqueReady() const { return hasUnique && standing() && rpMax > 0 && rp >= rpMax; }

 private:
  void apply(const record::EffectDetail& effect, bool begins);

  std::vector<Buff> _buffs;
  std::map<std::string, int, std::less<>> _statuses;
  double _growth = 0;
  // The skill runs from which an extra life has saved the fighter.
  std::set<RunId> _survived;
  std::vector<Card> _cards;
};

}  // namespace qel
