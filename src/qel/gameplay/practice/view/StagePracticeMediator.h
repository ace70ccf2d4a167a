#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"

namespace qel {

class Figure;

/// The practice screen shows one map: a hall with a step on the floor for each lesson. Below are the selected lesson's
/// description, its borrowed heroes and its reward.
class StagePracticeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenPractice& data);
  std::string getBackdrop() const override { return {}; }
  void onBack() override;

 private:
  void refresh();
  /// The map before this one for `step` -1, the one after it for 1; null if there is none to show.
  const StagePractices::Map* neighbourMap(int step) const;
  void openMap(const StagePractices::Map& map);
  void refreshSteps();
  void refreshLesson();
  void choose(StagePracticePoint& point, bool jumps);
  /// The figure that hops to the selected step: a hero of the lesson.
  Figure& figureFor(const StagePracticePoint& point);
  std::string whyLocked(const StagePracticePoint& point) const;
  void play();
  void selectNext();

  StagePracticeSystem& _system = get<StagePracticeSystem>();
  const StagePractices::Map* _map = nullptr;
  StagePracticePoint* _point = nullptr;
};

}  // namespace qel
