#pragma once

#include "qel/gameplay/equip/api.h"

namespace qel {

class EquipBaseShowWidget;
class HeroEquip;

/// What the equipment screen offers its pages.
class EquipPageHost {
 public:
  virtual ~EquipPageHost() = default;
  virtual const HeroEquip& piece() const = 0;
  virtual EquipBaseShowWidget& getEquipShow() = 0;
  virtual void openTab(EquipViewType type) = 0;
};

}  // namespace qel
