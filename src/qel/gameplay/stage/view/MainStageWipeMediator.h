#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// What several sweeps gave, run by run, and whether what they were for is there now.
class MainStageWipeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageWipe& data);
  void onTouchMaskLayer() override;

 private:
  void showRun(std::size_t run);
  void addEntry(const std::string& name, const std::string& exp, const Rewards& rewards);
  void hurry();
  void finish();
  void showTimesAgain();
  void showTarget();
  void onClickReWipe();
  int timesAgain() const;
  void leave();

  StageWipe _data;
  const BaseStagePoint* _point = nullptr;
  float _pace = 1;
  bool _hurried = false;
  bool _done = false;
};

}  // namespace qel
