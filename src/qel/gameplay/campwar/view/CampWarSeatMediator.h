#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

struct CampWarSeatCard {
  int place = 0;
  // The latest fights for the seat.
  std::vector<CampWarReport> reports;
};
inline constexpr Popup<CampWarSeatCard> kCampWarSeatView{"campWarSeatView"};

/// The armies on a seat with their heroes, and how the last fights for the seat went.
class CampWarSeatMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarSeatCard& data);

 private:
  void addArmy(const CampWarMapGrid::Army& army);
  void addFight(const CampWarReport& report);
  CampWarSystem& _system = get<CampWarSystem>();
};

}  // namespace qel
