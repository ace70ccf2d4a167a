/*
 * Edits the conditions for joining a club: a type chosen by tab, and a level and a combat value
 * set by sliders. The sliders and tabs write into a working copy of the club's conditions and then
 * redraw the numbers. OK sends that copy, and the popup closes from the callback.
 */
#include "qel/gameplay/club/view/ClubAuditLimitTipMediator.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "engine/widgets/Slider.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"

namespace qel {

void ClubAuditLimitTipMediator::enterWithData(const ClubAuditLimit& data) {
  _highest = data;
  _condition = get<ClubSystem>().getClubInfoOj().auditCondition;
  // The club may ask no more than its strongest member has, and he may have left since the conditions were set.
  _condition.level = std::min(_condition.level, _highest.level);
  _condition.combat = std::min(_condition.combat, _highest.combat);
  // The handler keeps a reference to the field, so `value` must be a member and not a local.
  const auto slider = [this](const char* name, auto& value, double most) {
    auto& track = view().child<Slider>(name);
    // A maximum of 0 would divide by zero, so the slider then starts at 0.
    track.setPercent(most > 0 ? static_cast<float>(100 * static_cast<double>(value) / most) : 0);
    keep(track.moved().connect([this, &value, most](float percent) {
      // The percentage is turned back into the field's own type: 50 percent of a maximum of 80
      // gives 40.
      value = static_cast<std::decay_t<decltype(value)>>(floorFixed(most * static_cast<double>(percent) / 100));
      refresh();
    }));
  };
  slider("main.terms.level", _condition.level, _highest.level);
  slider("main.terms.combat", _condition.combat, _highest.combat);
  std::vector<TabItem> types;
  // The tab number is cast straight to ClubAuditType, so the order of these texts must match the
  // enum's values.
  for (const char* type : {"Club_Text79", "Club_Text80", "Club_Text81"})
    types.push_back({.tabText = text(type), .picture = {}, .lock = {}, .redPointFunc = {}});
  bindWidget<TabBtnWidget>("main.types", {.btnDatas = std::move(types),
                                          .onClickTab =
                                              [this](int tab) {
                                                _condition.type = static_cast<ClubAuditType>(tab);
                                                refresh();
                                              },
                                          .selected = std::clamp(data.auditType, 1, 3)});
  onTap("main.btn_ok", [this] { get<ClubSystem>().setClubThreshold(_condition, bind([this] { close(); })); });
}

void ClubAuditLimitTipMediator::refresh() {
  // Choosing kClose hides the sliders but leaves their values in _condition, so they return
  // unchanged with another type.
  child("main.terms").setVisible(_condition.type != ClubAuditType::kClose);
  setText("main.terms.levelNumber", std::to_string(_condition.level));
  setText("main.terms.combatNumber", GameStyle::amountText(static_cast<std::int64_t>(_condition.combat)));
}

}  // namespace qel
