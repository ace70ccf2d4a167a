/*
 * Lets the player pick heroes for one theme and saves the pick on confirmation. Opening takes the
 * size limit from the theme's battle layout, copies the team known so far and lists the allowed
 * heroes. Taps change just the copied choice, and each one redraws the count, the rule and the
 * marks. The arena system hears of the choice when OK is tapped.
 */
#include "qel/gameplay/club/view/ClubArenaTeamMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

void ClubArenaTeamMediator::enterWithData(const OfClubArenaTheme& data) {
  _theme = data.themeId;
  const ClubArenaThemeRow& theme = _system.getThemeConfig(_theme);
  setText("main.title", text(theme.name));
  const BattleMatrixRow& layout = world().config().row<BattleMatrixRow>(theme.battleMatrix);
  // Substitutes count towards the limit: room for 5 and 1 substitute allow 6 heroes.
  _mostHeroes = static_cast<std::size_t>(layout.room() + layout.substitution);
  if (const ClubArenaThemeRecord* known = _system.getClubArena().getThemeById(_theme)) _chosen = known->heroes;
  std::vector<std::pair<double, std::string>> order;
  // Combat is negated so that the ascending sort puts the strongest first: 900 and 500 become -900
  // and -500. Heroes of equal combat are ordered by id, which keeps the list stable between
  // openings.
  for (const auto& [id, hero] : world().get<HeroList>().getHeros())
    if (isAllowedIn(world(), theme, id)) order.emplace_back(-hero->getCombat(), id);
  std::ranges::sort(order);
  for (auto& [combat, id] : order) _heroes.push_back(std::move(id));
  view().child<TableView>("main.heroes").onTap("", [this](int row) { toggle(row); });
  // An empty team is refused with a tip that states the theme's rule. Otherwise the popup closes
  // from the request's callback, not at the tap.
  onTap("main.btn_ok", [this] {
    if (_chosen.empty())
      return showTip(text("ClubArena_TeamWrong", Value::map({{"rule", text(_system.getThemeConfig(_theme).desc)}})));
    _system.requestSaveTeam(_theme, _chosen, bind([this] { close(); }));
  });
  refresh();
}

// A tap on a chosen hero removes him, and a tap on another appends him if there is room. With the
// team full, a new hero is ignored until one is taken out. _chosen therefore keeps the order of
// the taps.
void ClubArenaTeamMediator::toggle(int row) {
  const std::string& hero = _heroes[static_cast<std::size_t>(row) - 1];
  if (const auto found = std::ranges::find(_chosen, hero); found != _chosen.end())
    _chosen.erase(found);
  else if (_chosen.size() < _mostHeroes)
    _chosen.push_back(hero);
  refresh();
}

void ClubArenaTeamMediator::refresh() {
  setText("main.count", std::to_string(_chosen.size()) + "/" + std::to_string(_mostHeroes));
  const ClubArenaThemeRow& theme = _system.getThemeConfig(_theme);
  std::string rule = text(theme.desc);
  // The choice is measured against the team that the same helper gives without a choice. This is
  // repeated after every tap, so the warning comes and goes with the selection.
  if (TeamRules(world()).isTooWeak(clubArenaTeam(world(), theme, _chosen), clubArenaTeam(world(), theme)))
    rule += " " + text("Team_Weak");
  setText("main.rule", rule);
  view()
      .child<TableView>("main.heroes")
      .show(
          _heroes.size(),
          [this](Node& cell, int row) {
            const std::string& id = _heroes[static_cast<std::size_t>(row) - 1];
            // The ids were read from this HeroList on opening, and a row needs its hero to be
            // still there.
            const Hero& hero = *world().get<HeroList>().getHeroById(id);
            auto& icon = cell.child<Cell>("icon");
            get<IconFactory>().show(icon, HeroIcon{id, hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                                    {.tips = false, .size = 96});
            // The icon itself takes no touches; choosing goes through the tap handler of the table
            // row.
            icon.setTouchable(false);
            icon.setChosen(std::ranges::find(_chosen, id) != _chosen.end());
            cell.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
          },
          true);
}

}  // namespace qel
