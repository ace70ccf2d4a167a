/*
 * Lets the player pick a hero and a buff for his team, invite others, open one of the boxes at the
 * end, and collect rewards for heroes met. The views fill themselves from the TeamBattle model, or
 * from an answer of the server in the case of the invitations, and turn taps into requests through
 * TeamBattleSystem. The choices of hero and buff close their popup when the answer arrives. The
 * boxes and the collection wait for EVT_PLAYER_SYNCHRONIZED instead and draw themselves again from
 * the changed model.
 */
#include "qel/gameplay/teambattle/view/TeamBattlePopups.h"

#include <algorithm>
#include <array>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

using namespace protocol::teambattle;

// --- the hero

void TeamBattleHeroMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // The list is taken once and keeps its order while the popup is open, so a row always means the
  // same hero. The table counts rows from 1, hence the - 1 wherever a row is looked up.
  _list = team.getHerosForTeam();
  auto& table = view().child<TableView>("main.heroes");
  table.onTap("btn_choose", [this](int row) { onClickOnTeam(_list[static_cast<std::size_t>(row) - 1]); });
  table.show(_list.size(), [this, &team](Node& cell, int row) {
    const Hero& hero = *world().get<HeroList>().getHeroById(_list[static_cast<std::size_t>(row) - 1]);
    get<IconFactory>().show(cell.child<Cell>("icon"),
                            HeroIcon{hero.getId(), hero.getQuality(), hero.getLevel(), hero.getStar()},
                            {.tips = false, .size = 76});
    cell.child<Label>("name").setText(text(hero.getConfig()["Name"].view()));
    cell.child<Sprite>("type").setPicture(Pictures::icon(hero.getType(), 24));
    cell.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
    // Read from the model whenever a row is drawn, so a reload is enough to show that a teammate
    // has taken a hero meanwhile.
    const bool own = team.isOnTeamHero(hero.getId()), others = team.isOtherPlayerHero(hero.getId());
    cell.child("btn_choose").setVisible(!own && !others);
    cell.child<Label>("state").setText(own ? text("TeamBattle_OnTeam") : others ? text("TeamBattle_Taken") : "");
  });
}

void TeamBattleHeroMediator::onClickOnTeam(const std::string& hero) {
  // A teammate may have taken this hero after the row was drawn. The reload then hides the button
  // and marks the row as taken.
  if (get<TeamBattleSystem>().getTeamBattle().isOtherPlayerHero(hero)) {
    showTip(text("TeamBattle_Tip17"));
    return view().child<TableView>("main.heroes").reload();
  }
  // The popup closes in the callback, not right after the request is sent.
  get<TeamBattleSystem>().ask(kSelectHero, Value::map({{"heroId", hero}}), bind([this](const Value&) { close(); }));
}

// --- the gift

void TeamBattleBuffMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  _buffIds = team.getSortBuffs();
  for (std::size_t i = 0; i < _buffIds.size(); ++i) {
    Node& cell = child("main.buffs").add(child("buff").clone());
    const Value& skill = world().config().getRecordById("Skill", _buffIds[i]);
    cell.setVisible(true).setName(_buffIds[i]);
    cell.child<Label>("title").setText(text(skill["Name"].view()));
    cell.child<Label>("desc").setText(text(skill["Desc"].view()));
    cell.child<Cell>("icon").setPicture(Pictures::icon(skill["Icon"].view(), 44));
    cell.child<Cell>("icon").setQuality(4);
    onTap(cell, [this, i] { onClickSelect(i); });
    // Starts with the buff the player already has; without a match the index keeps its initial
    // value.
    if (_buffIds[i] == team.own().buffId) _curSelectIndex = i;
  }
  onTap("main.btn_ok", [this] {
    // The index is read when the button is tapped, so it is the latest choice that gets sent.
    get<TeamBattleSystem>().ask(kSelectBuff, Value::map({{"buffId", _buffIds[_curSelectIndex]}}),
                                bind([this](const Value&) { close(); }));
  });
  refresh();
}

void TeamBattleBuffMediator::onClickSelect(std::size_t index) {
  // Asked again at the tap, because the dimming may be older than a teammate's choice. The earlier
  // selection stays as it was.
  if (get<TeamBattleSystem>().getTeamBattle().isOtherPlayerBuff(_buffIds[index]))
    return showTip(text("TeamBattle_Tip6"));
  _curSelectIndex = index;
  refresh();
}

void TeamBattleBuffMediator::refresh() {
  const auto& cells = child("main.buffs").children();
  // Cells and ids share their index: enterWithData adds one cell per id in the same order, and
  // nothing else may be added to this node. Buffs taken by others are dimmed to 110 of 255.
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->child<Cell>("icon").setChosen(i == _curSelectIndex);
    cells[i]->setOpacity(get<TeamBattleSystem>().getTeamBattle().isOtherPlayerBuff(_buffIds[i]) ? 110 : 255);
  }
}

// --- company

void TeamBattleInviteMediator::enterWithData() {
  auto& table = view().child<TableView>("main.players");
  table.onTap("btn_invite", [this](int row) {
    const Value rid = _players.at(static_cast<std::size_t>(row) - 1)["rid"];
    get<TeamBattleSystem>().ask(kInvite, Value::map({{"rid", rid}}), bind([this](const Value&) {
                                  showTip(text("TeamBattle_Asked"));
                                  close();
                                }));
  });
  onTap("main.btn_world", [this] {
    // Unlike an invitation to a single player, the call to everybody leaves the popup open.
    get<TeamBattleSystem>().ask(kWorldInvite, Value::map(),
                                [this](const Value&) { showTip(text("TeamBattle_Called")); });
  });
  // Draws the empty state first, so the note that nobody is there shows until the list arrives and
  // show runs a second time.
  show(Value::list());
  get<TeamBattleSystem>().ask(kInviteList, Value::map(), bind([this](const Value& data) { show(data["players"]); }));
}

void TeamBattleInviteMediator::show(const Value& players) {
  // Stored before the table is shown, since both the drawing of a row and the tap on its button
  // look the player up in _players.
  _players = players;
  child("main.nobody").setVisible(players.empty());
  view().child<TableView>("main.players").show(players.size(), [this](Node& cell, int row) {
    const Value& player = _players.at(static_cast<std::size_t>(row) - 1);
    get<IconFactory>().showPlayer(cell.child("head"), player["headImg"].view(), player["headFrame"].view());
    cell.child<Label>("name").setText(player["nickname"].text());
    cell.child("paper").setVisible(player["paper"].boolean());
    cell.child<Label>("combat").setText(GameStyle::amountText(player["combat"].integer()));
  });
}

// --- the boxes

namespace {
// Chosen by the number of the box, not by its place on the screen, so a box keeps its colour
// wherever the shuffle puts it.
constexpr std::array kJacks = {"jackRed", "jackTeal", "jackViolet", "jackBlue"};
}

void TeamBattleDoneMediator::enterWithData() {
  _order = {1, 2, 3, 4};
  // Swaps each position with a drawn one, counted from 1 to 4: a first draw of 3 turns 1, 2, 3, 4
  // into 3, 2, 1, 4. As there are only swaps, each number stays in the list exactly once.
  for (int& box : _order) std::swap(box, _order[static_cast<std::size_t>(world().random().random(4)) - 1]);
  for (std::size_t place = 0; place < _order.size(); ++place) {
    Node& box = child("main.place" + std::to_string(place + 1)).add(child("box").clone());
    // The name holds the number of the box, while its parent holds the place. refresh finds the
    // box by this name, and the tap passes on the same number, so the shuffle never reaches the
    // server.
    box.setVisible(true).setName("box" + std::to_string(_order[place]));
    onTap(box, [this, index = _order[place]] { onClickBox(index); });
  }
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleDoneMediator::refresh);
  onTap("btn_leave", [this] { close(); });
  refresh();
}

void TeamBattleDoneMediator::refresh() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  for (const int index : _order) {
    Node& box = child("box" + std::to_string(index));
    const TeamBattleBox info = team.getTeamBoxGetInfo(index);
    // A box counts as open as soon as the model names a player for it.
    const bool open = !info.rid.empty();
    const std::string jack = kJacks[static_cast<std::size_t>(index) - 1];
    box.child<Cutout>("jack").setCutout(open ? jack + "Open" : jack);
    for (const char* part : {"spring", "head", "reward", "who"}) box.child(part).setVisible(open);
    box.child("light").setVisible(!open);
    // The portrait doubles as the mark that this box is already filled. Every synchronization
    // comes through here, and without the test another portrait would be added on top each time.
    if (!open || box.child("head").children().size() > 0) continue;
    box.child("head").add(makePortrait(info.heroId, 104)).setPosition(52, 52);
    const Rewards rewards = world().get<RewardSystem>().getContent(info.reward);
    if (!rewards.empty()) get<IconFactory>().show(box.child<Cell>("reward"), rewards.front(), {.size = 78});
    box.child<Label>("who.name").setText(info.nickname);
    const bool own = info.rid == world().get<Player>().getRid();
    if (own) box.child<Label>("who.name").setColor(Color::hex(0xFFA132));
  }
  setText("tips.what", text(team.hasOpenBox() ? "TeamBattle_UI44" : "TeamBattle_UI39"));
  child("btn_leave").setVisible(team.hasOpenBox());
}

void TeamBattleDoneMediator::onClickBox(int index) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  const TeamBattleBox info = team.getTeamBoxGetInfo(index);
  // The order decides which tip is shown. If the player has opened box 2 and a teammate box 1, a
  // tap on 1 gives Tip18, while 2 and a still closed 3 both give Tip22.
  if (!info.rid.empty() && info.rid != world().get<Player>().getRid()) return showTip(text("TeamBattle_Tip18"));
  if (team.hasOpenBox()) return showTip(text("TeamBattle_Tip22"));
  // Nothing is drawn here; the box opens in refresh once the synchronized data names its owner.
  get<TeamBattleSystem>().claim(kOpenTeamBox, Value::map({{"index", index}}));
}

void TeamBattleDoneMediator::onTouchMaskLayer() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // While the team is done and the player's own box still waits, a touch beside the popup does
  // nothing. If the team is no longer done, the popup can be closed without a box.
  if (team.hasOpenBox() || !team.isDone()) close();
}

// --- the heroes met

void TeamBattleCollectMediator::enterWithData() {
  showTopInfo(*this, text("TeamBattle_Collect12"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  TabBtnWidget::Data tabs{.btnDatas = {}, .onClickTab = [this](int tab) {
                            // refresh reads _tab, so the tab has to be stored first.
                            _tab = tab;
                            refresh();
                          }};
  for (int tab = 1; tab <= 3; ++tab) {
    // Kept by the tab as its red point test and called after this loop, so the tab number is
    // captured by value.
    const auto toGet = [this, tab] {
      const auto entries = page(tab);
      return std::any_of(entries.begin(), entries.end(), [](const TeamBattleCollect& entry) {
        return entry.getStatus() == TeamBattleCollect::Status::kFinishNotGet;
      });
    };
    constexpr std::array kTypes = {HeroType::kTank, HeroType::kDPS, HeroType::kGank};
    const std::string type(kTypes[static_cast<std::size_t>(tab) - 1]);
    tabs.btnDatas.push_back(
        {.tabText = text("TeamBattle_Role_" + type), .picture = type, .lock = {}, .redPointFunc = toGet});
    if (tabs.selected == 1 && toGet()) tabs.selected = tab;
  }
  bindWidget<TabBtnWidget>("tab_panel", std::move(tabs));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleCollectMediator::refresh);
}

std::vector<TeamBattleCollect> TeamBattleCollectMediator::page(int tab) const {
  // The order must match the tabs built in enterWithData: 1 is tank, 2 is DPS, 3 is gank. The red
  // points and the list both go through this method, so they agree on what belongs to a tab.
  constexpr std::array kTypes = {HeroType::kTank, HeroType::kDPS, HeroType::kGank};
  std::vector<TeamBattleCollect> entries;
  for (const TeamBattleCollect& entry : get<TeamBattleSystem>().getTeamBattle().getCollects())
    if (world().config().getDataByNameIdAndKey("HeroBase", entry.getHeroId(), "Type").view() ==
        kTypes[static_cast<std::size_t>(tab) - 1])
      entries.push_back(entry);
  return entries;
}

void TeamBattleCollectMediator::refresh() {
  Node& heroes = child("main.heroes");
  // Built from nothing each time, which also drops the tap handler and red point of an entry that
  // has been claimed since.
  heroes.removeChildren();
  for (const TeamBattleCollect& entry : page(_tab)) {
    Node& cell = heroes.add(child("hero").clone());
    cell.setVisible(true).setName(entry.getId());
    fill(cell, entry);
  }
  refreshRedPoints();
}

void TeamBattleCollectMediator::fill(Node& cell, const TeamBattleCollect& entry) {
  using Status = TeamBattleCollect::Status;
  const Status status = entry.getStatus();
  const Value& hero = world().config().getRecordById("HeroBase", entry.getHeroId());
  Node& head = cell.child("head").add(makePortrait(entry.getHeroId(), 74));
  head.setPosition(37, 37);
  // A hero not met yet shows as a black shape.
  if (entry.getCount() == 0) head.setColor(Color::hex(0x000000));
  cell.child<Label>("who").setText(text(hero["Name"].view()));
  // Never more than the target: 7 of 5 is shown as 5 of 5, with a bar of 100 percent. The max
  // below keeps a target of 0 from dividing by zero; the bar then stands at 0.
  const int count = std::min(entry.getCount(), entry.getTarget());
  cell.child<Bar>("bar").setPercent(100 * static_cast<float>(count) /
                                    static_cast<float>(std::max(entry.getTarget(), 1)));
  const Value numbers = Value::map({{"num1", count}, {"num2", entry.getTarget()}});
  // The timestamp is divided by 1000 to get seconds. The date is made for every entry but shown
  // only for one that is done.
  const std::string date = TimeUtil::localDate("%d.%m.%Y", entry.getCompleteTs() / 1000);
  cell.child<Label>("what").setText(status == Status::kDone ? text("TeamBattle_Collect10", Value::map({{"date", date}}))
                                                            : text("TeamBattle_Collect13", numbers));
  cell.child("reward").setVisible(status != Status::kDone);
  const Rewards rewards = world().get<RewardSystem>().getContent(entry.getProgressReward());
  if (!rewards.empty())
    get<IconFactory>().show(cell.child<Cell>("reward"), rewards.front(), {.tips = false, .size = 52});
  // From here on it concerns only entries whose reward waits to be claimed; the others get neither
  // a red point nor a tap.
  if (status != Status::kFinishNotGet) return;
  // A constant is enough, because the cell is thrown away and judged anew at the next refresh.
  redPoint(cell, [] { return true; });
  // The id is copied, as entry belongs to the temporary list that refresh walks through and is
  // gone by the time of the tap.
  onTap(cell, [this, id = entry.getId()] {
    get<TeamBattleSystem>().claim(kGetCollectReward, Value::map({{"id", id}}));
  });
}

}  // namespace qel
