/*
 * Fills the card of one army and reports taps on it with the army's index. The card's layout holds
 * its contents twice, as "lit" for the chosen army and "plain" for the others. A refresh shows one
 * of the two and fills only that one, so the hidden one keeps its old contents until it is shown
 * again.
 */
#include "qel/gameplay/campwar/view/CampWarStartOffArmyInfItem.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"

namespace qel {

CampWarStartOffArmyInfItem::CampWarStartOffArmyInfItem(Client& client, Node& view, Data data)
    : BaseWidget(client, view) {
  view.setName("team" + std::to_string(data.index));
  onTap(view, [data = std::move(data)] { data.handler(data.index); });
}

std::string CampWarStartOffArmyInfItem::stateOf(const CampWarArmy& army) const {
  if (army.heroes.empty()) return text("CampWar_State_Empty");
  switch (army.state) {
    case CampWarTeamState::kHome:
      return text("CampWar_State_Home");
    case CampWarTeamState::kSeated:
      return text("CampWar_State_Seat");
    case CampWarTeamState::kRecovers: {
      // The time left is in seconds, rounded up and at least 0: 1200 ms give 2, and an end that
      // has passed gives 0.
      const auto left = static_cast<double>(army.end - world().serverMillis()) / 1000;
      return text("CampWar_State_Back",
                  Value::map({{"time", TimeUtil::formatTime("${M}:${SS}", std::max(0.0, std::ceil(left)))}}));
    }
    default:
      return text("CampWar_State_March");
  }
}

void CampWarStartOffArmyInfItem::refresh(const CampWarArmy& army, bool chosen) {
  child("lit").setVisible(chosen);
  child("plain").setVisible(!chosen);
  Node& card = child(chosen ? "lit" : "plain");
  card.child<Label>("state").setText(stateOf(army));
  const bool empty = army.heroes.empty();
  card.child("none").setVisible(empty);
  for (const char* part : {"head", "health"}) card.child(part).setVisible(!empty);
  card.child<Bar>("health").setPercent(static_cast<float>(100 * army.health()));
  Node& head = card.child("head");
  // The node remembers whose portrait it holds, so frequent refreshes build a new one only when
  // the leading hero changes.
  if (head.customProperty() == army.hero) return;
  head.removeChildren();
  head.setCustomProperty(army.hero);
  if (!army.hero.empty())
    head.add(makePortrait(army.hero, head.size().height)).setPosition(head.size().width / 2, head.size().height / 2);
}

}  // namespace qel
