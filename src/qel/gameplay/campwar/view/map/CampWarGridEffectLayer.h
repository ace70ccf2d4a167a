#pragma once

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// Swords over a seat where somebody fights, paper that flies when it is taken, a shield that falls when it is lost.
class CampWarGridEffectLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override {}
  void showFight(int place) { play(place, "seatFight_zhenyingzhan"); }
  void showTaken(int place) { play(place, "seatTaken_zhenyingzhan"); }
  void showLost(int place) { play(place, "seatLost_zhenyingzhan"); }

 private:
  void play(int place, const char* clip);
};

}  // namespace qel
