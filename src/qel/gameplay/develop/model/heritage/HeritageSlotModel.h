#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/heritage/HeritageBonusModel.h"
#include "qel/gameplay/develop/model/heritage/HeritageHero.h"

namespace qel {

/// A place in a hall. It belongs to one hero of the roster and holds one of that hero's masks.
class HeritageSlotModel {
 public:
  HeritageSlotModel(World& world, const HeritageHallList& halls, std::string id, std::string heroId);

  const std::string& getId() const { return _id; }
  const std::string& getHeroId() const { return _heroId; }
  /// The id of the mask that hangs here (not of a hero), or "".
  const std::string& getCurHeroId() const { return _current; }
  HeritageHero* getHeroById(std::string_view heritageId) const;
  HeritageHero* getCurHero() const { return getHeroById(_current); }
  const std::vector<std::unique_ptr<HeritageHero>>& getHeroes() const { return _heroes; }
  const std::vector<HeritageBonusModel>& getBonusList() const { return _bonuses; }
  /// The share by which the slot's bonuses raise what its mask gives.
  double getSubRate() const;

  void sync(const Value& slot);

 private:
  // `_current`: the id of the mask that hangs in the slot; "" for none.
  std::string _id, _heroId, _current;
  std::vector<std::unique_ptr<HeritageHero>> _heroes;
  std::vector<HeritageBonusModel> _bonuses;
};

}  // namespace qel
