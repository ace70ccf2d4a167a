#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// A warning with a way to be spared it for the rest of the day.
class AdventureWeakTipMediator : public AnsweringPopup<AlertAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;

  void enterWithData(const WeakTip& data);
  void willBeClosed(Payload& answer) override;

 private:
  void showVitality();

  std::string _key;
  // As the player left the box.
  bool _silence = false;
};

}  // namespace qel
