#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/model/GiftHost.h"

namespace qel {

/// The popup for gift codes, where Morvi comments on each code. One of the three boxes beside her holds a reward.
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
