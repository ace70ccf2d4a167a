#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/model/StageBadges.h"

namespace qel {

/// All badges of the campaign, earned or not, and their rewards.
class StageBadgeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData();
  void onRemove() override;

 private:
  void fillBadge(Node& cell, const StageBadge& badge);
  void showReward(const StageBadge& badge);
  void claim(const std::string& badge);
  void showCount();
  /// A text that names the point where the badge is earned.
  std::string whereFrom(const StageBadge& badge) const;
};

}  // namespace qel
