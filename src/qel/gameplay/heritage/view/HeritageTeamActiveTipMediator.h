#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// The skills of the halls that help a team, with portraits of the heroes who have their flags.
class HeritageTeamActiveTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeritageTeam& data);

 private:
  void showSkill(Node& row, const HeritageTeam::Row& entry, const HeritageTeam& team);
};

}  // namespace qel
