#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// One way out of the foyer: a card on threads, a tab, or the large button. Locked ones sleep and say what opens them.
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
  void clearTag(Node& redPoint);
  const HomeEntrance& _entrance;
};

/// What fits on the screen, and what waits behind "More".
struct FoldedEntrances {
  std::vector<const HomeEntrance*> shown, folded;
};
FoldedEntrances foldEntrances(std::vector<const HomeEntrance*> entrances, std::size_t room);

}  // namespace qel
