#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// The daily shows as four little theatres: who plays today has the curtain up.
class SpStageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override { notifyWaiting("enter_spStage_view"); }
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  /// Until new tickets come, where none are left.
  void showRest();
  void showStage(const std::string& id, bool chosen);
  void open(const std::string& id);
};

}  // namespace qel
