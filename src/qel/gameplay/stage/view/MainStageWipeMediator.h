#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// The result of a sweep, fight by fight, and whether the player now has enough of the item for which he swept.
class MainStageWipeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageWipe& data);
  void onTouchMaskLayer() override;

 private:
  void showRun(std::size_t run);
  /// Adds a line to the list.
  Node& addEntry(const std::string& name, const std::string& exp, const Rewards& rewards);
  void markDoubled(Node& run);
  void speedUp();
  void finish();
  void showSweepAgain();
  void showTarget();
  void onClickReWipe();
  int timesAgain() const;
  void leave();

  StageWipe _data;
  const BaseStagePoint* _point = nullptr;
  // How many times faster than normal the fights are listed.
  float _speed = 1;
  // Whether a tap has sped up the list, and whether the list is complete.
  bool _isSpedUp = false;
  bool _allShown = false;
};

}  // namespace qel
