/*
 * Keeps a list of army numbers and one card for each. Choosing an army or a seat goes through
 * show(), which builds all cards anew, while refresh() only updates them as long as every listed
 * army is still out. An empty list hides the whole widget.
 */
#include "qel/gameplay/campwar/view/CampWarArmyInfoWidget.h"

#include <algorithm>

#include "engine/widgets/ScrollView.h"

namespace qel {
namespace {

constexpr float kItemHeight = 187;
// How many armies the list shows without scrolling.
constexpr std::size_t kShown = 2;

}  // namespace

void CampWarArmyInfoWidget::refreshByLocation(int place) {
  std::vector<int> teams;
  // Armies that are marching from this seat also have it as `at`, so the state is checked too.
  for (const CampWarArmy& army : _data.game->getTeams())
    if (army.state == CampWarTeamState::kSeated && army.at == place) teams.push_back(army.number);
  show(std::move(teams));
}

bool CampWarArmyInfoWidget::isShown(int index) const { return std::ranges::find(_teams, index) != _teams.end(); }

void CampWarArmyInfoWidget::refresh() {
  std::vector<int> out = _teams;
  std::erase_if(out, [this](int team) {
    const CampWarArmy* army = _data.game->getTeamByIndex(team);
    return !army || army->state == CampWarTeamState::kHome;
  });
  if (out != _teams) return show(std::move(out));
  for (CampWarArmyInfoItemWidget* item : _items) item->refresh();
}

void CampWarArmyInfoWidget::show(std::vector<int> teams) {
  auto& list = view().child<ScrollView>("listview");
  for (CampWarArmyInfoItemWidget* item : _items) {
    // The view is reached through the item, so it has to be removed before the item is disposed
    // of.
    item->view().remove();
    dispose(*item);
  }
  _items.clear();
  _teams = std::move(teams);
  for (const int team : _teams)
    _items.push_back(&addWidget<CampWarArmyInfoItemWidget>(
        list.content(), {.team = team, .game = _data.game, .handlers = _data.handlers}));
  view().setVisible(!_teams.empty());
  // The height stays between one and two cards: 187 for none or one, 374 for two or more.
  list.setSize(
      {list.size().width, kItemHeight * static_cast<float>(std::clamp<std::size_t>(_teams.size(), 1, kShown))});
}

}  // namespace qel
