/*
 * Lists the heroes that getHerosForTeam offers and asks the server to bring the chosen one. The
 * ids are read once on entry and keep their order, so a table row, counted from 1, leads back to
 * its id. The state of each hero is read from the team whenever a cell is filled, so a reload is
 * enough to show what teammates have taken meanwhile.
 */
#include "qel/gameplay/teambattle/view/TeamBattleHeroMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

void TeamBattleHeroMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  _list = team.getHerosForTeam();
  auto& table = view().child<TableView>("main.heroes");
  table.onTap("btn_choose", [this](int row) { onClickOnTeam(_list[static_cast<std::size_t>(row) - 1]); });
  table.show(_list.size(), [this, &team](Node& cell, int row) {
    const Hero& hero = *world().get<HeroList>().getHeroById(_list[static_cast<std::size_t>(row) - 1]);
    get<IconFactory>().show(cell.child<Cell>("icon"),
                            HeroIcon{hero.getId(), hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                            {.tips = false, .size = 76});
    cell.child<Label>("name").setText(text(hero.getConfig()["Name"].view()));
    cell.child<Sprite>("type").setPicture(Pictures::icon(hero.getType(), 24));
    cell.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
    const bool own = team.isOnTeamHero(hero.getId()), others = team.isOtherPlayerHero(hero.getId());
    // Heroes already on the team can't be chosen, whether the player or a teammate brings them.
    // The state label then says which of the two it is.
    cell.child("btn_choose").setVisible(!own && !others);
    cell.child<Label>("state").setText(own ? text("TeamBattle_OnTeam") : others ? text("TeamBattle_Taken") : "");
  });
}

void TeamBattleHeroMediator::onClickOnTeam(const std::string& hero) {
  // A teammate may have taken the hero after the cell was filled. The popup then stays open, and
  // the reload removes the outdated button.
  if (get<TeamBattleSystem>().getTeamBattle().isOtherPlayerHero(hero)) {
    showTip(text("TeamBattle_Tip17"));
    return view().child<TableView>("main.heroes").reload();
  }
  get<TeamBattleSystem>().ask(protocol::teambattle::kSelectHero, {hero}, bind([this](const Nothing&) { close(); }));
}

}  // namespace qel
