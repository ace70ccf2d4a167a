/*
 * Builds a hero's figure with a health bar under its feet, and later changes only the bar.
 */
#include "qel/gameplay/campwar/view/CampWarTeamFighterWidget.h"

#include <memory>
#include <utility>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"

namespace qel {
namespace {

// The scale of the fighter's figure.
constexpr float kFighterScale = 0.86f;
constexpr Size kBody{84, 128};

}  // namespace

CampWarTeamFighterWidget::CampWarTeamFighterWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _hero(std::move(data.hero)) {
  view.setName("fighter_" + _hero);
  // The anchor is the middle of the lower edge, so the node's position is where the feet stand.
  // Touches are left to the owner, which asks checkCollision().
  view.setAnchor({0.5f, 0}).setSize(kBody).setTouchable(false);
  view.make<Figure>(_hero, kFighterScale).setPosition(kBody.width / 2, 0);
  auto& health = view.make<Bar>(Bar::Kind::Health);
  health.setSize({78, 11}).setPosition(kBody.width / 2, -18);
  health.setName("health");
}

void CampWarTeamFighterWidget::refreshInfoView(double health) {
  view().child<Bar>("health").setPercent(static_cast<float>(100 * health));
}

}  // namespace qel
