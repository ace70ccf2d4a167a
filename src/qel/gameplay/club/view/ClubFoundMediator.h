#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// Founds a club: the player chooses its name and its icon.
class ClubFoundMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showIcon();
  // The place of the chosen icon in "Club_Icon", from 1.
  int _icon = 1;
};

}  // namespace qel
