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

/// A sect with its catalog and its postures. The card at the right shows the one that the player has chosen.
class SectListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSect& data);
  void didFinishLaunching() override;
  Value linkParameters() const override { return writeFields(OpenSect{sect().id}); }

 private:
  const Sect& sect() const;
  /// The posture on the card; null while the card shows the catalog.
  const SectPosture* chosenPosture() const;
  GrowthStep nextStep() const;
  void showSect(int tab);
  void choose(int place);
  void refresh();
  void showPosture(int place);
  void showCatalogCard();
  void showPostureCard(const SectPosture& posture);
  void showLevel(int level, int most);
  /// Shows the attributes now and after the next level; both may be empty.
  void showGains(const SectPosture::AttrMap& now, const SectPosture::AttrMap& then, double factor);
  void showStep(const GrowthStep& step);
  /// Why the step isn't possible, in words; "" when it is, or when it only waits for the end of the cool-down.
  std::string refusalText(const GrowthStep& step) const;
  /// What follows the next step: the combat of the player's six strongest heroes, and the cool-down in seconds.
  struct AfterStep {
    double combat = 0, coolDown = 0;
  };
  AfterStep afterStep() const;
  void onClickUp();

  // The tab of the shown sect, from 1.
  int _tab = 1;
  // The posture on the card, from 1; 0 for the catalog.
  int _chosen = 0;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
  Countdown _coolDown;
};

}  // namespace qel
