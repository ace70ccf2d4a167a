#pragma once

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"

namespace qel {

class DrawPriceWidget;

/// The screen of LimitRecruitActivity: draws that may bring one featured hero, boxes that open by score, and a ranking.
class LimitRecruitMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return {}; }
  void enterWithData(const OpenActivity& data);

 private:
  static constexpr int kDrawButtons = 2;
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showBoxes();
  void showPlaces();
  /// Shows the prize for the player's place, or the first prize if he has no place.
  void showPrize();
  void clickBox(const LimitRecruitActivity::Box& box);
  const LimitRecruitActivity& limitRecruit() const { return activityAs<LimitRecruitActivity>(); }
  DrawPriceWidget* _prices[kDrawButtons] = {};
};

}  // namespace qel
