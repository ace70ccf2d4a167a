#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/ItemTipsView.h"

namespace qel {

/// The popup about an item or another reward: what it is, how many the player has, and links to where it is spent and
/// where to get more.
class ItemTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& reward);

 private:
  void showLinkButton(const char* button, const std::string& link, const std::string& words);
};

}  // namespace qel
