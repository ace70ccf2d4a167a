/*
 * Draws the card of one army and keeps it current by a repeating timer. The card stores only the
 * army's number and asks the game for the army at each refresh and tap, because its state changes
 * while the card is open. refresh() derives the places, the countdown, the oil and the visible
 * buttons from that state; taps go to the handlers of the owner, which does the actual work.
 */
#include "qel/gameplay/campwar/view/CampWarArmyInfoItemWidget.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/campwar/view/CampWarTeamIconWidget.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {

CampWarArmyInfoItemWidget::CampWarArmyInfoItemWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _icon(&bindWidget<CampWarTeamIconWidget>("main.icon_node")) {
  // The handler is called even when the army can't turn back; the flag tells it so.
  onTap("main.stub.retreat_btn", [this] {
    if (const CampWarArmy* army = _data.game->getTeamByIndex(_data.team))
      _data.handlers.retreat(_data.team, isRetreatEnabled(*army));
  });
  onTap("main.stub.right_now_btn", [this] { _data.handlers.rightNow(_data.team); });
  onTap("main.stub.btn_mend", [this] { _data.handlers.heal(_data.team); });
  for (const bool source : {true, false})
    onTap(source ? "main.src_panel" : "main.dest_panel", [this, source] {
      if (const CampWarArmy* army = _data.game->getTeamByIndex(_data.team))
        _data.handlers.toPos(source || army->to < 0 ? army->at : army->to);
    });
  every(1, [this] { refresh(); });
  refresh();
}

bool CampWarArmyInfoItemWidget::isRetreatEnabled(const CampWarArmy& army) const {
  // The army is on its way back already.
  if (army.to == army.at) return false;
  // A marching army can turn back only while it counts as having just left. In other states the
  // time of departure doesn't matter.
  return army.state != CampWarTeamState::kMarch || hasCampWarArmyJustLeft(world(), army);
}

std::int64_t CampWarArmyInfoItemWidget::oil(const CampWarArmy& army) const {
  const Value& rules = world().config().constant("GB_Rules");
  if (army.state == CampWarTeamState::kSeated) return army.wounds() * rules["CureOil"].integer();
  if (army.state == CampWarTeamState::kRecovers) {
    // Each minute begun counts in full: 90,000 ms left are 1.5 minutes, so 2 are paid. The result
    // is negative once the end has passed, which max() below turns into 0.
    const double minutes = std::ceil(static_cast<double>(army.end - world().serverMillis()) / 60'000);
    return static_cast<std::int64_t>(std::max(0.0, minutes)) * rules["HurryOil"].integer();
  }
  const bool comesBack = army.to != army.at && hasCampWarArmyJustLeft(world(), army);
  return comesBack ? campWarOil(world(), _data.game->getHall(), army) : 0;
}

void CampWarArmyInfoItemWidget::showPlace(std::string_view panel, int place) {
  const SeatHall::Seat& seat = _data.game->getHall().seat(place);
  const int camp = SeatHall::campOf(_data.game->getMapGrid(place).campId);
  Node& node = child("main").child(panel);
  node.child<Sprite>("picture").setPicture(Pictures::icon(seatPictureOf(seat, camp), 62));
  node.child<Label>("text").setText(CampWarGetFormatTextByLogic(seat.key / 1000, seat.key % 1000));
}

void CampWarArmyInfoItemWidget::refresh() {
  const CampWarArmy* army = _data.game->getTeamByIndex(_data.team);
  if (!army) return;
  _icon->updateView(*army);
  const bool recovers = army->state == CampWarTeamState::kRecovers, seated = army->state == CampWarTeamState::kSeated;
  showPlace("src_panel", army->at);
  // A negative `to` means that there is no goal. It must not reach showPlace(), where seat() would
  // throw.
  showPlace("dest_panel", army->to < 0 ? army->at : army->to);
  child("main.dest_panel").setVisible(army->onTheWay());
  child("main.way").setVisible(!seated);
  // Rounded up, so that 1,500 ms left show as 2 seconds and zero appears only when the time is
  // over.
  const double left = std::ceil(static_cast<double>(army->end - world().serverMillis()) / 1000);
  setText("main.way.time", TimeUtil::formatTime("${M}:${SS}", std::max(0.0, left)));

  const std::int64_t oil = this->oil(*army);
  child("main.stub.cost_node").setVisible(oil > 0 || recovers);
  // The same number is a gain for an army on its way, hence the plus sign, and a price for one
  // that recovers or sits.
  setText("main.stub.cost_node.text", (army->onTheWay() ? "+" : "") + std::to_string(oil));
  child("main.stub.retreat_btn").setVisible(army->onTheWay() || seated);
  setText("main.stub.retreat_btn", text(seated ? "CampWar_Call" : "CampWar_RETREAT"));
  view().child<Button>("main.stub.retreat_btn").setGray(!isRetreatEnabled(*army));
  child("main.stub.right_now_btn").setVisible(recovers);
  child("main.stub.btn_mend").setVisible(seated && oil > 0);
}

}  // namespace qel
