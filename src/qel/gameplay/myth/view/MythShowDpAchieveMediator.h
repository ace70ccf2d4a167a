#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Shows the achievements that were completed on skipped floors when a run begins. Each tap shows the next; the last
/// closes the popup.
class MythShowDpAchieveMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythShownAchievements& data);
  void onTouchMaskLayer() override { showNext(); }

 private:
  void showNext();
  std::vector<std::string> _achievements;
  std::size_t _shown = 0;
};

}  // namespace qel
