#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"

namespace qel {

class Figure;

/// The hall where one rehearses: lessons are the steps of a dance, painted on its floor. Below stands what the chosen
/// one teaches, who is lent for it, and what it gives.
class StagePracticeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenPractice& data);
  std::string getBackdrop() const override { return {}; }
  void onBack() override;

 private:
  void refresh();
  /// The hall beside this one, or null; `step` is -1 or 1.
  const StagePractices::Map* beside(int step) const;
  void walkTo(const StagePractices::Map& map);
  void refreshSteps();
  void refreshLesson();
  void choose(StagePracticePoint& point, bool hops);
  /// The puppet that hops there: somebody who plays in the lesson.
  Figure& learnerOf(const StagePracticePoint& point);
  std::string whatComesFirst(const StagePracticePoint& point) const;
  void play();
  void goOn();

  StagePracticeSystem& _system = get<StagePracticeSystem>();
  const StagePractices::Map* _map = nullptr;
  StagePracticePoint* _point = nullptr;
};

}  // namespace qel
