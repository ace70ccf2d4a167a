/*
 * Shows the player's rounds in a table, each row with his side, the rival's side and the state
 * between them. Taps and fills get a row index, which roundOf turns into a round; teams and rivals
 * are then read from the system by that round. fillCell draws both sides and leaves the rest to
 * fillBattleCell or fillFinishedCell, as isBattleCell decides. A timer refreshes the first row
 * each second while it is a battle row, and refreshView shows the whole list again.
 */
#include "qel/gameplay/ruxfight/view/RuxFightTeamMediator.h"

#include <algorithm>

#include "common/AmountText.h"
#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

void RuxFightTeamMediator::setupView() {
  auto& table = view().child<TableView>("main.list");
  table.onTap("btn_play", [this](int index) { onClickPlay(index); });
  table.onTap("btn_share", [this](int index) {
    // A new day clears the rounds before the list on the screen is gone.
    if (const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(roundOf(index)))
      showChatShare(*this, MessageType::kReport,
                    Value::map({{"reportId", rival->reportKey}, {"gameEnv", GameEnvType::kRux}}));
  });
  table.onTap("btn_strong", [this](int index) {
    const RuxTeam* team = _system.getRuxFight().getTeam(roundOf(index));
    // The view opens even without a team or heroes; the id is then empty.
    push(kStrengthenView, {.id = team && !team->heroes.empty() ? team->heroes.front().id : std::string()});
  });
  table.onTap("middle.box", [this](int index) {
    const int round = roundOf(index);
    const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
    // Just a positive state can be claimed; 0, a negative state or a round without a rival gets
    // the tip.
    if (rival && rival->rewardState > 0) return _system.requestRoundBoxReward(round);
    showTip(text("RuxFight_Tips52"));
  });
  table.onTap("myInfo", [this](int index) { onClickPlayer(index, true); });
  table.onTap("rivalInfo", [this](int index) { onClickPlayer(index, false); });
  every(1, [this] { tick(); });
  refreshView();
}

int RuxFightTeamMediator::roundOf(int index) const {
  // The newest round is on top: of 5 rounds, row 1 gives 5 and row 5 gives 1. The lower bound
  // covers a row still on the screen after the rounds were cleared, where 0 - 1 + 1 would give
  // round 0.
  return std::max(_system.getRuxFight().getMyAllRound() - index + 1, 1);
}

bool RuxFightTeamMediator::isBattleCell(int index) const {
  const RuxFight& evening = _system.getRuxFight();
  // Rows further down hold older rounds, so they are over. The first row is over as well once the
  // evening or the player's own part in it has ended.
  return index == 1 && evening.getRound() != RuxFightPlan::kOver && evening.getMyStatus() != RuxMyStatus::kGameOver;
}

void RuxFightTeamMediator::refreshView() {
  const int rounds = _system.getRuxFight().getMyAllRound();
  child("main.empty").setVisible(rounds == 0);
  view()
      .child<TableView>("main.list")
      .show(
          static_cast<std::size_t>(rounds), [this](Node& cell, int index) { fillCell(cell, index); }, true);
}

void RuxFightTeamMediator::tick() {
  // Only the first row can hold a countdown, and with no rounds there is no row to refresh.
  if (isBattleCell(1) && _system.getRuxFight().getMyAllRound() > 0) view().child<TableView>("main.list").refresh(1);
}

void RuxFightTeamMediator::fillCell(Node& cell, int index) {
  const RuxFight& evening = _system.getRuxFight();
  const int round = roundOf(index);
  const Player& player = world().get<Player>();
  const RuxTeam* team = evening.getTeam(round);
  // If there is no team, an empty one takes its place, so the call below needs no null checks.
  const RuxTeam own = team ? *team : RuxTeam();
  fillSide(cell.child("myInfo"), player.getNickName(), player.getLevel(), own.heroes, own.combats, own.win);
  const RuxRival* rival = evening.getRivalInfoByRound(round);
  // A rival entry can exist without an id; it is then drawn as unknown, just like a missing one.
  const bool met = rival && !rival->rivalRid.empty();
  // The rival's result mirrors the stored one: 1 becomes 0 and 0 becomes 1. A negative result is
  // undecided and is passed on as -1.
  fillSide(cell.child("rivalInfo"), met ? rival->rival.nickname : "???", met ? rival->rival.level : 0,
           met ? rival->rival.heroes : std::vector<RuxHero>(), met ? rival->rival.combats : std::vector<double>(),
           !met || rival->result < 0 ? -1 : 1 - rival->result);
  cell.child<Label>("middle.Text_round").setText(_system.getRoundText(round));
  isBattleCell(index) ? fillBattleCell(cell, round) : fillFinishedCell(cell, round);
}

void RuxFightTeamMediator::fillSide(Node& side, const std::string& name, int level, const std::vector<RuxHero>& heroes,
                                    const std::vector<double>& combats, int result) {
  side.child<Label>("nick").setText(name);
  side.child<Label>("level").setText(level > 0 ? text("RuxFight_Level", Value::map({{"level", level}})) : "");
  for (std::size_t i = 0; i < 3; ++i) {
    auto& hero = side.child<Cell>("heroes.hero" + std::to_string(i + 1));
    // At least one place stays visible, so a side without heroes shows one cleared cell.
    hero.setVisible(i < std::max<std::size_t>(heroes.size(), 1));
    if (i < heroes.size())
      get<IconFactory>().show(hero, iconOf(heroes[i]), {.tips = false, .size = 64});
    else
      get<IconFactory>().clear(hero);
    hero.setGray(result == 0);
  }
  // The number below is the first combat value alone, so it is shown just for a side with a single
  // hero.
  side.child("combat").setVisible(heroes.size() == 1 && !combats.empty());
  if (!combats.empty())
    side.child<Label>("combat.num").setText(amountText(static_cast<std::int64_t>(floorFixed(combats.front()))));
  side.child("won").setVisible(result == 1);
}

/// Fills the row of the round that comes or is on.
void RuxFightTeamMediator::fillBattleCell(Node& cell, int round) {
  // This flag switches the row: before the fight it shows the versus picture and the time left,
  // during the fight the play button.
  const bool fighting = _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  cell.child("middle.box").setVisible(false);
  cell.child("middle.Image_vs").setVisible(!fighting);
  cell.child("middle.fighting").setVisible(fighting);
  cell.child<Label>("middle.Text_time")
      .setText(fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  cell.child("btn_play").setVisible(fighting);
  cell.child("btn_share").setVisible(false);
  cell.child("btn_strong").setVisible(!fighting && round <= RuxFightPlan::kFristMatchMaxRound);
  const bool danger = !fighting && _system.isDangerous();
  cell.child("danger").setVisible(danger);
  if (danger) cell.child<Label>("danger").setText(text("RuxFight_Danger"));
}

void RuxFightTeamMediator::fillFinishedCell(Node& cell, int round) {
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  // The state picks the box: 0 means none, 1 silver, and other values gold. A negative one is also
  // grey and faint, at 120 of 255, and a tap on it claims nothing.
  const int box = rival ? rival->rewardState : 0;
  cell.child("middle.box").setVisible(box != 0);
  if (box != 0)
    cell.child<Sprite>("middle.box.icon").setPicture(Pictures::icon(box == 1 ? "chestSilver" : "chestGold", 52));
  cell.child("middle.box").setGray(box < 0).setOpacity(box < 0 ? 120 : 255);
  cell.child("middle.Image_vs").setVisible(box == 0);
  cell.child("middle.fighting").setVisible(false);
  cell.child<Label>("middle.Text_time").setText("");
  cell.child("btn_play").setVisible(rival != nullptr);
  cell.child("btn_share").setVisible(rival && !rival->reportKey.empty());
  // The row may have been the battle row before, so the parts that only fillBattleCell turns on
  // are turned off here.
  cell.child("btn_strong").setVisible(false);
  cell.child("danger").setVisible(false);
}

/// True when the round had no fight to watch; a tip then says why.
bool RuxFightTeamMediator::hasNoBattle(int round) {
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  const RuxTeam* team = _system.getRuxFight().getTeam(round);
  const bool own = team && !team->heroes.empty(), other = rival && !rival->rival.heroes.empty();
  const char* tip = nullptr;
  // The order of the tests picks the tip: a missing rival comes first, then two empty teams, then
  // one. If the player has heroes and a known rival has none, the third test gives
  // RuxFight_Tips55. A false result therefore also means that the rival entry exists, and
  // onClickPlay relies on this.
  if (!rival || rival->rivalRid.empty())
    tip = "RuxFight_Tips58";
  else if (!own && !other)
    tip = "RuxFight_Tips57";
  else if (!other)
    tip = "RuxFight_Tips55";
  else if (!own)
    tip = "RuxFight_Tips56";
  if (tip) showTip(text(tip));
  return tip;
}

void RuxFightTeamMediator::onClickPlay(int index) {
  if (!mayFight(client())) return;
  const int round = roundOf(index);
  if (hasNoBattle(round)) return;
  // The pointer needs no check here, since hasNoBattle has already turned away a round without a
  // rival.
  const std::string& report = _system.getRuxFight().getRivalInfoByRound(round)->reportKey;
  // The fight has begun, but the server has not told of it yet.
  if (report.empty()) return showTip(text("Item_PleaseWait"));
  _system.requestBattleRecord({.reportId = report, .viewType = RuxViewType::kMyMatch});
}

void RuxFightTeamMediator::onClickPlayer(int index, bool isMe) {
  const int round = roundOf(index);
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  // A rival who is not known yet gives an empty id, and then no card opens. Otherwise the round
  // decides between the card of the first rounds and that of the finals.
  const std::string rid = isMe ? world().get<Player>().getRid() : rival ? rival->rivalRid : std::string();
  if (!rid.empty()) showRuxPlayer(*this, rid, round > RuxFightPlan::kFristMatchMaxRound, true);
}

}  // namespace qel
