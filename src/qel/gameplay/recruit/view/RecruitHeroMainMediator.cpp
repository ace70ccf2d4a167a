#include "qel/gameplay/recruit/view/RecruitHeroMainMediator.h"

#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"

namespace qel {

void RecruitHeroMainMediator::enterWithData() {
  showPage("main", kRecruitHeroNormalView);
  showTopInfo(*this, text("Recruit_Title"), {"IM_DiamondDraw", CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
}

void RecruitHeroMainMediator::resumeWithData(const Payload&) { page("main")->refreshView(); }

}  // namespace qel
