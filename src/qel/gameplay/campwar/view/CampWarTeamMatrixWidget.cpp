#include "qel/gameplay/campwar/view/CampWarTeamMatrixWidget.h"

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"

namespace qel {
namespace {

constexpr int kPositions = 6;
constexpr int kScan[] = {3, 6, 2, 5, 1, 4};  // from the back: whoever stands there reaches over the rugs before it
constexpr float kFigure = 0.86f;
constexpr Size kBody{84, 128};
constexpr float kFeet = -6;  // from the middle of a rug
/// The rug's outline, from the lower left corner.
constexpr Vec2 kRug[] = {{15, 28}, {22, 21}, {133, 21}, {151, 28}, {198, 85}, {191, 92}, {78, 92}, {58, 84}};

bool isInside(Vec2 point) {
  bool inside = false;
  for (std::size_t i = 0, last = std::size(kRug) - 1; i < std::size(kRug); last = i++) {
    const Vec2 a = kRug[i], b = kRug[last];
    if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
      inside = !inside;
  }
  return inside;
}

}  // namespace

CampWarBattleFieldWidget::CampWarBattleFieldWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _index(data.index) {
  setHighlight(false);
}

bool CampWarBattleFieldWidget::checkCollision(Vec2 worldPt) const { return isInside(child("touch_layer").fromWorld(worldPt)); }

void CampWarBattleFieldWidget::setHighlight(bool isHighlight) {
  child("empty").setVisible(!isHighlight);
  child("active").setVisible(isHighlight);
}

CampWarTeamFighterWidget::CampWarTeamFighterWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _hero(std::move(data.hero)) {
  view.setName("fighter_" + _hero);
  view.setAnchor({0.5f, 0}).setSize(kBody).setTouchable(false);
  view.add(std::make_unique<Figure>(_hero, kFigure)).setPosition(kBody.width / 2, 0);
  auto& health = view.add(std::make_unique<Bar>(Bar::Kind::Health));
  health.setSize({78, 11}).setPosition(kBody.width / 2, -18);
  health.setName("health");
}

void CampWarTeamFighterWidget::refreshInfoView(double health) {
  view().child<Bar>("health").setPercent(static_cast<float>(100 * health));
}

CampWarTeamMatrixWidget::CampWarTeamMatrixWidget(Client& client, Node& view) : BaseWidget(client, view) {
  for (int position = 1; position <= kPositions; ++position)
    _fieldWidgets[position] =
        &bindWidget<CampWarBattleFieldWidget>("floor_" + std::to_string(position), {.index = position});
}

void CampWarTeamMatrixWidget::refreshView(const Formation& team, const CampWarGame& game) {
  for (int position = 1; position <= kPositions; ++position) {
    const std::string& hero = team.at(position);
    CampWarTeamFighterWidget*& fighter = _fighterWidgets[position];
    if (fighter && fighter->getHero() != hero) {
      fighter->view().remove();
      dispose(*fighter);
      fighter = nullptr;
    }
    if (!fighter && !hero.empty()) {
      // The nearer rows stand before the others.
      Node& node = view().add(std::make_unique<Node>(), 10 - (position - 1) % 3);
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

int CampWarTeamMatrixWidget::checkSelectFighter(Vec2 worldPt) const {
  if (const int position = checkCollisionInFighters(worldPt)) return position;
  const int position = checkCollisionInFields(worldPt);
  const auto fighter = _fighterWidgets.find(position);
  return fighter != _fighterWidgets.end() && fighter->second ? position : 0;
}

}  // namespace qel
