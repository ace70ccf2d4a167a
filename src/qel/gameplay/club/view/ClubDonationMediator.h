#pragma once

#include <cstdint>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

class TextFloatWidget;

/// The hat goes round: three ways to give to a point of the club.
class ClubDonationMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowDonation& data);

 private:
  void refresh();
  void showGivers();
  void fill(Node& cell, const ClubDonation& way);
  void donate(const ClubDonation& way, bool all);
  /// One gift, or `all` that are left and of use.
  int timesOf(const ClubDonation& way, bool all);
  /// What the hat still takes today.
  std::int64_t room() const;
  ClubTechPoint& point() { return *_clubs.getTechPoint(_data.techId, _data.pointId); }
  ClubSystem& _clubs = get<ClubSystem>();
  ShowDonation _data;
  // That are open
  std::vector<ClubDonation> _ways;
  // Something, since it was asked who gave.
  bool _given = false;
  TextFloatWidget* _float = nullptr;
};

}  // namespace qel
