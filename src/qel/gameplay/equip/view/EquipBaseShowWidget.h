#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class HeroEquip;

/// The mirror of the equipment screen: the chosen piece before its hero, with a bulb for every star.
class EquipBaseShowWidget : public BaseWidget {
 public:
  EquipBaseShowWidget(Client& client, Node& view);

  /// `next` shows what the piece turns into when it is awakened, if it turns into anything.
  void updateEquipInfo(const HeroEquip& equip, bool next = false);
  /// Spins the piece, to celebrate an awakening.
  void runUpAnim(std::function<void()> done = {});
  /// One flash for each level that was gained, up to five.
  void runLevelUpAnimByTimes(int times);

 private:
  void showHero(const std::string& heroId);
  std::string _heroId, _equipId;
  int _stars = 0;
};

}  // namespace qel
