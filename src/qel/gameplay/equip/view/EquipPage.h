#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/equip/view/EquipPageHost.h"

namespace qel {

/// Base of the equipment screen's pages. They show the chosen piece; refreshView follows every change of it or of data.
class EquipPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;

 protected:
  EquipPageHost& screen() const { return dynamic_cast<EquipPageHost&>(*host()); }
  const HeroEquip& piece() const { return screen().piece(); }
  const Hero& hero() const { return piece().getOwner(); }
  const std::string& heroId() const { return hero().getId(); }
  /// Turns a change to the piece into one to its hero, as HeroNumbers::with takes it.
  Value onHero(const Value& change) const { return Value::map({{"equips", Value::map({{piece().getId(), change}})}}); }
};

// The pages. Only the equipment screen opens them.
struct EquipGrowthPage {
  // The page for stars, not the one for levels.
  bool stars = false;
};
inline constexpr InnerView<EquipGrowthPage> kEquipLevelPage{"EquipLevelView"};
inline constexpr InnerView<EquipGrowthPage> kEquipStarPage{"EquipStarView"};
inline constexpr InnerView<> kEquipRefinePage{"EquipRefineView"};
inline constexpr InnerView<> kEquipEvolvePage{"EquipEvolveView"};

}  // namespace qel
