#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// One entrance of the home screen: a card, a tab, or the large button. A locked entrance says what unlocks it.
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

/// The entrances that fit on the screen, and those that are reached through "More".
struct FoldedEntrances {
  std::vector<const HomeEntrance*> shown, folded;
};
/// `room` is the number of entrances that fit, including "More".
FoldedEntrances foldEntrances(std::vector<const HomeEntrance*> entrances, std::size_t room);

}  // namespace qel
