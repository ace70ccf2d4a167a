#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "qel/battle/core/AttributeNumber.h"
#include "qel/battle/core/BattleTypes.h"

namespace qel {

// A fighter's attributes: name, default, whether only whole numbers are allowed. FightValues and FightAttributes have a
// member for each.
//
//   atk, atkrate                  attack, and the factor for it; `def` and `defrate` are the same for defence
//   atkdec, atkweaken             taken off the attack of whoever hits the fighter: an amount, and a share
//   defdec, defweaken             taken off the defence of the fighter's target: an amount, and a share
//   critrate, uncritrate          the chance of critical hits, and what is taken off that chance of an attacker
//   blockrate, unblockrate        the chance to block a hit, and what is taken off that chance of a target
//   critstrg, blockstrg           added to the damage factor of critical hits, and to the share that a block keeps off
//   hurtrate, hurtval             more damage with each hit: a share, and an amount
//   unhurtrate                    less damage taken, as a share
//   effectrate, uneffectrate      makes control effects of the fighter more likely, and those on the fighter less likely
//   effectstrg                    makes the fighter's buffs stronger or longer
//   absorption, reflection        the share of a hit that heals the attacker, and the share that the target gives back
//   becuredrate, cureval          more healing received, as a share, and more healing given, as an amount
//   rprecvrate, hotfactor         more rage from skills, and more healing over time, both as shares
//   unyieldfactor                 more damage, the more health the fighter has lost
//   fatalthreshold, fatalfactor   more damage while the fighter's own share of health is at most the threshold
//   slaythreshold, slayfactor     more damage while the target's share of health is at most the threshold
// clang-format off
#define QEL_FIGHT_ATTRIBUTES(X) \
  X(atk, 0, true)           X(atkrate, 1, false)        X(atkdec, 0, true)         X(atkweaken, 0, false)     \
  X(def, 0, true)           X(defrate, 1, false)        X(defdec, 0, true)         X(defweaken, 0, false)     \
  X(critrate, 0, false)     X(uncritrate, 0, false)     X(critstrg, 0, false)                                 \
  X(blockrate, 0, false)    X(unblockrate, 0, false)    X(blockstrg, 0, false)                                \
  X(hurtrate, 0, false)     X(unhurtrate, 0, false)     X(hurtval, 0, true)                                   \
  X(effectrate, 0, false)   X(uneffectrate, 0, false)   X(effectstrg, 0, false)                               \
  X(absorption, 0, false)   X(reflection, 0, false)     X(becuredrate, 0, false)   X(cureval, 0, true)        \
  X(rprecvrate, 0, false)   X(hotfactor, 0, false)      X(unyieldfactor, 0, false)                            \
  X(fatalthreshold, 0, false) X(fatalfactor, 0, false)  X(slaythreshold, 0, false) X(slayfactor, 0, false)
/// One number for each kind of skill: `skillhurt.unique` raises the damage of unique skills by a share, `skillhurtval`
/// by an amount. `skillunhurt` lowers the damage that such skills do to the fighter.
#define QEL_KIND_ATTRIBUTES(X) X(skillhurt, false) X(skillunhurt, false) X(skillhurtval, true)
/// One number for each tag that an opponent may have, on top of the attribute without "co_": `co_hurtrate.TANK` is added
/// to `hurtrate` against tanks.
#define QEL_TARGET_ATTRIBUTES(X) \
  X(co_atkrate) X(co_defrate) X(co_critrate) X(co_uncritrate) X(co_blockrate) X(co_unblockrate) X(co_hurtrate) X(co_unhurtrate)
// clang-format on

/// A value for each active kind of skill.
struct KindValues {
  std::array<double, kActiveSkillKinds> values{};
  double operator[](SkillKind kind) const {
    return kind == SkillKind::Passive ? 0 : values[static_cast<std::size_t>(kind)];
  }
  double& operator[](SkillKind kind) { return values.at(static_cast<std::size_t>(kind)); }
  template <class F>
  void fields(F& f) {
    for (int i = 0; i < kActiveSkillKinds; ++i) f(kSkillKindNames[i], values[i]);
  }
};

/// The attributes as plain numbers, for the data of a fighter and for UnitSnapshot.
struct FightValues {
#define X(name, initial, whole) double name = initial;
  QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(name, whole) KindValues name;
  QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(name) std::map<std::string, double> name;
  QEL_TARGET_ATTRIBUTES(X)
#undef X

  template <class F>
  void fields(F& f) {
#define X(name, initial, whole) f(#name, name);
    QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(name, whole) f(#name, name);
    QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(name) f(#name, name);
    QEL_TARGET_ATTRIBUTES(X)
#undef X
  }
};

/// The attributes of a fighter in battle, which buffs change.
class FightAttributes {
 public:
  using ByKind = std::array<AttributeNumber, kActiveSkillKinds>;
  using ByTarget = std::map<std::string, AttributeNumber, std::less<>>;

  explicit FightAttributes(const FightValues& values);

  /// Finds "atk", "skillhurt.unique" or "co_hurtrate.TANK"; null for an unknown name. The number for a tag is made on
  /// first use.
  AttributeNumber* find(std::string_view dottedName);
  void copyTo(FightValues& values) const;

#define X(name, initial, whole) AttributeNumber name{initial, whole};
  QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(name, whole) ByKind name;
  QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(name) ByTarget name;
  QEL_TARGET_ATTRIBUTES(X)
#undef X
};

/// The parts of a dotted name: "skillhurt.unique" gives `name` "skillhurt" and `first` "unique". A dot at the start
/// belongs to the name.
struct AttributeName {
  std::string_view name, first, second;
};
AttributeName unpackAttrName(std::string_view dottedName);

}  // namespace qel
