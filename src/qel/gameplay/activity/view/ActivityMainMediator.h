#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/activity/api.h"

namespace qel {

/// A week of activities. A cloth is as long as its activity lasts; lit paper means that something waits.
struct WashingLine {
  struct Cloth {
    std::string id;
    int line = 1;                // from the top
    int firstDay = 1, days = 1;  // of this week
  };
  /// As many lines as it takes.
  static std::vector<Cloth> hang(World& world);
};

class ActivityMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void enterWithData();

 private:
  void refresh();
  void showNotices();
  void hangUp(const WashingLine::Cloth& cloth);
  ActivitySystem& _system = get<ActivitySystem>();
};

}  // namespace qel
