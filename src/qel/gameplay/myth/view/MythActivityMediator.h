#pragma once

#include <string>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/myth/model/MythClubRankActivity.h"
#include "qel/gameplay/myth/model/MythTaskActivity.h"

namespace qel {

class TabController;

inline constexpr View<OpenActivity> kMythActivityView{"MythActivityView"};

/// The Moth Week: the ranking of the clubs, and tasks, drawn as jars of moths. Each tab is a part of the activity.
class MythActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);
  void resumeWithData(const Payload&) override { reload(); }

 private:
  enum Tab { kClubs = 1, kClubTasks, kPlayerTasks, kRules };
  void slideIn();
  void refresh() override;
  /// Asks the server for the tab's latest state. The old one stays visible until the answer comes.
  void reload();
  void showTime() override { setText("remaintime.Text_time", timeLeft()); }
  /// The id of the activity's part that the open tab shows.
  std::string part() const { return activity()->getActIdByIndex(static_cast<std::size_t>(_tab) - 1); }
  /// The tasks of the open tab; null when it has none.
  const MythTaskActivity* tasks() const {
    return dynamic_cast<const MythTaskActivity*>(activity()->getSubActivityById(part()));
  }
  void showClubs();
  void fillJar(Node& jar, const Value& club, std::int64_t ownRank);
  /// Shows a club on the card below the jars. Before any jar is tapped, that is the player's own club.
  void showClub(const Value& club);
  void showPlayers();
  void showRewards();
  void showTasks();
  void fillTask(Node& cell, const ActivityTask& task);
  void claim(const std::string& taskId);

  TabController* _tabs = nullptr;
  int _tab = kClubs;
  // The club on the card.
  Value _club;
  // The id of the club whose jar was tapped; "" before.
  std::string _chosen;
};

}  // namespace qel
