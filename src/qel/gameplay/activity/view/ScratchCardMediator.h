#pragma once

#include "qel/gameplay/activity/view/ActivityPages.h"

namespace qel {

/// The card of the day below its cover. A finger rubs the cover away; who has rubbed enough of them may let the next
/// ones rub themselves.
class ScratchCardMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  static constexpr int kBegin = 101, kEnd = 102, kSwitchAuto = 103, kByItself = 104;
  void refresh() override;
  void coverUp();
  void reveal(int how);
  void switchAuto();

  bool _asked = false;
};

}  // namespace qel
