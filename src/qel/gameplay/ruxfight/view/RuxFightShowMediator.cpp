/*
 * Draws three posters of the best players, with up to three heroes of each as standing figures.
 * setupView calls refreshView at once, and again after a reconnection when the requested data has
 * come. _winners keeps the role ids of the last draw, so the posters fade in only when the ranking
 * has changed.
 */
#include "qel/gameplay/ruxfight/view/RuxFightShowMediator.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

void RuxFightShowMediator::setupView() {
  mapEvent(EVT_RECONNECTION_SUCC,
           [this](const None&) { _system.requestData(Service::Waiting::Hidden, bind([this] { refreshView(); })); });
  refreshView();
}

void RuxFightShowMediator::refreshView() {
  setText("opens", _system.getHoursText());
  const std::vector<RuxFightPlayer>& best = _system.getRuxFight().getTop3();
  std::vector<std::string> winners;
  for (const RuxFightPlayer& player : best) winners.push_back(player.rid);
  // The order counts too, so two players who swap places make the list new. The comparison must
  // come before the next line overwrites the old ids.
  const bool areNew = winners != _winners;
  _winners = std::move(winners);
  for (std::size_t place = 0; place < 3; ++place) {
    Node& poster = child("top3.player" + std::to_string(place + 1));
    const bool taken = place < best.size();
    poster.child("image_info_bg").setVisible(taken);
    poster.child("Image_empty").setVisible(!taken);
    Node& heroes = poster.child("hero_bg");
    // Each refresh builds the figures again, so the old ones go first.
    heroes.removeChildren();
    poster.setTouchable(taken);
    if (!taken) continue;
    const RuxFightPlayer& player = best[place];
    poster.child<Label>("image_info_bg.Text_name").setText(player.nickname);
    poster.child<Label>("image_info_bg.Text_union")
        .setText(player.clubName.empty() ? text("Rank_Text3") : player.clubName);
    onTap(poster, [this, rid = player.rid] { showRuxPlayer(*this, rid, true, false); });
    const float size = place == 0 ? 0.9f : 0.74f, apart = place == 0 ? 92.f : 72.f, middle = heroes.size().width / 2;
    for (std::size_t i = 0; i < std::min<std::size_t>(player.heroes.size(), 3); ++i) {
      // The second hero, or a lone one, stands in front. On the first poster three heroes stand at
      // middle - 92, middle and middle + 92, the front one scaled to 0.9 * 1.13 = 1.017.
      const bool front = i == 1 || player.heroes.size() == 1;
      auto& figure = heroes.make<Figure>(player.heroes[i].id, front ? size * 1.13f : size);
      figure.setPosition(middle + (front ? 0 : i == 0 ? -apart : apart), front ? 0 : 16);
      figure.setZ(front ? 10 : 0);
      if (i == 2) figure.setScale({-1, 1});
      figure.play("stand", true);
    }
    if (!areNew) continue;
    // The posters appear one after the other, the third place first.
    poster.setOpacity(0);
    // Places 3, 2 and 1 wait 0, 0.25 and 0.5 seconds, so each fade begins as the one before it
    // ends.
    poster.run(sequence({delay(0.25f * static_cast<float>(2 - place)), fadeTo(0.25f, 255)}));
  }
}

}  // namespace qel
