/*
 * Draws the player's base and his techs from _game, and draws them again on the events mapped on
 * entering. Taps on a picture open the popup, while the base's button sends the request for its
 * next level straight to _system. The base level ties the parts together: it picks the base row
 * and its price, and it opens the lines up to that number. Widgets have to be bound before the
 * first updateView.
 */
#include "qel/gameplay/campwar/view/CampWarTechPersonMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/campwar/view/CampWarTechIcon.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void CampWarTechPersonMediator::enterWithData() {
  onTap("btn_back", [this] { onBack(); });
  onTap("tabs.tab_mine", [this] { showTab(false); });
  onTap("tabs.tab_ours", [this] { showTab(true); });
  onTap("main.base_tech.icon_bg", [this] { onClickIcon("", true); });
  onTap("main.base_tech.btn_base", &CampWarTechPersonMediator::onClickBase);
  // Has to come before updateView, since refreshFirstCell writes the price through this pointer.
  _cost = &bindWidget<CostWidget>("main.base_tech.btn_base.cost");
  redPoint("tabs.tab_ours", [this] { return maySupportTech(); });
  mapEvent(EVT_CAMPWAR_TECH_LEVEL_UP, &CampWarTechPersonMediator::updateView);
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarTechPersonMediator::updateView);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CampWarTechPersonMediator::showCurrencies);
  updateView();
  showTab(false);
  playEnterAnimation();
  // The view is already drawn from what _game holds; the request goes out only while the game is
  // open.
  if (_game.isOpen()) _system.requestCampTechInfo();
  setClickEnv("camp_tech.base_tech", "main.base_tech.icon_bg");
  setClickEnv("camp_tech.back_btn", "btn_back");
  notifyWaiting("enter_campwar_tech_main_view");
}

void CampWarTechPersonMediator::showTab(bool ours) {
  view().child<Button>("tabs.tab_mine").setStyle(ours ? Button::Style::Quiet : Button::Style::Plain);
  view().child<Button>("tabs.tab_ours").setStyle(ours ? Button::Style::Plain : Button::Style::Quiet);
  child("main.board").setVisible(!ours);
  child("main.ours").setVisible(ours);
  // The camp's page is asked for only when its tab is chosen, so entering with showTab(false)
  // doesn't ask for it.
  if (ours) showPage("main.ours", kCampWarTechGroupView);
}

void CampWarTechPersonMediator::updateView() {
  showCurrencies();
  child("until").setVisible(_game.isOpen());
  setText("until",
          text("CampWar_Tech_Until", Value::map({{"date", TimeUtil::localDate(dates::kDay, _game.getSeasonEnd())}})));
  refreshTitle();
  refreshFirstCell();
  Node& list = view().child<ScrollView>("main.board").content();
  // Lines are cloned only for rows that have none yet and are reused on later updates. With 5 rows
  // the first call adds 5 lines and the second adds none, so refreshCell has to set again whatever
  // may have changed.
  const auto rows = _game.getPlayerTech().getPersonPosPointList().size();
  while (list.children().size() < rows) list.add(child("line").clone());
  for (std::size_t row = 0; row < rows; ++row) refreshCell(*list.children()[row], static_cast<int>(row) + 1);
}

/// The player can give something to one of his camp's techs.
bool CampWarTechPersonMediator::maySupportTech() const {
  // The smallest amount that can be given at once. With less than that in the bag no tech needs to
  // be looked at: if it is 10, holding 9 already gives false.
  const std::int64_t smallest = world().config().constant("GB_GroupTechEach")["amount"].integer();
  if (get<BagSystem>().getItemCount(CurrencyIdKind::kGroupTech) < smallest) return false;
  const CampWarTechnology techs = _game.getPlayerTech();
  for (const Value& week : techs.getGroupTechPointIdList())
    for (const Value& id : week.items())
      if (techs.isTechPointCanUnlock(id.text())) return true;
  return false;
}

void CampWarTechPersonMediator::showCurrencies() {
  const auto& bag = get<BagSystem>();
  setText("purse.sketches", GameStyle::amountText(bag.getItemCount(CurrencyIdKind::kPlayerTech)));
  setText("purse.blueprints", GameStyle::amountText(bag.getItemCount(CurrencyIdKind::kGroupTech)));
}

/// Shows the player's base, on which all his techs depend.
void CampWarTechPersonMediator::refreshFirstCell() {
  const CampWarTechnology techs = _game.getPlayerTech();
  const int level = techs.getBaseLevel(), highest = techs.getMaxBaseLevel();
  // A null `next` means that the base has no higher level. It then picks the wording without a
  // next value and hides the button.
  const auto base = techs.getBase(level), next = techs.getBase(level + 1);
  const std::string picture = "seatBox" + std::to_string(_game.getShownCamp());
  view().child<Sprite>("main.base_tech.icon_bg.picture").setPicture(Pictures::icon(picture, 180));
  setText("main.base_tech.name", text(base["Name"].view()));
  setText("main.base_tech.level", std::to_string(level) + "/" + std::to_string(highest));
  const auto yield = [&](const char* goods) {
    return text(next.isNull() ? "CampWar_PerHour" : "CampWar_PerHourNext",
                Value::map({{"num", base.record()[goods]}, {"next", next.record()[goods]}}));
  };
  setText("main.base_tech.sketches", yield("Sketches"));
  setText("main.base_tech.blueprints", yield("Blueprints"));
  child("main.base_tech.btn_base").setVisible(!next.isNull());
  const Amount price = techs.getBasePrice();
  _cost->setCost({.id = price.id, .amount = price.amount});
}

void CampWarTechPersonMediator::refreshCell(Node& line, int row) {
  const CampWarTechnology techs = _game.getPlayerTech();
  // `rows` may refer into `techs`, so the local copy has to stay alive as long as idAt is used.
  const Value& rows = techs.getPersonPosPointList();
  const auto idAt = [&rows](int line, std::size_t column) {
    return line < 1 ? std::string() : rows.at(static_cast<std::size_t>(line) - 1).at(column - 1).text();
  };
  line.setName("line" + std::to_string(row));
  line.child("lock_panel").setVisible(false);
  showTechLine(line, row, row <= techs.getBaseLevel());
  for (std::size_t column = 1; column <= 4; ++column) {
    Node& card = line.child("tech" + std::to_string(column));
    const std::string id = idAt(row, column);
    if (techs.getPoint(id).isNull()) {
      // The string passes only between two techs of the same column, one directly above and one
      // directly below.
      showNoTech(card, !idAt(row - 1, column).empty() && !idAt(row + 1, column).empty(), row <= techs.getBaseLevel());
      continue;
    }
    showTechIcon(*this, techs, card, {.id = id, .open = row <= techs.getBaseLevel()});
    // The id is captured by value, because the local one ends with this pass of the loop while the
    // tap comes later.
    onTap(card, [this, id] { onClickIcon(id, false); });
  }
}

void CampWarTechPersonMediator::onClickIcon(const std::string& id, bool isBaseTech) {
  get<Audio>().play(isBaseTech ? "Se_Click_Dabenying" : "Se_Click_Open_2");
  popup(kCampWarTechPopView, {.point = id, .isBaseTech = isBaseTech});
}

void CampWarTechPersonMediator::onClickBase() {
  const CampWarTechnology techs = _game.getPlayerTech();
  const auto next = techs.getBase(techs.getBaseLevel() + 1);
  const Amount price = techs.getBasePrice();
  // When the bag holds too little, the tip is all that happens and no request is sent.
  if (!get<BagSystem>().checkCostEnough(price.id, price.amount, Shortage::Tip)) return;
  // The callback only plays the sound and the movement. The new level and price appear through
  // updateView, which hangs on the mapped events.
  _system.requestBaseTechUnlock(next["Id"].text(), bind([this] {
                                  get<Audio>().play("Se_Alert_Combat_Levelup");
                                  Movements::pop(child("main.base_tech.icon_bg"));
                                }));
}

/// The base drops in from above, and the techs slide in from below.
void CampWarTechPersonMediator::playEnterAnimation() {
  Movements::dropIn(child("main.base_tech"));
  Movements::slideIn(child("main.board"), {0, -480}, 0.1f);
}

/// Shows the player's title and its effects, if he has one.
void CampWarTechPersonMediator::refreshTitle() {
  const CampTitle& titles = _game.getCampTitle();
  const std::string title = titles.getTitleByRidAndGroupId(world().get<Player>().getRid());
  // Set before the early return, so that a title the player no longer has disappears at the next
  // update.
  child("main.marshalBg").setVisible(!title.empty());
  if (title.empty()) return;
  view().child<Sprite>("main.marshalBg.titleImg").setPicture(Pictures::icon(titles.getResTitle(title), 50));
  setText("main.marshalBg.name", titles.getName(title));
  setRichText("main.marshalBg.propertyLab", titles.getConfigArrAndDesc(title));
}

}  // namespace qel
