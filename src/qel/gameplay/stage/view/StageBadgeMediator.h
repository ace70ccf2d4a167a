#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/model/StageBadges.h"

namespace qel {

/// The keepsakes of the campaign: what was earned, what still waits, and the rewards.
class StageBadgeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData();
  void onRemove() override;

 private:
  void fillBadge(Node& cell, const StageBadge& badge);
  void showGift(const StageBadge& badge);
  void claim(const std::string& badge);
  void showMine();
  /// The point that still keeps it.
  std::string whereFrom(const StageBadge& badge) const;
};

}  // namespace qel
