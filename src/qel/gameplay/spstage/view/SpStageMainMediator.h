#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// The list of the daily shows. Those that play today have their curtain up.
class SpStageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSpStages& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  /// Shows when new fights come, at all shows without any left.
  void showWaitingTimes();
  void showStage(const std::string& id, bool chosen);
  void open(const std::string& id);

  // The show to highlight; "" for the first one with fights left.
  std::string _wanted;
};

}  // namespace qel
