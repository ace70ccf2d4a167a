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

/// A sect with its catalog and its postures. The card at the right shows the chosen one of these.
class SectListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSect& data);
  void didFinishLaunching() override;
  Value linkParameters() const override { return writeFields(OpenSect{sect().id}); }

 private:
  const Sect& sect() const;
  /// Null while the catalog is chosen.
  const SectPosture* pose() const;
  GrowthStep nextStep() const;
  void showSchool(int tab);
  void choose(int place);
  void refresh();
  void showPose(int place);
  void showBookCard();
  void showPoseCard(const SectPosture& pose);
  void showLevel(int level, int most);
  /// Shows the attributes now and after the next level; both may be empty.
  void showGains(const SectPosture::AttrMap& now, const SectPosture::AttrMap& then, double factor);
  void showStep(const GrowthStep& step);
  std::string whyNot(const GrowthStep& step) const;
  /// What the next step leads to: the combat of the player's six strongest heroes, and the seconds of cool-down.
  struct Then {
    double combat = 0, rest = 0;
  };
  Then afterStep() const;
  void onClickUp();

  // The tab of the sect, from 1.
  int _school = 1;
  // The chosen posture, from 1; 0 for the catalog.
  int _place = 0;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
  Countdown _rest;
};

}  // namespace qel
