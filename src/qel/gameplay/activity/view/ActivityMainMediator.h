#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/view/WashingLine.h"

namespace qel {

/// The week on its washing line, and notices beside it.
class ActivityMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  /// What the player has not looked at yet, or what waits. That changes without any data, too: meals go by the clock.
  std::vector<std::string> calling() const;
  void refresh();
  void showNotices();
  void hangUp(const WashingLine::Cloth& cloth);
  /// What is special about it, if anything.
  void showTag(Node& entry, const std::string& tag);
  void announce(const std::string& id, const std::string& when);
  void hangSocks(const std::vector<WashingLine::Cloth>& clothes);
  ActivitySystem& _system = get<ActivitySystem>();
  // As the line shows it.
  std::vector<std::string> _calling;
};

}  // namespace qel
