#pragma once

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The page of the teams: their heroes, their stars and the next reward.
class CollectionCharacterMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void setTableViewOffset() override;
  void playAppearAnim() override;

 private:
  void showTeam(Node& card, const CollectionTeam& group);
  // One card for each group of heroes, in the order of getGroupList().
  std::vector<Node*> _cards;
};

}  // namespace qel
