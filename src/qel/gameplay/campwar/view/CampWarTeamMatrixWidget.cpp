/*
 * Draws a formation as figures on six rugs and finds the position that a point hits. The rugs are
 * bound once, while refreshView() creates and removes figures to match the formation it is given.
 * The hit tests look at these figures, so they answer for the formation that was drawn last.
 */
#include "qel/gameplay/campwar/view/CampWarTeamMatrixWidget.h"

#include <memory>
#include <string>

#include "qel/gameplay/campwar/view/CampWarBattleFieldWidget.h"
#include "qel/gameplay/campwar/view/CampWarTeamFighterWidget.h"

namespace qel {
namespace {

constexpr int kPositions = 6;
// From front to back: where two heroes overlap, a touch means the one in front.
constexpr int kScan[] = {3, 6, 2, 5, 1, 4};
// How far above the middle of a rug a hero's feet stand, in pixels.
constexpr float kFeet = -6;

}  // namespace

CampWarTeamMatrixWidget::CampWarTeamMatrixWidget(Client& client, Node& view) : BaseWidget(client, view) {
  for (int position = 1; position <= kPositions; ++position)
    _fieldWidgets[position] =
        &bindWidget<CampWarBattleFieldWidget>("floor_" + std::to_string(position), {.index = position});
}

void CampWarTeamMatrixWidget::refreshView(const Formation& team, const CampWarGame& game) {
  for (int position = 1; position <= kPositions; ++position) {
    const std::string& hero = team.at(position);
    // For a position without a hero this enters a null pointer, so those who read the map must
    // check the pointer as well as the entry.
    CampWarTeamFighterWidget*& fighter = _fighterWidgets[position];
    // A figure is built for one hero and can't change, so another hero, or none, means that it has
    // to go.
    if (fighter && fighter->getHero() != hero) {
      fighter->view().remove();
      dispose(*fighter);
      fighter = nullptr;
    }
    // Positions 3 and 6 get depth 12, 2 and 5 get 11, 1 and 4 get 10, which agrees with the order
    // of kScan.
    if (!fighter && !hero.empty()) {
      // Heroes of the nearer rows cover those behind.
      Node& node = view().add(std::make_unique<Node>(), 10 + (position - 1) % 3);
      fighter = &bindWidget<CampWarTeamFighterWidget>(node, {.hero = hero});
      node.setPosition(_fieldWidgets[position]->view().position() + Vec2{0, kFeet});
    }
    if (fighter) fighter->refreshInfoView(game.getHealth(hero));
    setFieldHighlight(position, !hero.empty());
  }
}

void CampWarTeamMatrixWidget::setFieldHighlight(int position, bool isHighlight) {
  _fieldWidgets.at(position)->setHighlight(isHighlight);
}

// Figures exist only for named heroes, so "" matches none and makes all of them opaque again.
void CampWarTeamMatrixWidget::setCarried(std::string_view hero) {
  constexpr float kFaint = 70;
  for (const auto& [position, fighter] : _fighterWidgets)
    if (fighter) fighter->view().setOpacity(fighter->getHero() == hero ? kFaint : 255);
}

int CampWarTeamMatrixWidget::checkCollisionInFields(Vec2 worldPt) const {
  for (const int position : kScan)
    if (_fieldWidgets.at(position)->checkCollision(worldPt)) return position;
  return 0;
}

int CampWarTeamMatrixWidget::checkCollisionInFighters(Vec2 worldPt) const {
  for (const int position : kScan)
    if (const auto fighter = _fighterWidgets.find(position);
        fighter != _fighterWidgets.end() && fighter->second && fighter->second->checkCollision(worldPt))
      return position;
  return 0;
}

// Figures count before rugs, even where a figure covers the rug of another position. A rug counts
// only with a hero on it; if no rug is hit either, position 0 has no entry and the result is 0.
int CampWarTeamMatrixWidget::checkSelectFighter(Vec2 worldPt) const {
  if (const int position = checkCollisionInFighters(worldPt)) return position;
  const int position = checkCollisionInFields(worldPt);
  const auto fighter = _fighterWidgets.find(position);
  return fighter != _fighterWidgets.end() && fighter->second ? position : 0;
}

}  // namespace qel
