#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/view/WashingLine.h"

namespace qel {

/// The screen with this week's activities as clothes on a washing line, and with announcements beside the line.
class ActivityMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  /// The ids of activities with a red point. The red points of meals change with the time of day, without new data.
  std::vector<std::string> idsWithRedPoint() const;
  void refresh();
  void showNotices();
  void addCloth(const WashingLine::Cloth& cloth);
  /// Shows the activity's tag on its cloth or announcement, if it has one.
  void showTag(Node& entry, const std::string& tag);
  void announce(const std::string& id, const std::string& when);
  void hangSocks(const std::vector<WashingLine::Cloth>& clothes);
  ActivitySystem& _system = get<ActivitySystem>();
  // What idsWithRedPoint() returned at the last refresh.
  std::vector<std::string> _shownRedPoints;
};

}  // namespace qel
