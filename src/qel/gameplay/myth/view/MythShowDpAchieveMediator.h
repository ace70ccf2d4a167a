#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// What was found out on the way to the first floor of a run. Each tap shows the next find; the last one lets go.
class MythShowDpAchieveMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythShownFinds& data);
  void onTouchMaskLayer() override { showNext(); }

 private:
  void showNext();
  std::vector<std::string> _finds;
  std::size_t _shown = 0;
};

}  // namespace qel
