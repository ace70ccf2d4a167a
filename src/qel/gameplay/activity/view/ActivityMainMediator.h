#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/view/WashingLine.h"

namespace qel {

/// The week on its washing line, and notices beside it.
class ActivityMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void enterWithData();

 private:
  void refresh();
  void showNotices();
  void hangUp(const WashingLine::Cloth& cloth);
  void announce(const std::string& id, const std::string& when);
  void hangSocks(const std::vector<WashingLine::Cloth>& clothes);
  ActivitySystem& _system = get<ActivitySystem>();
};

}  // namespace qel
