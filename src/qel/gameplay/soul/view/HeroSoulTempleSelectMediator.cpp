/*
 * Lets the player pick souls and pieces for one place of a recipe, up to the number that the place
 * needs. enterWithData sorts the candidates once and marks the earlier choice. From then on a pick
 * is an index in the sorted list, so that order must not change while the popup is open. Taps go
 * through onClickUnit, which changes the picks and then draws the whole list again with refresh.
 */
#include "qel/gameplay/soul/view/HeroSoulTempleSelectMediator.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/soul/controller/TemplePlace.h"

namespace qel {

void HeroSoulTempleSelectMediator::enterWithData(const TempleChoice& data) {
  _units = data.candidates;
  _needed = static_cast<std::size_t>(data.needCount);
  const auto order = [this](const HeroSoulSystem::TempleUnit& unit) {
    const bool soul = unit.type == "soul";
    const Value& row = world().config().getRecordById(soul ? "HeroSoulLib" : "Item", unit.id);
    const HeroSoulItem* own = soul ? get<HeroSoulSystem>().getSoulById(unit.id) : nullptr;
    // Tuples compare from left to right: pieces (0) come before unworn souls (1), and a soul with
    // two wearers (3) comes after a soul with one (2). Among souls with equally many wearers the
    // minus signs put high stars first, while pieces go from low quality up.
    return soul ? std::tuple(1 + (own ? own->getUseCount() : 0), -row["Star"].integer(), -row["Index"].integer())
                : std::tuple(0, row["Quality"].integer(), row["Sort"].integer());
  };
  std::ranges::stable_sort(_units, [&](const auto& a, const auto& b) { return order(a) < order(b); });
  // Each earlier choice takes the first unit with its id that is still free, so two choices with
  // the same id mark two cells. A choice that is not among the candidates is dropped.
  for (const auto& chosen : data.selectList)
    for (std::size_t i = 0; i < _units.size(); ++i)
      if (_units[i].id == chosen.id && !_picked.contains(i)) {
        _picked.insert(i);
        break;
      }
  onTap("main.foot.okbtn", [this] {
    if (_picked.empty()) return;
    TempleChosen answer{.confirmed = true, .selectList = {}};
    for (const std::size_t place : _picked) answer.selectList.push_back(_units[place]);
    close(answer);
  });
  setText("main.none.words",
          text("SoulTampleUI_19", Value::map({{"name", HeroSoulItem::getName(world(), data.soulId)}})));
  onTap("main.none.btn_make", [this, id = data.soulId] {
    close(TempleChosen());
    get<HeroSoulSystem>().popup(kHeroSoulDebrisCompareTipView, {HeroSoulItem::getPieceId(id)});
  });
  refresh();
}

void HeroSoulTempleSelectMediator::refresh() {
  Node& grid = view().child<ScrollView>("main.units").content();
  for (std::size_t i = 0; i < _units.size(); ++i) {
    // Cells are cloned once and reused by later calls, so the tap handler is set only here and
    // keeps nothing but its index.
    if (grid.children().size() <= i) onTap(grid.add(child("unit").clone()), [this, i] { onClickUnit(i); });
    Node& unit = grid.children()[i]->setVisible(true);
    Cell& cell = unit.child<Cell>("item");
    const bool soul = _units[i].type == "soul";
    const HeroSoulItem* own = soul ? get<HeroSoulSystem>().getSoulById(_units[i].id) : nullptr;
    if (soul)
      showSoulCell(cell, world(), _units[i].id);
    else
      get<IconFactory>().show(cell, _units[i].id, Item(world(), _units[i].id).getPieces(),
                              {.tips = false, .size = cell.size().width});
    // The level is shown because a raised soul is lost with all that was spent on it.
    unit.child<Label>("level").setText(own ? text("Hero_LevelNum", Value::map({{"level", own->getLevel()}})) : "");
    cell.setTouchable(false);
    cell.setChosen(_picked.contains(i));
    unit.child<Label>("title").setText(soul ? HeroSoulItem::getName(world(), _units[i].id)
                                            : Item(world(), _units[i].id).getName());
    unit.child("worn").setVisible(own && own->getUseCount() > 0);
  }
  child("main.none").setVisible(_units.empty());
  child("main.foot").setVisible(!_units.empty());
  view().child<Button>("main.foot.okbtn").setEnabled(!_picked.empty());
  setText("main.foot.count", std::to_string(_picked.size()) + " / " + std::to_string(_needed));
}

void HeroSoulTempleSelectMediator::onClickUnit(std::size_t place) {
  const HeroSoulItem* own =
      _units[place].type == "soul" ? get<HeroSoulSystem>().getSoulById(_units[place].id) : nullptr;
  if (own && own->getUseCount() > 0) return showTip(text("SoulTampleTips_5"));
  // erase returns 0 when the unit was not picked, so the limit is tested only when adding. With 3
  // of 3 picked, a tap on a fourth unit shows the tip, while a tap on a picked one leaves 2.
  if (!_picked.erase(place)) {
    if (_picked.size() >= _needed) return showTip(text("SoulTampleTips_4"));
    _picked.insert(place);
  }
  refresh();
}

}  // namespace qel
