#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// One entrance of the home screen: a hanging card, a tab, or the large button. Locked ones say what unlocks them.
class EntranceWidget : public BaseWidget {
 public:
  struct Data {
    const HomeEntrance* entrance = nullptr;
  };
  EntranceWidget(Client& client, Node& view, Data data);

  const HomeEntrance& entrance() const { return _entrance; }
  void refresh();

 private:
  void showPicture();
  void showSubtitle();
  void moveBesideTag(Node& redPoint);
  const HomeEntrance& _entrance;
};

/// What fits on the screen, and what waits behind "More".
struct FoldedEntrances {
  std::vector<const HomeEntrance*> shown, folded;
};
FoldedEntrances foldEntrances(std::vector<const HomeEntrance*> entrances, std::size_t room);

}  // namespace qel
