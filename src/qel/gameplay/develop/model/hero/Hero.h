#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

class World;
class HeroPrototype;
class SkillList;
class HeroEquip;
class HeroSoulSlot;
class Relation;
class InnerAttr;
class HeroPotential;
class AttrNumbers;

/// A hero that the player owns: how far it has grown, and what it wears. HeroList keeps all of them.
///
/// What a hero is by birth stands in its HeroPrototype, what growing costs in HeroGrowth, how attributes come about in
/// HeroAttributes.
class Hero {
 public:
  Hero(World& world, std::string id);
  ~Hero();

  const std::string& getId() const { return _id; }
  const HeroPrototype& getHeroPrototype() const { return _prototype; }
  /// The row of "HeroBase".
  RowOf<"HeroBase"> getConfig() const;
  /// "Model_H002": its figure, its pictures and its lines.
  const std::string& getModelId() const;
  const std::string& getModel() const { return getModelId(); }
  /// A HeroType.
  std::string getType() const;
  /// "SECT3".
  std::string getSectType() const;
  /// The one it is born with, unless something has raised it.
  int getRareity() const;

  int getLevel() const { return _data.level; }
  /// Gathered since the last level.
  std::int64_t getExp() const { return _data.exp; }
  /// Kept for the time when the player's level allows more.
  std::int64_t getExpPool() const { return _data.expPool; }
  int getStar() const { return _data.star; }
  /// A step of HeroQualityGrade: 10, 20, 21 ...
  int getQuality() const { return _data.quality; }

  SkillList& getSkillList() { return *_skills; }
  const SkillList& getSkillList() const { return *_skills; }
  /// The four pieces of equipment, by position from 1.
  const std::vector<std::unique_ptr<HeroEquip>>& getEquips() const { return _equips; }
  HeroEquip* getEquipByPos(int position) const;
  HeroEquip* getEquipById(std::string_view equipId) const;
  const std::vector<std::unique_ptr<HeroSoulSlot>>& getSoulSlotArray() const { return _soulSlots; }
  HeroSoulSlot* getSoulSlotById(std::string_view slotId) const;
  const std::vector<std::unique_ptr<Relation>>& getRelationList() const { return _relations; }
  Relation* getRelationById(std::string_view relationId) const;
  InnerAttr& getInnerAttr() const { return *_innerAttr; }
  /// The eight potentials in order.
  const std::vector<std::unique_ptr<HeroPotential>>& getPotentialList() const { return _potentials; }
  /// The skill that awakening or a broken potential has put in place of this one; itself as long as none has.
  std::string skillInPlaceOf(std::string skillId) const;
  /// `flag` is one of its flags and one that heritage knows.
  bool hasHeritageFlag(std::string_view flag) const;

  /// All attributes as they count in an environment (GameEnvType).
  const AttrNumbers& getAttributes(std::string_view environment = GameEnvType::kNormal) const;
  double getAttr(std::string_view attrType, std::string_view environment = GameEnvType::kNormal) const;
  /// One number for how strong it is; whole.
  double getCombat(std::string_view environment = GameEnvType::kNormal) const;

  /// Where it stands in the main team, or in the preview that runs; 0 for nowhere.
  int getBattlePos() const;
  /// Runs `look` while the hero counts as standing there.
  void setPreviewBattlePos(int position, const std::function<void()>& look);

  /// Runs `look` with a hero that is like this one but for a change, written as the server sends it. This one and all
  /// others stay as they are.
  void imagine(const Value& change, const std::function<void(const Hero&)>& look) const;

  /// Takes the fields that are there: the whole hero or a change.
  void synchronize(const Value& hero);
  /// Starts anew from everything that is known; for changes that take something away. Skills, pieces and slots are
  /// other objects afterwards.
  void reset(const Value& hero);

 private:
  void createParts();

  struct Data {
    int level = 1, star = 1, quality = 10, rarity = 0;
    std::int64_t exp = 0, expPool = 0;
    FIELDS(level, exp, expPool, star, quality, rarity)
  };

  World& _world;
  std::string _id;
  const HeroPrototype& _prototype;
  Data _data;
  std::optional<int> _previewPos;
  std::unique_ptr<SkillList> _skills;
  std::vector<std::unique_ptr<HeroEquip>> _equips;
  std::vector<std::unique_ptr<HeroSoulSlot>> _soulSlots;
  std::vector<std::unique_ptr<Relation>> _relations;
  std::unique_ptr<InnerAttr> _innerAttr;
  std::vector<std::unique_ptr<HeroPotential>> _potentials;
};

}  // namespace qel
