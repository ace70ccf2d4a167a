#pragma once

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/club/model/ClubBonusActivity.h"

namespace qel {

inline constexpr View<OpenActivity> kClubBonusActivityView{"ClubBonusActivityView"};

/// The activity Club Week: the tasks of the club, each with a scarf that shows how much every member has done.
class ClubBonusActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return {}; }
  void enterWithData(const OpenActivity& data);
  void resumeWithData(const Payload&) override;

 private:
  void refresh() override;
  void showTime() override;
  void showClub();
  void addTask(const ActivityTask& task);
  void drawScarf(Node& row, const ActivityTask& task);
  Node* _desc = nullptr;
};

}  // namespace qel
