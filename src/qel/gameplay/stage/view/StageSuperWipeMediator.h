#pragma once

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
};

}  // namespace qel
