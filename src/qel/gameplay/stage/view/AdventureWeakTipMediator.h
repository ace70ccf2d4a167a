#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// A warning that the player can switch off for the rest of the day.
class AdventureWeakTipMediator : public AnsweringPopup<AlertAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;

  void enterWithData(const DailyWarning& data);
  void willBeClosed(Payload& answer) override;

 private:
  void showVitality();

  std::string _key;
  // Whether the player has ticked the box that switches the warning off for today.
  bool _silence = false;
};

}  // namespace qel
