#pragma once

#include "qel/gameplay/activity/view/ActivityPages.h"

namespace qel {

/// A ranking that runs for some days: what each score and each place pays, and where the player stands. All teams by
/// strength and everything else that can be counted are shown alike.
class ActivityRankMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  std::int64_t closes() const override;
  void addPrize(const std::string& goal, std::string_view rewardId, bool reached);
};

}  // namespace qel
