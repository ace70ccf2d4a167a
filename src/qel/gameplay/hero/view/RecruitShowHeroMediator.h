#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// Presents a hero that has just come. For one that the player owned already, it tells which goods come instead.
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
