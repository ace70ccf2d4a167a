/*
 * Hosts the page for drawing equipment and, while the treasure activity is open, a second page
 * behind tabs. showTab swaps the page in "main" and the title together. _top has to be set before
 * showTab runs, because showTab writes the title through it.
 */
#include "qel/gameplay/recruit/view/RecruitEquipMediator.h"

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"

namespace qel {

void RecruitEquipMediator::enterWithData(const RecruitEquip& data) {
  _top = &showTopInfo(*this, text("EquipRecruit_Title"),
                      {"IR_Equip", CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  const bool stones = isPotentialTreasureOpen(client());
  child("tabs").setVisible(stones);
  // With the activity closed there is one page, so neither the tab widget nor the event for
  // breaking stones is set up.
  if (!stones) return showTab(kEquipStage);
  // Hiding the tabs keeps the player on the page while a stone breaks; onBack reads the same flag
  // to keep the screen open.
  mapEvent(EVT_STONE_BREAKS, [this](bool breaks) {
    _stoneBreaks = breaks;
    child("tabs").setVisible(!breaks);
  });
  bindWidget<TabBtnWidget>(
      "tabs", {.btnDatas = {{.tabText = text("EquipRecruit_Tab"),
                             .redPointFunc = [this] { return get<RecruitSystem>().hasRecruitEquipRedPoint(); }},
                            {.tabText = text("DrawPotential_Title"),
                             .redPointFunc = [&client = client()] { return hasPotentialTreasureRedPoint(client); }}},
               .onClickTab = [this](int tab) { showTab(static_cast<PotentialMangerMainViewType>(tab)); },
               .selected = data.tabType,
               .ignoreRedSelectState = true});
}

void RecruitEquipMediator::showTab(PotentialMangerMainViewType tab) {
  _top->updateTitle(text(tab == kPotentialStage ? "DrawPotential_Title" : "EquipRecruit_Title"));
  if (tab == kPotentialStage) showPage("main", kPotentialTreasureView);
  if (tab == kEquipStage) showPage("main", kRecruitEquipNewView, {.equipOnly = true});
}

}  // namespace qel
