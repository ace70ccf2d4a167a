#pragma once

#include "qel/base/AlertView.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Asks the player something, or tells something that must not be missed.
class AlertMediator : public AnsweringPopup<AlertAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const Alert& data);
  void adjustLayout(const ViewFrame& frame) override;
  void onTouchMaskLayer() override;

 private:
  void keepFromFinger(Node& card);

  Alert _data;
};

}  // namespace qel
