#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// The skills that a team can bring into play, with the heads of those who count for them.
class HeritageTeamActiveTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeritageTeam& data);

 private:
  void showSkill(Node& row, const HeritageTeam::Row& entry, const HeritageTeam& team);
};

}  // namespace qel
