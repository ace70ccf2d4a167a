#pragma once

#include <vector>

#include "protocol/club.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The club's log: what has happened in the club, the newest event first.
class ClubLogMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  std::vector<protocol::club::LogLine> _lines;
};

}  // namespace qel
