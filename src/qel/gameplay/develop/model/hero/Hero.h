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
  /// "Model_H002": the id of the hero's figure, pictures and lines.
  const std::string& getModelId() const;
  const std::string& getModel() const { return getModelId(); }
  /// The hero's role, a HeroType.
  std::string getType() const;
  /// The sect to which the hero belongs, such as "SECT3".
  std::string getSectType() const;
  /// The rarity of the hero's row, unless something has raised it.
  int getRareity() const;

  int getLevel() const { return _data.level; }
  /// Experience gathered since the last level.
  std::int64_t getExp() const { return _data.exp; }
  /// Experience beyond the level limit, kept until the player's level allows more.
  std::int64_t getExpPool() const { return _data.expPool; }
  int getStar() const { return _data.star; }
  /// How many pieces the next star takes; 0 when the hero has every star.
  std::int64_t getNextStarCost() const;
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
  /// The eight potentials of the hero, in their order.
  const std::vector<std::unique_ptr<HeroPotential>>& getPotentialList() const { return _potentials; }
  /// The skill that an awakening or a broken potential has put in place of `skillId`; else `skillId` itself.
  std::string skillInPlaceOf(std::string skillId) const;
  /// Whether the hero has this flag and the mask halls use it.
  bool hasHeritageFlag(std::string_view flag) const;

  /// All attributes as they count in an environment (GameEnvType).
  const AttrNumbers& getAttributes(std::string_view environment = GameEnvType::kNormal) const;
  double getAttr(std::string_view attrType, std::string_view environment = GameEnvType::kNormal) const;
  /// How strong the hero is; a whole number.
  double getCombat(std::string_view environment = GameEnvType::kNormal) const;

  /// The hero's position in the main team, or in the preview that runs; 0 for none.
  int getBattlePos() const;
  /// Runs `look` while the hero counts as standing at `position`.
  void setPreviewBattlePos(int position, const std::function<void()>& look);

  /// Runs `look` with a copy of this hero after `change`, written as the server sends it. The hero stays as it is.
  void previewChange(const Value& change, const std::function<void(const Hero&)>& look) const;

  /// Takes the fields that are there: the whole hero or a change.
  void synchronize(const Value& hero);
  /// Rebuilds the hero from all its data; for changes that take something away. Pointers to its skills, pieces and
  /// slots are invalid afterwards.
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
  // The position in the team that is being tried out; without a value the hero's real one counts.
  std::optional<int> _previewPos;
  std::unique_ptr<SkillList> _skills;
  std::vector<std::unique_ptr<HeroEquip>> _equips;
  std::vector<std::unique_ptr<HeroSoulSlot>> _soulSlots;
  std::vector<std::unique_ptr<Relation>> _relations;
  std::unique_ptr<InnerAttr> _innerAttr;
  std::vector<std::unique_ptr<HeroPotential>> _potentials;
};

}  // namespace qel
