#pragma once

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// Swords over a seat where somebody fights, and paper that flies when it is taken.
class CampWarGridEffectLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override {}
  void fight(int place) { play(place, "seatFight_zhenyingzhan"); }
  void taken(int place) { play(place, "seatTaken_zhenyingzhan"); }

 private:
  void play(int place, const char* clip);
};

}  // namespace qel
