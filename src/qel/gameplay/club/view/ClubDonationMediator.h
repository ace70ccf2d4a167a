#pragma once

#include <cstdint>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

class TextFloatWidget;

/// Up to three ways to donate to a technology point of the club.
class ClubDonationMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowDonation& data);

 private:
  void refresh();
  void showDonors();
  void fill(Node& cell, const ClubDonation& way);
  void donate(const ClubDonation& way, bool all);
  /// How many donations a tap makes: 1, or with `all` as many as the player has left and the point still needs.
  int timesOf(const ClubDonation& way, bool all);
  /// Exp that donations can still add to the club's technology points today.
  std::int64_t expLeftToday() const;
  ClubTechPoint& point() { return *_clubs.getTechPoint(_data.techId, _data.pointId); }
  ClubSystem& _clubs = get<ClubSystem>();
  ShowDonation _data;
  // The ways to donate for which the club has enough members.
  std::vector<ClubDonation> _ways;
  // Another member has donated since the server was last asked for today's donors.
  bool _hasNewDonation = false;
  TextFloatWidget* _float = nullptr;
};

}  // namespace qel
