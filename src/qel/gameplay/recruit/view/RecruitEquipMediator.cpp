#include "qel/gameplay/recruit/view/RecruitEquipMediator.h"

#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"

namespace qel {

void RecruitEquipMediator::enterWithData(const RecruitEquip&) {
  showPage("main", kRecruitEquipNewView, {.equipOnly = true});
  showTopInfo(*this, text("EquipRecruit_Title"), {"IR_Equip", CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
}

}  // namespace qel
