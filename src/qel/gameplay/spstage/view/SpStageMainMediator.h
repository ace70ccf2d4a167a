#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

/// The daily shows as four little theatres: who plays today has the curtain up.
class SpStageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenSpStages& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  /// Until new tickets come, where none are left.
  void showRest();
  void showStage(const std::string& id, bool chosen);
  void open(const std::string& id);

  // Lit instead of the next one with a ticket.
  std::string _wanted;
};

}  // namespace qel
