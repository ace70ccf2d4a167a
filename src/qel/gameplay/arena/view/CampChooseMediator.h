#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/controller/CampSystem.h"

namespace qel {

/// The four camps, with the smallest one recommended.
class CampChooseMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showCamps(const std::vector<CampSystem::Camp>& camps, const std::string& recommended);
  void choose(const std::string& camp);
};

}  // namespace qel
