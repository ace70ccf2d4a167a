#pragma once

#include <vector>

#include "protocol/spstage.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/spstage/api.h"

namespace qel {

/// The best fights of all players at a point of a special stage. The player can watch them.
class SpStageBestReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SpStageBest& data);

 private:
  void show(std::vector<protocol::spstage::BestReport> reports);
  std::string _pointId;
};

}  // namespace qel
