#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// The latest fights of the player, and of the whole camp.
class CampWarReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showTab(int tab);
  void fill(Node& cell, const CampWarReport& report);
  CampWarSystem& _system = get<CampWarSystem>();
  int _tab = 1;
  std::vector<CampWarReport> _reports;
};

}  // namespace qel
