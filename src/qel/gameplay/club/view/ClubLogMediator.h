#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// What has happened in the club, the newest first.
class ClubLogMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  Value _lines = Value::list();
};

}  // namespace qel
