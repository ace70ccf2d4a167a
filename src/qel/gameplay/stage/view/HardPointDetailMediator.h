#pragma once

#include "protocol/stage.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class Figure;
class HardStagePoint;

/// A point that takes two teams, as a weather house: whoever stands outside is fought first. Its rewards are claimed
/// here.
class HardPointDetailMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenHardPoint& data);
  void resumeWithData(const Payload&) override { refresh(); }
  Value whereabouts() const override;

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
  int _first = 1;
};

}  // namespace qel
