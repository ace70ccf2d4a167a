#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/ItemTipsView.h"

namespace qel {

/// What a thing is, how many the player has, and the ways to more.
class ItemTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& reward);

 private:
  void showLinkButton(const char* button, const std::string& link, const std::string& words);
};

}  // namespace qel
