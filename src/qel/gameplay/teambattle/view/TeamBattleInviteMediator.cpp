/*
 * Fetches a list of possible partners and sends an invitation to one of them, or a call to the
 * whole world. _players holds the rows on display: show replaces it together with the table, and
 * taps look up the role id in it. While the popup is open, each player synchronization drops those
 * who have joined the team. Both kinds of invitation close the popup once they are answered.
 */
#include "qel/gameplay/teambattle/view/TeamBattleInviteMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

void TeamBattleInviteMediator::enterWithData() {
  // Set once for all rows. The player is looked up at the time of the tap, so the handler stays
  // right when the list shrinks. Rows count from 1.
  view().child<TableView>("main.players").onTap("btn_invite", [this](int row) {
    invite(_players.at(static_cast<std::size_t>(row) - 1)["rid"].text());
  });
  onTap("main.btn_world", [this] {
    get<TeamBattleSystem>().ask(protocol::teambattle::kWorldInvite, {}, bind([this](const Nothing&) {
                                  showTip(text("TeamBattle_Called"));
                                  close();
                                }));
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { removeNewMembers(); });
  // The text for an empty list must not show before the list has come.
  child("main.nobody").setVisible(false);
  get<TeamBattleSystem>().ask(protocol::teambattle::kInviteList, {},
                              bind([this](const protocol::teambattle::Partners& told) { show(told.players); }));
}

void TeamBattleInviteMediator::invite(const std::string& rid) {
  get<TeamBattleSystem>().ask(protocol::teambattle::kInvite, {rid}, bind([this](const Nothing&) {
                                showTip(text("TeamBattle_Asked"));
                                close();
                              }));
}

// Keeps the players for whom the team lookup gives an empty role id, which means that they aren't
// members. The table is filled again only if someone dropped out: with five listed and one joined,
// 4 < 5 leads to show.
void TeamBattleInviteMediator::removeNewMembers() {
  const TeamBattle team(world());
  Value left = Value::list();
  for (const Value& player : _players.items())
    if (team.getPlayerByRid(player["rid"].view()).rid.empty()) left.push(player);
  if (left.size() < _players.size()) show(left);
}

void TeamBattleInviteMediator::show(const Value& players) {
  // Must come before the table is shown, because the fill callback reads its rows from _players
  // and not from the argument.
  _players = players;
  child("main.nobody").setVisible(players.empty());
  auto& table = view().child<TableView>("main.players");
  const auto fill = [this, &table](Node& cell, int row) {
    const Value& player = _players.at(static_cast<std::size_t>(row) - 1);
    table.identify(cell, player["rid"].view());
    get<IconFactory>().showPlayer(cell.child("head"), player["headImg"].view(), player["headFrame"].view());
    cell.child<Label>("name").setText(player["nickname"].text());
    cell.child("paper").setVisible(player["paper"].boolean());
    cell.child<Label>("combat").setText(GameStyle::amountText(player["combat"].integer()));
  };
  table.show(players.size(), fill, true);
}

}  // namespace qel
