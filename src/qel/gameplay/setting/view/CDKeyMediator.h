#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/model/GiftHost.h"

namespace qel {

/// Morvi takes gift codes, and has an opinion on each. One of the boxes beside her isn't empty.
class CDKeyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void onClickOk();
  void onOutcome(const CodeOutcome& outcome);
  void say(std::string_view key);
  void refreshBox();
  bool boxIsOpen() const;

  GiftHost _host{world()};
};

}  // namespace qel
