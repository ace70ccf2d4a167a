#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// One of the special stages: its points, the boxes that open at a total score, and the selected point with its
/// buttons.
class SpStagePointMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSpStage& data);
  void resumeWithData(const Payload&) override { refresh(); }
  void onRemove() override;
  void onBack() override;
  Value linkParameters() const override { return writeFields(OpenSpStage{_stage, _point}); }

 private:
  const SpStages& spStages() const { return get<SpStageSystem>().spStages(); }
  void refresh();
  void showPointList();
  void showBoxes();
  void showPoint();
  /// Shows the buttons to fight at the selected point, or to get its rewards without a fight.
  void showButtons();
  void choose(const std::string& pointId);
  void showChosenRow();

  std::string _stage, _point;
  // The id of the last unlocked point. When another one is unlocked, that one is selected.
  std::string _highest;
  std::vector<std::string> _points;
};

}  // namespace qel
