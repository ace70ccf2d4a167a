#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// A hero steps into the light: the curtain rises, it bows, and says who it is. One that the company has already leaves
/// its gift instead.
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
