#pragma once

#include "protocol/stage.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class Figure;
class HardStagePoint;

/// The details of a hard point, drawn as a weather house: the enemy who stands outside is fought first. The player
/// claims the point's rewards here.
class HardPointDetailMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenHardPoint& data);
  void resumeWithData(const Payload&) override { refresh(); }
  Value linkParameters() const override;

 private:
  void addFigures();
  void choose(int team);
  void placeFigures();
  void showSide(int team);
  void refresh();
  void showReward(const char* panel, const Value& content, protocol::stage::HardReward kind);
  void onClickRank();

  HardStagePoint* _point = nullptr;
  Figure* _figures[2] = {};
  // The team that fights first, 1 or 2.
  int _first = 1;
};

}  // namespace qel
