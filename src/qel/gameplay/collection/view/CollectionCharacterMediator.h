#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// The teams with their stars: who is missing, and the next prize.
class CollectionCharacterMediator : public BaseViewMediator, public CollectionPage {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;
  void setTableViewOffset() override;
  void playAppearAnim() override;

 private:
  void showTeam(Node& card, const CollectionTeam& group);
  std::vector<Node*> _cards;  // in the order of the groups
};

}  // namespace qel
