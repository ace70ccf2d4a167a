/*
 * Implements what buffs do to fighters and players: shifting attributes, setting states, adding
 * shields or lives, ticking at intervals and sealing cards. take() applies an effect and, where
 * needed, remembers an item, id or timer by which cancel() finds exactly its own share again. No
 * destructor undoes anything, so cancel() has to run before a buff is dropped. Effects meant for a
 * fighter do nothing on a player, and the energy effects do nothing on a fighter. The classes stay
 * private to this code; callers get them through the factory functions at the end.
 */
#include "qel/battle/core/BuffEffects.h"

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel::effect {

namespace {

using record::EffectDetail;

/// Base of all effects. clone() makes a new effect of the same kind that has not acted yet.
template <class Self>
class Base : public BuffEffect {
 public:
  // Copies the settings with the copy constructor of the concrete class, then lets reset() forget
  // what the original has done. The copy is typed as Self, so a reset() declared there hides the
  // empty one below. A new effect that remembers something in take() needs its own reset(), or its
  // clone could undo the original's work.
  Effect clone() const override {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->reset();
    return copy;
  }
  void reset() {}
};

/// A positive or negative amount that a buff has added to an item of an AttributeNumber.
class Offset {
 public:
  // The sign only selects the item, and the amount is stored without it: -5 adds 5 to the item for
  // negative values. The item, amount and limit are kept, so that cancel() removes the same
  // numbers even if others have been added since.
  void take(AttributeNumber& number, double value, std::string_view item, std::optional<double> limit = {}) {
    _item = &number.item(value >= 0, item);
    _value = std::abs(value);
    _limit = limit;
    _item->addNumber(_value);
    if (_limit) _item->addUpperLimit(*_limit);
  }
  void cancel() {
    // Null before take() and after the first cancel(), so an amount is never removed twice.
    if (!_item) return;
    _item->removeNumber(_value);
    if (_limit) _item->removeUpperLimit(*_limit);
    _item = nullptr;
  }
  // Forgets the item without removing the amount, which still belongs to the effect that was
  // copied.
  void reset() { _item = nullptr; }

 private:
  AttributeNumber::Item* _item = nullptr;
  double _value = 0;
  std::optional<double> _limit;
};

// Shifts one attribute of a fighter, found by name when the buff takes effect.
class Numeric : public Base<Numeric> {
 public:
  // The first character is always cut off as the sign, so a name has to carry one: "-atk" with 5
  // becomes "atk" with -5, and "+atk" with 5 stays at 5. An empty name is allowed and stays empty.
  Numeric(std::string_view signedName, double value, std::string_view item, std::optional<double> limit)
      : _name(signedName.substr(std::min<std::size_t>(1, signedName.size()))),
        _value(!signedName.empty() && signedName.front() == '-' ? -value : value),
        _item(item),
        _limit(limit) {}

  EffectDetail take(BattleContext& battle, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    // Stays null for a player or when no attribute is found; change() then skips both taking and
    // cancelling.
    _number = unit ? unit->attribute(_name) : nullptr;
    change(battle, buff, [&] { _offset.take(*_number, _value, _item, _limit); });
    return {};
  }
  EffectDetail cancel(BattleContext& battle, Buff& buff) override {
    change(battle, buff, [&] { _offset.cancel(); });
    return {};
  }
  void reset() { _number = nullptr, _offset.reset(); }

 private:
  // Wraps both directions, because a change to maximum health must be followed by a refresh. The
  // ratio is read before apply(), since afterwards the maximum it relates to has already moved.
  template <class F>
  void change(BattleContext& battle, Buff& buff, F apply) {
    if (!_number) return;
    Unit& unit = *buff.target.asUnit();
    const bool isHealth = _number == &unit.health.maxHp || _number == &unit.health.maxHpRate;
    const double ratio = isHealth ? unit.health.ratio() : 0;
    apply();
    if (isHealth) battle.health().refreshMaxHp(unit, ratio, buff.runId);
  }

  std::string _name;
  double _value;
  std::string _item;
  std::optional<double> _limit;
  AttributeNumber* _number = nullptr;
  Offset _offset;
};

// Keeps nothing to undo, because the fighter itself tracks how often a state was given. The number
// that it returns goes into the record.
class HasStatus : public Base<HasStatus> {
 public:
  explicit HasStatus(Status status) : _status(status) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    if (!buff.target.asUnit()) return {};
    return {statusName(_status), 0, buff.target.asUnit()->addStatus(_status)};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    if (!buff.target.asUnit()) return {};
    return {statusName(_status), 0, buff.target.asUnit()->removeStatus(_status)};
  }

 private:
  Status _status;
};

// Adds a shield of its own to the fighter's list, so that it can end without touching the others.
class Shield : public Base<Shield> {
 public:
  Shield(double value, std::optional<double> limit) : _value(floorFixed(value)), _limit(limit) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit || _value <= 0) return {};
    // The limit applies to the fighter's shield as a whole, not to this one alone. With a limit of
    // 100 and 70 already there, a value of 50 adds only 30. Without room a shield of 0 is added,
    // which cancel() removes like any other.
    const double room = _limit ? std::max(0.0, floorFixed(*_limit) - unit->health.shield()) : _value;
    _id = unit->health.nextId++;
    unit->health.shields.push_back({_id, std::min(_value, room)});
    return {"Shield", unit->health.shield()};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    // An id of 0 means that take() added nothing. This check also guards the next line, because an
    // id is set only when the target is a fighter.
    if (!_id) return {};
    Health& health = buff.target.asUnit()->health;
    std::erase_if(health.shields, [this](const Health::Shield& shield) { return shield.id == _id; });
    _id = 0;
    return {"Shield", health.shield()};
  }
  void reset() { _id = 0; }

 private:
  double _value;
  std::optional<double> _limit;
  int _id = 0;
};

// Works like Shield, with an entry in the list of lives and an id from the same counter.
class NeverDie : public Base<NeverDie> {
 public:
  explicit NeverDie(int lives) : _lives(lives) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit) return {};
    _id = unit->health.nextId++;
    unit->health.lives.push_back({_id, _lives});
    return {"NeverDie", static_cast<double>(unit->health.extraLives())};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    if (!_id) return {};
    Health& health = buff.target.asUnit()->health;
    std::erase_if(health.lives, [this](const Health::Lives& some) { return some.id == _id; });
    _id = 0;
    return {"NeverDie", static_cast<double>(health.extraLives())};
  }
  void reset() { _id = 0; }

 private:
  int _lives;
  int _id = 0;
};

// Lets a fighter revive with the given health. Its entries carry no id; they are told apart by
// their values.
class Revival : public Base<Revival> {
 public:
  Revival(double hp, double ratio) : _hp(hp), _ratio(ratio) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit) return {};
    unit->health.revivals.push_back({_hp, _ratio});
    unit->addStatus(Status::Revivable);
    // Marks the buff itself, so that it can be found by its tag as one that grants a revival.
    buff.addTag(std::string("$") + statusName(Status::Revivable));
    return {statusName(Status::Revivable), 0, static_cast<int>(unit->health.revivals.size())};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit) return {};
    auto& revivals = unit->health.revivals;
    // Comparing doubles exactly works here, because the entry was made from these same values. Of
    // several equal entries it doesn't matter which one goes.
    const auto own = std::ranges::find_if(
        revivals, [this](const Health::Revival& other) { return other.hp == _hp && other.ratio == _ratio; });
    // The entry may be gone already; the state and the tag are taken back all the same.
    if (own != revivals.end()) revivals.erase(own);
    unit->removeStatus(Status::Revivable);
    buff.removeTag(std::string("$") + statusName(Status::Revivable));
    return {statusName(Status::Revivable), 0, static_cast<int>(revivals.size())};
  }

 private:
  double _hp, _ratio;
};

// Works on fighters and players alike, since both hold buffs.
class Immune : public Base<Immune> {
 public:
  explicit Immune(std::string_view tag) : _tag(tag) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    buff.target.buffs.immuneTags.push_back(_tag);
    return {};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    auto& tags = buff.target.buffs.immuneTags;
    const auto own = std::ranges::find(tags, _tag);
    // Erases one occurrence only, so that another buff giving the same immunity keeps its own.
    if (own != tags.end()) tags.erase(own);
    return {};
  }

 private:
  std::string _tag;
};

// Hurts, heals or drains rage at regular intervals until it is cancelled.
class Period : public Base<Period> {
 public:
  enum class What { HpDamage, HpRecovery, RpDamage };
  // A positive interval is raised to at least one frame, while 0 or less means that the effect
  // never ticks.
  Period(What what, std::string_view kind, double amount, double interval)
      : _what(what), _kind(kind), _amount(amount), _interval(interval > 0 ? std::max(interval, rules::kFrame) : 0) {}

  EffectDetail take(BattleContext& battle, Buff& buff) override {
    // Only sets the timer, so the first tick comes one interval after the start.
    if (buff.target.asUnit() && _interval > 0) next(battle, buff);
    return {};
  }
  EffectDetail cancel(BattleContext& battle, Buff&) override {
    battle.timers.cancel(_timer);
    return {};
  }
  // A clone must not hold the original's timer id, or cancelling the clone would stop the
  // original's ticks.
  void reset() { _timer = 0; }

 private:
  // Each tick sets the next one. A callback sees its own time as now, so ticks don't drift with
  // the frames: from 500 with an interval of 1000 they come at 1500, 2500 and so on. The callback
  // holds plain references to the effect and the buff, which is why cancel() must stop it before
  // they are gone.
  void next(BattleContext& battle, Buff& buff) {
    _timer = battle.timers.after(_interval, [this, &battle, &buff] {
      // Keeps the buff alive, because a tick may dispel the buff that it belongs to.
      const std::shared_ptr<Buff> held = buff.shared_from_this();
      // The next tick is set before this one acts, because a deadly tick ends the buff and with it this effect's timer.
      next(battle, buff);
      act(battle, buff);
    });
  }
  void act(BattleContext& battle, Buff& buff) {
    Unit& unit = *buff.target.asUnit();
    // Scales recovery only. A factor of -0.25 turns 100 into 75; at -1 or below nothing is healed,
    // and recovery never becomes damage.
    const double hot = std::max(0.0, 1 + unit.attributes.hotfactor.value());
    if (_what == What::HpDamage) battle.health().applyPeriodDamage(buff.source, unit, _amount, _kind, buff.runId);
    if (_what == What::HpRecovery) battle.health().applyRecovery(unit, _amount * hot, buff.runId);
    if (_what == What::RpDamage) battle.rage().damage(unit, _amount, buff.runId);
  }

  What _what;
  std::string _kind;
  double _amount, _interval;
  BattleTimers::Id _timer = 0;
};

// Shifts one of a player's energy rates; the member pointer says which. The status is recorded
// after each change, so that the records show the new rate's effect.
class Energy : public Base<Energy> {
 public:
  Energy(AttributeNumber BattlePlayer::*rate, double value) : _rate(rate), _value(value) {}
  EffectDetail take(BattleContext&, Buff& buff) override {
    BattlePlayer* player = buff.target.asPlayer();
    if (!player) return {};
    _offset.take(player->*_rate, _value, "+a");
    player->recordEnergyStatus();
    return {};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    _offset.cancel();
    if (buff.target.asPlayer()) buff.target.asPlayer()->recordEnergyStatus();
    return {};
  }
  void reset() { _offset.reset(); }

 private:
  AttributeNumber BattlePlayer::*_rate;
  double _value;
  Offset _offset;
};

// Changes nothing in the battle and only puts the amount into the records.
class Resize : public Base<Resize> {
 public:
  explicit Resize(double change) : _change(change) {}
  EffectDetail take(BattleContext&, Buff&) override { return {"Resize", _change}; }
  EffectDetail cancel(BattleContext&, Buff&) override { return {"Resize", _change}; }

 private:
  double _change;
};

// Seals one card of a fighter, which the chooser picks when the buff takes effect.
class SealCard : public Base<SealCard> {
 public:
  explicit SealCard(std::function<SkillCard*(const Unit&)> chooser) : _chooser(std::move(chooser)) {
    if (!_chooser) throw std::invalid_argument("invalid config: no card chooser");
  }
  EffectDetail take(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit) return {};
    // The state is set before a card is chosen, so it holds even if the chooser finds none.
    // cancel() therefore removes it first, whether or not a card was sealed.
    unit->addStatus(Status::CardSealed);
    SkillCard* card = _chooser(*unit);
    if (!card) return {};
    // Remembers the id and not the pointer, which could dangle once the card is replaced.
    _card = card->id;
    // Seals are counted, so a card sealed by two buffs still has one seal left when the first of
    // them ends. The record carries the new count.
    return {statusName(Status::CardSealed), 0, 0, _card, ++card->seals};
  }
  EffectDetail cancel(BattleContext&, Buff& buff) override {
    Unit* unit = buff.target.asUnit();
    if (!unit) return {};
    unit->removeStatus(Status::CardSealed);
    if (_card.empty()) return {};
    // The card may have been replaced meanwhile.
    for (const auto& card : unit->cards)
      if (card && card->id == _card) return {statusName(Status::CardSealed), 0, 0, _card, --card->seals};
    return {statusName(Status::CardSealed)};
  }
  // A clone keeps the chooser but picks a card of its own.
  void reset() { _card.clear(); }

 private:
  std::function<SkillCard*(const Unit&)> _chooser;
  std::string _card;
};

}  // namespace

Effect numericEffect(std::string_view signedName, double value, std::string_view item, std::optional<double> limit) {
  return std::make_unique<Numeric>(signedName, value, item, limit);
}
// Without a status the result is null, which OptionalEffect accepts as an effect that does
// nothing.
Effect statusEffect(std::optional<Status> status) {
  if (!status) return nullptr;
  return std::make_unique<HasStatus>(*status);
}
Effect daze() { return statusEffect(Status::Dazed); }
Effect silence() { return statusEffect(Status::Silent); }
Effect numb() { return statusEffect(Status::Numbed); }
Effect damageImmunity() { return statusEffect(Status::DamageImmunity); }
Effect shieldEffect(double value, std::optional<double> limit) { return std::make_unique<Shield>(value, limit); }
Effect neverDie(int lives) { return std::make_unique<NeverDie>(lives); }
Effect revivalEffect(double hp, double ratio) { return std::make_unique<Revival>(hp, ratio); }
Effect immuneEffect(std::string_view tag) { return std::make_unique<Immune>(tag); }
Effect periodHPDamage(std::string_view kind, double amount, double interval) {
  return std::make_unique<Period>(Period::What::HpDamage, kind, amount, interval);
}
Effect periodHPRecover(std::string_view kind, double amount, double interval) {
  return std::make_unique<Period>(Period::What::HpRecovery, kind, amount, interval);
}
Effect periodRPDamage(std::string_view kind, double amount, double interval) {
  return std::make_unique<Period>(Period::What::RpDamage, kind, amount, interval);
}
Effect offsetEnergySpeedRate(double value) { return std::make_unique<Energy>(&BattlePlayer::energySpeedRate, value); }
Effect offsetEnergyGrowthRate(double value) { return std::make_unique<Energy>(&BattlePlayer::energyGrowthRate, value); }
Effect resizeEffect(double change) { return std::make_unique<Resize>(change); }
Effect sealCardEffect(std::function<SkillCard*(const Unit&)> chooser) {
  return std::make_unique<SealCard>(std::move(chooser));
}

}  // namespace qel::effect
