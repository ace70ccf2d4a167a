#pragma once

#include <algorithm>
#include <map>
#include <optional>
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
    // Battle time in milliseconds; 0: when something happens.
    double ends = 0;
  };
  struct Card {
    std::string id, skill;
    // In the fighter's window, from 1.
    int place = 0;
    // In points
    int cost = 0;
    int seals = 0;
    int level = 1;
    // A skill has brought it back.
    bool isEncore = false;
    CardStatus status = CardStatus::Normal;
  };

  void appear(const record::UnitInfo& info);

  // --- health
  double hp = 0, hpMax = 0, rp = 0, rpMax = 0, shield = 0;
  double health() const { return hpMax > 0 ? std::clamp(hp / hpMax, 0.0, 1.0) : 0; }
  double flair() const { return rpMax > 0 ? std::clamp(rp / rpMax, 0.0, 1.0) : 0; }

  // --- buffs
  void addBuff(const record::AddBuff& event, double time);
  void clearBuff(const record::ClearedBuff& cleared);
  void clearBuffs();
  const std::vector<Buff>& buffs() const { return _buffs; }
  /// The buffs of one group share the longest time.
  double endOf(const Buff& buff) const;
  bool has(Status status) const { return _statuses.contains(statusName(status)); }
  /// Some buff of it has this display.
  bool shows(std::string_view display) const;
  double growth() const { return _growth; }

  // --- cards
  void refreshCards(const record::SCWRefresh& event);
  void removeCard(std::string_view id);
  void removeCards() { _cards.clear(), windows = 0; }
  Card* card(std::string_view id);
  const Card* card(std::string_view id) const { return const_cast<BattleRoleModel*>(this)->card(id); }
  const std::vector<Card>& cards() const { return _cards; }
  int windows = 0;

  // That of its line in the record, whatever form it takes.
  std::string id;
  std::string proto, figure, name, owner, trait;
  BattlePosition home;
  int cell = 0, level = 0, star = 0;
  // Of its player, with which it came.
  int wave = 0;
  // Skills that it is playing: until they are over it plays no card.
  int works = 0;
  // When the latest of them lets go; 0 when nobody knows.
  double freeAt = 0;
  void holdFor(double duration, double time) { freeAt = duration > 0 ? time + duration : 0; }
  bool hasUnique = false;
  // Who dealt the latest blow; empty for harm that nobody deals.
  std::string struckBy;
  Life life = Life::Standing;

  bool standing() const { return life == Life::Standing; }
  bool uniqueReady() const { return hasUnique && standing() && rpMax > 0 && rp >= rpMax; }

 private:
  void apply(const record::EffectDetail& effect, bool begins);

  std::vector<Buff> _buffs;
  std::map<std::string, int, std::less<>> _statuses;
  double _growth = 0;
  std::vector<Card> _cards;
};

}  // namespace qel
