#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"

namespace qel {

class Figure;

/// The practice screen. It shows one map of the practice with a step for each lesson, and below the selected lesson's
/// description, the heroes that are lent for it, and its reward.
class StagePracticeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenPractice& data);
  std::string getBackdrop() const override { return {}; }
  void onBack() override;

 private:
  void refresh();
  /// The map before the present one for `step` -1, the map after it for 1; null if there is none to show.
  const StagePractices::Map* neighbourMap(int step) const;
  void openMap(const StagePractices::Map& map);
  void refreshSteps();
  void refreshLesson();
  void choose(StagePracticePoint& point, bool jumps);
  /// The figure on the selected step, changed to the hero whom the lesson names.
  Figure& figureFor(const StagePracticePoint& point);
  /// A text that says what the player has to do first to unlock the lesson.
  std::string whyLocked(const StagePracticePoint& point) const;
  void play();
  void selectNext();

  StagePracticeSystem& _system = get<StagePracticeSystem>();
  const StagePractices::Map* _map = nullptr;
  StagePracticePoint* _point = nullptr;
};

}  // namespace qel
