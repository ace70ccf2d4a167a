#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStageMap;
class BaseStagePoint;
class Figure;
class StagePointWidget;

/// A chapter of the campaign: the way through its scenery, where the player stands on it, and the next fight.
class StageMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenStage& data);
  void adjustLayout(const ViewFrame& frame) override;
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void buildMap();
  void addBox(const BaseStagePoint& point, Vec2 at);
  void refresh();
  void refreshWay();
  void refreshFrame();
  void standOn(const BaseStagePoint& point);
  void speak(Vec2 place);
  void openMap(const BaseStageMap& map);
  void openStage(std::string_view type);
  void onClickPoint(const BaseStagePoint& point);
  void onClickStarBox();

  OpenStage _data;
  const BaseStageMap* _map = nullptr;
  const BaseStagePoint* _next = nullptr;  // the fight that the card offers
  std::vector<Vec2> _places;              // of the points
  Node* _way = nullptr;                   // lies on the scenery, its 0, 0 in the middle of the horizon
  Figure* _hero = nullptr;
  Node* _arrow = nullptr;
  std::vector<StagePointWidget*> _points;
};

}  // namespace qel
