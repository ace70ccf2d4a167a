#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// The list of the special stages. The pictures of those that are closed today are covered by a curtain.
class SpStageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSpStages& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  /// For each open stage without fights left, shows how long the player has to wait for new ones.
  void showWaitingTimes();
  void showStage(const std::string& id, bool chosen);
  void open(const std::string& id);

  // The id of the stage to highlight; "" for the first one with fights left.
  std::string _wanted;
};

}  // namespace qel
