#pragma once

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The teams with their stars: who is missing, and the next prize.
class CollectionCharacterMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void setTableViewOffset() override;
  void playAppearAnim() override;

 private:
  void showTeam(Node& card, const CollectionTeam& group);
  // In the order of the groups.
  std::vector<Node*> _cards;
};

}  // namespace qel
