#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// Presents a hero that the player has just got. For a hero already owned, it tells which goods the player gets
/// instead.
class RecruitShowHeroMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowHero& data);
  void didFinishLaunching() override;
  void onRemove() override;

 private:
  std::string heroId() const;
  void showCard();
  ShowHero _data;
};

}  // namespace qel
