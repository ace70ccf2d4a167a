#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/controller/StageSystem.h"

namespace qel {

/// The points of a campaign in one list, map by map, to sweep or fight them without opening the maps.
class StageSuperWipeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const FastStages& data);
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void show(StageFastType type);
  void refresh();
  void load();
  void fillMap(Node& cell, const StageSystem::FastMap& entry);
  void fillPoint(Node& cell, const BaseStagePoint& point);
  void showButtons(Node& cell, const BaseStagePoint& point);
  void wipe(const BaseStagePoint& point, int times);

  FastStages _data;
  std::vector<StageSystem::FastMap> _maps;
  // How far the player has scrolled the points of each map, since the table makes its cells anew.
  std::map<std::string, Vec2> _places;
};

}  // namespace qel
