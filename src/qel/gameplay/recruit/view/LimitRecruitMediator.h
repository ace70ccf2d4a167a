#pragma once

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"

namespace qel {

class DrawPriceWidget;

/// Somebody great is carried in on a divan, and might take a part. Draws score, scores open the chests below, and a
/// board tells who has drawn most.
class LimitRecruitMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return {}; }
  void enterWithData(const OpenActivity& data);

 private:
  static constexpr int kOffers = 2;
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showBoxes();
  void showPlaces();
  /// What the player's place pays, or the first ones.
  void showPrize();
  void clickBox(const LimitRecruitActivity::Box& box);
  const LimitRecruitActivity& casting() const { return activityAs<LimitRecruitActivity>(); }
  DrawPriceWidget* _prices[kOffers] = {};
};

}  // namespace qel
