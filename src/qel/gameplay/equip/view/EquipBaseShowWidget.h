#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class HeroEquip;

/// The mirror of the dressing table: a piece of equipment before its hero, with a bulb for every star around it.
class EquipBaseShowWidget : public BaseWidget {
 public:
  EquipBaseShowWidget(Client& client, Node& view);

  /// `next` shows what the piece turns into when it is awakened, if it turns into anything.
  void updateEquipInfo(const HeroEquip& equip, bool next = false);
  /// It spins edge-on and is another one.
  void runUpAnim(std::function<void()> done = {});
  /// A flash for each of several levels, each before the last one is over.
  void runLevelUpAnimByTimes(int times);

 private:
  void showHero(const std::string& heroId);
  std::string _heroId, _equipId;
  int _stars = 0;
};

}  // namespace qel
