#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Entrances that don't fit on the home screen. `title` is a text key.
struct MoreEntrances {
  std::string title = "Home_More_right";
  std::vector<const HomeEntrance*> entrances;
};
inline constexpr Popup<MoreEntrances> kMoreEntrancesView{"homeMoreView"};

/// The popup with the entrances behind "More".
class MoreEntrancesMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MoreEntrances& data);
};

}  // namespace qel
