#pragma once

#include <string>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/myth/model/MythClubRankActivity.h"
#include "qel/gameplay/myth/model/MythTaskActivity.h"

namespace qel {

class TabController;

inline constexpr View<OpenActivity> kMythActivityView{"MythActivityView"};

/// The Moth Week: moths in jars, one for each task, and what the clubs have caught. Each tab is a part of the activity.
class MythActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);
  void resumeWithData(const Payload&) override { reload(); }

 private:
  enum Tab { kClubs = 1, kClubTasks, kPlayerTasks, kRules };
  void comeIn();
  void refresh() override;
  /// Asks what others have done since. What is known stays in sight until then.
  void reload();
  void showTime() override { setText("remaintime.Text_time", timeLeft()); }
  std::string part() const { return activity()->getActIdByIndex(static_cast<std::size_t>(_tab) - 1); }
  /// Of the open tab; null when there are none.
  const MythTaskActivity* tasks() const {
    return dynamic_cast<const MythTaskActivity*>(activity()->getSubActivityById(part()));
  }
  void showClubs();
  void fillJar(Node& jar, const Value& club, std::int64_t ownRank);
  /// On the card below the shelves; the player's own while nobody is looked at.
  void showClub(const Value& club);
  void showPlayers();
  void showPrizes();
  void showTasks();
  void fillTask(Node& cell, const ActivityTask& task);
  void claim(const std::string& taskId);

  TabController* _tabs = nullptr;
  int _tab = kClubs;
  // On the card
  Value _club;
  // The id of the jar that was tapped; "" before.
  std::string _chosen;
};

}  // namespace qel
