/*
 * Fetches a player of the fight and fills the parts that his popups share. showRuxPlayer sends the
 * request and opens one of two popups from its answer, with the player and a mark that says
 * whether he is the viewer. showPlayer and fillTeam then write such data into the nodes of the
 * popup.
 */
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

#include "common/AmountText.h"
#include "common/Number.h"
#include "engine/Action.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void showRuxPlayer(Actor& screen, const std::string& rid, bool final, bool today) {
  // `own` is worked out when the request is made and travels into the popup with the player, so
  // the popup needn't compare ids again.
  const auto show =
      screen.bind([&screen, final, own = rid == screen.world().get<Player>().getRid()](const RuxFightPlayer& player) {
        screen.popup(final ? kRuxFinalPlayInfoView : kRuxFristPlayInfoView, {player, own});
      });
  auto& system = screen.get<RuxFightSystem>();
  today ? system.requestTodayPlayerInfo(rid, show) : system.requestPlayerInfo(rid, show);
}

void RuxPlayInfoMediator::showPlayer(const ShowRuxPlayer& data) {
  // After a reset the shown data belongs to the past, so the popup tells the player and closes.
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) {
    showTip(text("RuxFight_Tips46"));
    close();
  });
  const RuxFightPlayer& player = data.ruxPlayer;
  const Player& own = world().get<Player>();
  setText("main.board.Text_name", data.isMe ? own.getNickName() : player.nickname);
  get<IconFactory>().showPlayer(child("main.board.head"), data.isMe ? own.getHeadId() : player.avatar,
                                data.isMe ? own.getHeadFrame() : player.avatarFrame);
  // The viewer counts as online whatever the answer says about him.
  const bool online = data.isMe || player.online == 1;
  child("main.board.online").setVisible(online);
  child("main.board.offline").setVisible(!online);
  setText("main.board.Text_win", std::to_string(player.wins));
  setText("main.board.Text_lose", std::to_string(player.loses));
}

void RuxPlayInfoMediator::fillTeam(Node& panel, const RuxTeam& team, bool areSubstitutes) {
  for (std::size_t i = 0; i < 3; ++i) {
    const std::string number = std::to_string(i + 1);
    Node* slot = panel.find("hero" + number);
    // A panel may have fewer than three places; the first one that is missing ends the loop.
    if (!slot) break;
    auto& cell = slot->child<Cell>("cell");
    const bool comes = i < team.heroes.size();
    cell.setVisible(comes);
    slot->child("icondi").setVisible(!comes);
    slot->child<Label>("icondi.Image_add").setText(areSubstitutes || team.win >= 0 ? "–" : "?");
    if (comes) {
      const RuxHero& hero = team.heroes[i];
      get<IconFactory>().show(cell, iconOf(hero), {.size = 76});
    }
    // `combats` can be shorter than `heroes`; a hero without a value there gets an empty text.
    panel.child<Label>("Text_combat_" + number)
        .setText(comes && i < team.combats.size() ? amountText(static_cast<std::int64_t>(floorFixed(team.combats[i])))
                                                  : "");
  }
  // Two separate tests, because a negative `win` means no result yet and must hide both marks.
  panel.child("Image_result").setVisible(team.win == 1);
  panel.child("lost").setVisible(team.win == 0);
}

}  // namespace qel
