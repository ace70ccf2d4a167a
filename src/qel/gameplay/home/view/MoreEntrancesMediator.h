#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Entrances that did not fit on the screen.
struct MoreEntrances {
  std::string title = "Home_More_right";
  std::vector<const HomeEntrance*> entrances;
};
inline constexpr Popup<MoreEntrances> kMoreEntrancesView{"homeMoreView"};

/// Shows the entrances behind "More" on one card.
class MoreEntrancesMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MoreEntrances& data);
};

}  // namespace qel
