#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// One of the daily shows: the ladder of its points, the boxes that all fights together open, and the chosen point with
/// the ways to play it.
class SpStagePointMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSpStage& data);
  void resumeWithData(const Payload&) override { refresh(); }
  void onRemove() override;
  void onBack() override;
  Value whereabouts() const override { return writeFields(OpenSpStage{_stage, _point}); }

 private:
  const SpStages& shows() const { return get<SpStageSystem>().shows(); }
  void refresh();
  void showLadder();
  void showBoxes();
  void showPoint();
  /// To play the chosen one today.
  void showWays();
  void choose(const std::string& pointId);
  void showChosenRow();

  std::string _stage, _point;
  // The last one that is open. Whenever another opens, that one is chosen.
  std::string _highest;
  std::vector<std::string> _points;
};

}  // namespace qel
