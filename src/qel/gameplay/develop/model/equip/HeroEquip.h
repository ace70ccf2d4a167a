#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class EquipRefineSlot;
class Hero;

enum class EquipDevelopStage { kLevel = 1, kQuality = 2, kMaxQuality = 3 };

/// What a piece gives at some star, level and quality, even if nobody owns it.
struct HeroEquipAttribute {
  static double getAttNumByIndex(World& world, std::string_view equipId, int star, int level,
                                 std::string_view qualityId, std::string_view attrType);
  struct Attr {
    std::string attrType;
    double attrNum = 0;
    bool operator==(const Attr&) const = default;
  };
  /// All attributes that the piece gives, in the order of its quality's row. Numbers that aren't percentages are
  /// rounded down.
  static std::vector<Attr> getAttrList(World& world, std::string_view equipId, int star, int level,
                                       std::string_view qualityId);
};

/// One of the four pieces of equipment that a hero wears for good. It has a level up to the cap of its quality step,
/// stars, awakenings (evolve), and slots with a refined attribute each.
class HeroEquip {
 public:
  /// `index` is its position on the hero, from 1.
  HeroEquip(World& world, const Hero& owner, std::string id, int index);
  ~HeroEquip();

  const std::string& getId() const { return _id; }
  int getIndex() const { return _index; }
  const Hero& getOwner() const { return _owner; }
  /// The row of "HeroEquipBase".
  RowOf<"HeroEquipBase"> getConfig() const { return _config; }
  /// 1 to 4: what kind of piece it is.
  int getType() const { return _config["Type"].asInt(); }

  int getLevel() const { return _data.level; }
  int getStar() const { return _data.star; }
  int getEvolve() const { return _data.evolve; }
  int getQuality() const { return _data.quality; }
  const std::string& getQualityId() const { return _data.qualityId; }
  /// The row of "HeroEquipQuality" for the piece's quality.
  RowOf<"HeroEquipQuality"> getQualityConfig() const;
  /// The row of the next quality; "" at the highest quality.
  std::string getNextQualityId() const { return getQualityConfig()["NextQuality"].text(); }

  EquipDevelopStage getCurDevelopStage() const;
  bool isMaxStar() const;
  bool isMaxEvolve() const;
  /// What a star or an awakening asks for besides its price, such as {"Star": 3}. 0 means the next one.
  const Value& getUpStarLimit(int star = 0) const;
  const Value& getUpEvolveLimit(int evolve = 0) const;

  Amounts getUpStarCost(int star = 0) const;
  Amounts getUpEvolveCost(int evolve = 0) const;
  Amounts getCostItemByQuality() const;
  std::string getLevelUpCostId() const { return _config["Cost"]["id"].text(); }
  /// The price from `level` to the next; 0 means the piece's own level.
  std::int64_t getUpLevelCost(int level = 0) const;

  /// The price of refining `count` slots: normal takes items and gold, special better items and diamonds.
  Amount getRefineItemCost(int count) const { return refineCost("HeroEquipRefine_NormalConsume", 0, count); }
  Amount getRefineGoldCost(int count) const { return refineCost("HeroEquipRefine_NormalConsume", 1, count); }
  Amount getRefineHeightItemCost(int count) const { return refineCost("HeroEquipRefine_SpecialConsume", 0, count); }
  Amount getRefineDiamondCost(int count) const { return refineCost("HeroEquipRefine_SpecialConsume", 1, count); }
  /// The price of raising the limits of the slots.
  Amount getRefineLimitGoldCost(int lockCount = 1) const;
  Amount getRefineLimitItemCost(int lockCount = 1) const;

  const std::vector<std::unique_ptr<EquipRefineSlot>>& getRefineSlotList() const { return _refineSlots; }
  EquipRefineSlot* getRefineSlotById(std::string_view slotId) const;
  /// How many stars open the next slot; 0 when all are open.
  int getNextRefineStar() const;

  std::string getRelationId() const { return _config["Relation"].text(); }
  /// The hero's skill slot that belongs to this piece.
  std::string getSlotSkillId() const;
  std::string getIcon(bool large = false) const;
  std::string getName() const;

  /// What the piece gives at its level, stars and quality: exact for attributes, rounded down for screens.
  std::vector<AttrEffect> createEffectData() const;
  std::vector<HeroEquipAttribute::Attr> getBaseAttrList() const;

  void synchronize(const Value& equip);
  /// Runs `look` while the piece counts as new.
  void setPreviewEquipBaseAttr(const std::function<void()>& look);
  /// Runs `look` while the unsaved refine results of the piece count.
  void setPreviewEquipRefineAttr(const std::function<void()>& look);

  static int getColorIndex(int quality) { return quality / 10; }
  static std::string getName(World& world, std::string_view equipId, int evolve = 0, std::string_view qualityId = {});
  static std::string getTypeName(World& world, std::string_view equipId);

 private:
  struct Data {
    int level = 1, star = 0, evolve = 0, quality = 10;
    std::string qualityId;
    FIELDS(level, star, evolve, quality, qualityId)
  };
  Amount refineCost(std::string_view constant, std::size_t entry, int count) const;
  void startQuality();
  void changed() const;

  World& _world;
  const Hero& _owner;
  std::string _id;
  int _index;
  RowOf<"HeroEquipBase"> _config;
  Data _data;
  std::vector<std::unique_ptr<EquipRefineSlot>> _refineSlots;
};

}  // namespace qel
