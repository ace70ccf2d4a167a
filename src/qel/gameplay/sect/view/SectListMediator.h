#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/sect/api.h"
#include "qel/utils/Countdown.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// A school with its book and the poses that the book shows. The card at the right belongs to what is chosen of them.
class SectListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSect& data);
  void didFinishLaunching() override;
  Value whereabouts() const override { return writeFields(OpenSect{sect().id}); }

 private:
  const Sect& sect() const;
  /// Null while the book is chosen.
  const SectPosture* pose() const;
  GrowthStep nextStep() const;
  void showSchool(int tab);
  void choose(int place);
  void refresh();
  void showPose(int place);
  void showBookCard();
  void showPoseCard(const SectPosture& pose);
  void showLevel(int level, int most);
  /// What is given now and after the next level; both may be missing.
  void showGains(const SectPosture::AttrMap& now, const SectPosture::AttrMap& then, double factor);
  void showStep(const GrowthStep& step);
  std::string whyNot(const GrowthStep& step) const;
  /// What the next step makes of the six strongest, whose number stands at home, and how many seconds the school rests
  /// after it.
  struct Then {
    double combat = 0, rest = 0;
  };
  Then afterStep() const;
  void onClickUp();

  // By tab
  int _school = 1;
  // Of the pose; 0 for the book.
  int _place = 0;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
  Countdown _rest;
};

}  // namespace qel
