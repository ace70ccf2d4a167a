/*
 * Runs several popups of the tournament: a player's card with his teams, the notice about too few
 * heroes, the rewards of all boxes, and the fights worth watching. showRuxPlayer asks the system
 * for a player and opens one of two cards from the answer; both cards begin with the shared
 * showPlayer and then pass their teams to fillTeam. The other popups start in enterWithData and go
 * on by events, timers or server answers.
 */
#include <algorithm>
#include <cstdlib>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/ruxfight/view/RuxFightViews.h"

namespace qel {

void showRuxPlayer(Actor& screen, const std::string& rid, bool final, bool today) {
  // own is settled when the callback is built, before the request goes out; the answer brings just
  // the player.
  const auto show =
      screen.bind([&screen, final, own = rid == screen.world().get<Player>().getRid()](const RuxFightPlayer& player) {
        screen.popup(final ? kRuxFinalPlayInfoView : kRuxFristPlayInfoView, {player, own});
      });
  auto& system = screen.get<RuxFightSystem>();
  today ? system.requestTodayPlayerInfo(rid, show) : system.requestPlayerInfo(rid, show);
}

// --- somebody and his teams

void RuxPlayInfoMediator::showPlayer(const ShowRuxPlayer& data) {
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) {
    showTip(text("RuxFight_Tips46"));
    close();
  });
  const RuxFightPlayer& player = data.ruxPlayer;
  const Player& own = world().get<Player>();
  // On the player's own card, name, head and frame come from the local Player, while wins and
  // losses still come from the data passed in.
  setText("main.board.Text_name", data.isMe ? own.getNickName() : player.nickname);
  get<IconFactory>().showPlayer(child("main.board.head"), data.isMe ? own.getHeadId() : player.avatar,
                                data.isMe ? own.getHeadFrame() : player.avatarFrame);
  // The player counts as online on his own card, whatever the data says.
  const bool online = data.isMe || player.online == 1;
  child("main.board.online").setVisible(online);
  child("main.board.offline").setVisible(!online);
  setText("main.board.Text_win", std::to_string(player.wins));
  setText("main.board.Text_lose", std::to_string(player.loses));
}

void RuxPlayInfoMediator::fillTeam(Node& panel, const RuxTeam& team, bool waits) {
  for (std::size_t i = 0; i < 3; ++i) {
    const std::string number = std::to_string(i + 1);
    Node* slot = panel.find("hero" + number);
    if (!slot) return;
    auto& cell = slot->child<Cell>("cell");
    const bool comes = i < team.heroes.size();
    cell.setVisible(comes);
    slot->child("icondi").setVisible(!comes);
    // An empty place shows a dash if waits is set or the result is in (win 0 or more), and a
    // question mark while win is below 0.
    slot->child<Label>("icondi.Image_add").setText(waits || team.win >= 0 ? "–" : "?");
    if (comes) {
      const RuxHero& hero = team.heroes[i];
      get<IconFactory>().show(cell, iconOf(hero), {.size = 76});
    }
    // Heroes and combats are checked apart, so the lists may differ in length: with three heroes
    // and one combat value, texts 2 and 3 become empty.
    panel.child<Label>("Text_combat_" + number)
        .setText(i < team.combats.size() ? numberText(floorFixed(team.combats[i])) : "");
  }
  // A win of 1 shows the mark, 0 dims the panel to 170 of 255, and a negative value does neither.
  panel.child("Image_result").setVisible(team.win == 1);
  panel.setOpacity(team.win == 0 ? 170 : 255);
}

void RuxFightFinalPlayInfoMediator::enterWithData(const ShowRuxPlayer& data) {
  showPlayer(data);
  const std::map<int, RuxTeam> teams = data.ruxPlayer.getFinalTeam();
  // The keys 1 to 4 pick the strips. A missing key leaves its strip as it was, and number 4 alone
  // passes waits, so its gaps get dashes.
  for (const auto& [number, name] :
       {std::pair(1, "four"), std::pair(2, "half"), std::pair(3, "final"), std::pair(4, "substitute")})
    if (const auto team = teams.find(number); team != teams.end())
      fillTeam(child("main." + std::string(name)), team->second, number == 4);
}

void RuxFightFristPlayInfoMediator::enterWithData(const ShowRuxPlayer& data) {
  showPlayer(data);
  const std::map<int, RuxTeam> teams = data.ruxPlayer.getFirstTeam();
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round) {
    Node& panel = child("main.rounds.round_" + std::to_string(round));
    const auto team = teams.find(round);
    // A round without a team is filled as well, with an empty RuxTeam, so its panel shows
    // placeholders in place of heroes.
    fillTeam(panel, team == teams.end() ? RuxTeam() : team->second, false);
  }
}

// --- too few heroes

void RuxFightNoHeroMediator::enterWithData() {
  const Value& least = world().config().constant("RUX_ApplyLimit");
  child("main.text").setVisible(!least.isNull());
  if (!least.isNull()) setText("main.text", text("RuxFight_Tips50", Value::map({{"num", least}})));
  onTap("main.button", &RuxFightNoHeroMediator::findHeroes);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const auto&) { refresh(); });
  refresh();
}

void RuxFightNoHeroMediator::findHeroes() { push(kRecruitHeroView); }

void RuxFightNoHeroMediator::refresh() {
  const auto least = static_cast<std::size_t>(world().config().constant("RUX_ApplyLimit").integer());
  // This has to come before the size test: with a limit of 0 any count would be enough, and the
  // popup would close.
  if (!least) return;
  const std::vector<std::string> heroes = get<RuxFightSystem>().getOwnHeroIds();
  if (heroes.size() >= least) return close();
  for (std::size_t i = 0; i < 10; ++i) {
    auto& cell = view().child<Cell>("main.heroes.icon_" + std::to_string(i + 1));
    cell.setVisible(i < least);
    if (i >= heroes.size()) {
      get<IconFactory>().clear(cell);
      // The handlers are set anew at each refresh, so this one gives way to the empty one below
      // once the slot has a hero.
      onTap(cell, [this] { findHeroes(); });
      continue;
    }
    const Hero& hero = *world().get<HeroList>().getHeroById(heroes[i]);
    onTap(cell, [] {});
    get<IconFactory>().show(cell, HeroIcon{hero.getId(), hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                            {.size = 76});
  }
}

// --- all boxes at once

void RuxFightOnekeyMediator::enterWithData(const RuxBoxes& data) {
  // Rounds with no entry or no rewards are dropped here, so addRow needs no check for them. If
  // none is left, no row appears and the first tap beside the popup closes it.
  for (int round = 1; round <= RuxFightPlan::kLastRound; ++round)
    if (const auto found = data.serverData.find(std::to_string(round));
        found != data.serverData.end() && !found->second.empty())
      _rounds.emplace_back(round, found->second);
  onTap("main.button_ensure", [this] { close(); });
  addRow();
}

void RuxFightOnekeyMediator::addRow() {
  if (_shown >= _rounds.size()) return;
  // _shown goes up before the timer below copies it. _rounds gets no entries outside
  // enterWithData, so adding rows does not disturb these references.
  const auto& [round, rewards] = _rounds[_shown++];
  auto& list = view().child<ScrollView>("main.list_reward");
  Node& row = list.content().add(child("Panel_cell").clone());
  row.setVisible(true);
  row.child<Label>("title").setText(round <= RuxFightPlan::kFristMatchMaxRound
                                        ? text("ClubBoss_New_UI5", Value::map({{"num", round}}))
                                        : get<RuxFightSystem>().getFinalRoundText(round));
  get<IconFactory>().fill(row.child("goods"), rewards, {.size = 68});
  row.child("goods").setOpacity(0).run(fadeIn(0.2f));
  // range() is read when this runs, not while the row is still being filled.
  after(0, [&list] { list.scrollTo(list.range(), true); });
  constexpr float kNext = 0.5f;
  after(kNext, [this, number = _shown] {
    // A timer goes on only if no row came after its own. After the last row the count still
    // matches, and the first line of addRow ends the chain.
    if (number == _shown) addRow();
  });
}

/// The first tap beside it shows all that is left.
void RuxFightOnekeyMediator::onTouchMaskLayer() {
  if (_shown >= _rounds.size()) return close();
  while (_shown < _rounds.size()) addRow();
}

// --- last night

void RuxFightReportMediator::enterWithData() {
  auto& list = view().child<TableView>("main.list");
  list.onTap("btn_watch", [this](int row) {
    // Rows count from 1 and the vector from 0, so row 1 is entry 0.
    const RuxHighlight& one = _system.getRuxFightReport().getWonderfulReport()[static_cast<std::size_t>(row - 1)];
    _system.requestWatchTourVsShow({.reportId = one.reportId, .index = one.index}, true);
  });
  // Hidden until the answer comes, as nobody knows before then whether the list is empty.
  child("main.empty").setVisible(false);
  _system.requestTourVsShow(bind([this] { refresh(); }), true);
}

void RuxFightReportMediator::refresh() {
  const std::vector<RuxHighlight>& fights = _system.getRuxFightReport().getWonderfulReport();
  child("main.empty").setVisible(fights.empty());
  view().child<TableView>("main.list").show(fights.size(), [this, &fights](Node& cell, int row) {
    const RuxHighlight& one = fights[static_cast<std::size_t>(row - 1)];
    cell.child<Label>("round").setText(_system.getFinalRoundText(one.round));
    cell.child<Label>("winner").setText(one.winner);
    cell.child<Label>("loser").setText(one.loser);
    // The mark is looked up by the fight's own index, not by its row.
    cell.child("new").setVisible(!_system.isWdReportWatched(one.index));
  });
}

}  // namespace qel
