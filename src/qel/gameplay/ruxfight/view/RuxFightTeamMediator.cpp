#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/GameConfigs.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/ruxfight/view/RuxFightViews.h"

namespace qel {

void RuxFightTeamMediator::setupView() {
  auto& table = view().child<TableView>("main.list");
  table.onTap("btn_play", [this](int index) { onClickPlay(index); });
  table.onTap("btn_share", [this](int index) {
    showChatShare(*this, MessageType::kReport,
                  Value::map({{"reportId", _system.getRuxFight().getRivalInfoByRound(roundOf(index))->reportKey},
                              {"gameEnv", GameEnvType::kRux}}));
  });
  table.onTap("btn_strong", [this](int index) {
    const RuxTeam* team = _system.getRuxFight().getTeam(roundOf(index));
    push(kStrengthenView, {.id = team && !team->heroes.empty() ? team->heroes.front().id : std::string()});
  });
  table.onTap("middle.box", [this](int index) {
    const int round = roundOf(index);
    const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
    if (rival && rival->rewardState > 0) return _system.requestRoundBoxReward(round);
    showTip(text("RuxFight_Tips52"));
  });
  table.onTap("myInfo", [this](int index) { onClickPlayer(index, true); });
  table.onTap("rivalInfo", [this](int index) { onClickPlayer(index, false); });
  every(1, [this] { tick(); });
  refreshView();
}

int RuxFightTeamMediator::roundOf(int index) const {
  return std::max(_system.getRuxFight().getMyAllRound() - index + 1, 1);
}

bool RuxFightTeamMediator::isBattleCell(int index) const {
  const RuxFight& evening = _system.getRuxFight();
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
  if (isBattleCell(1) && _system.getRuxFight().getMyAllRound() > 0) view().child<TableView>("main.list").refresh(1);
}

void RuxFightTeamMediator::fillCell(Node& cell, int index) {
  const RuxFight& evening = _system.getRuxFight();
  const int round = roundOf(index);
  const Player& player = world().get<Player>();
  const RuxTeam* team = evening.getTeam(round);
  const RuxTeam own = team ? *team : RuxTeam();
  fillSide(cell.child("myInfo"), player.getNickName(), player.getLevel(), own.heroes, own.combats, own.win);
  const RuxRival* rival = evening.getRivalInfoByRound(round);
  const bool met = rival && !rival->rivalRid.empty();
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
    hero.setVisible(i < std::max<std::size_t>(heroes.size(), 1));
    if (i < heroes.size())
      get<IconFactory>().show(hero, iconOf(heroes[i]), {.tips = false, .size = 64});
    else
      get<IconFactory>().clear(hero);
    hero.setGray(result == 0);
  }
  side.child("combat").setVisible(heroes.size() == 1 && !combats.empty());
  if (!combats.empty()) side.child<Label>("combat.num").setText(numberText(floorFixed(combats.front())));
  side.child("won").setVisible(result == 1);
}

/// The round that comes, or is on.
void RuxFightTeamMediator::fillBattleCell(Node& cell, int round) {
  const bool fighting = _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  cell.child("middle.box").setVisible(false);
  cell.child("middle.Image_vs").setVisible(!fighting);
  cell.child("middle.fighting").setVisible(fighting);
  cell.child<Label>("middle.Text_time")
      .setText(fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  cell.child("btn_play").setVisible(fighting);
  cell.child("btn_share").setVisible(false);
  cell.child("btn_strong").setVisible(!fighting && round <= RuxFightPlan::kFristMatchMaxRound);
  cell.child("danger").setVisible(!fighting && _system.isDangerous());
}

void RuxFightTeamMediator::fillFinishedCell(Node& cell, int round) {
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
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
  cell.child("btn_strong").setVisible(false);
  cell.child("danger").setVisible(false);
}

/// Says why there is nothing to watch.
bool RuxFightTeamMediator::hasNoBattle(int round) {
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  const RuxTeam* team = _system.getRuxFight().getTeam(round);
  const bool own = team && !team->heroes.empty(), other = rival && !rival->rival.heroes.empty();
  const char* tip = nullptr;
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
  if (const auto& configs = world().get<GameConfigs>(); configs.has("forbiddenBattle"))
    return showTip(configs["forbiddenBattleTips"].text());
  const int round = roundOf(index);
  if (hasNoBattle(round)) return;
  const std::string& report = _system.getRuxFight().getRivalInfoByRound(round)->reportKey;
  if (report.empty()) return showTip(text("Item_PleaseWait"));  // it has begun, but nobody has told of it yet
  _system.requestBattleRecord({.reportId = report, .viewType = RuxViewType::kMyMatch});
}

void RuxFightTeamMediator::onClickPlayer(int index, bool isMe) {
  const int round = roundOf(index);
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  const std::string rid = isMe ? world().get<Player>().getRid() : rival ? rival->rivalRid : std::string();
  if (!rid.empty()) showRuxPlayer(*this, rid, round > RuxFightPlan::kFristMatchMaxRound, true);
}

// --- who fights when

void RuxFightEmbattleMediator::enterWithData(const ArrangeRux& data) {
  _round = std::clamp(data.round ? data.round : firstOpen(), 1, static_cast<int>(RuxFightPlan::kOver));
  mapEvent(EVT_RUXFIGHT_TEAMUP_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_UPDATEMATCH_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) { close(); });
  onTap("main.btn_auto", [this] { _system.requestAutoTeamUp(); });
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round)
    onTap("main.firsts.round_" + std::to_string(round), [this, round] { choose(round, 0); });
  for (int round = 11; round <= RuxFightPlan::kOver; ++round)
    for (int place = 0; place < 3; ++place)
      onTap("main.finals.team_" + std::to_string(round) + ".place_" + std::to_string(place + 1),
            [this, round, place] { choose(round, place); });
  every(1, [this] { showRounds(); });
  refresh();
}

/// Rounds before this one are over, or on their way to the stage.
int RuxFightEmbattleMediator::firstOpen() const {
  const int round = std::max(_system.getRuxFight().getRound(), 1);
  const RuxTimeStatus status = _system.getCurRoundTimeStatus();
  return round + (status == RuxTimeStatus::kPreNoEmbattle || status == RuxTimeStatus::kFighting ? 1 : 0);
}

std::vector<std::string> RuxFightEmbattleMediator::heroesOf(int round) const {
  std::vector<std::string> heroes;
  if (const RuxTeam* team = _system.getRuxFight().getTeam(round))
    for (const RuxHero& hero : team->heroes) heroes.push_back(hero.id);
  return heroes;
}

/// In how many other rounds of the same kind somebody plays.
int RuxFightEmbattleMediator::fought(const std::string& id, int round) const {
  constexpr int kFirst = RuxFightPlan::kFristMatchMaxRound;
  const bool final = round > kFirst;
  int times = 0;
  for (int other = final ? kFirst + 1 : 1; other <= (final ? int(RuxFightPlan::kLastRound) : kFirst); ++other) {
    const std::vector<std::string> heroes = heroesOf(other);
    times += other != round && std::find(heroes.begin(), heroes.end(), id) != heroes.end();
  }
  return times;
}

void RuxFightEmbattleMediator::choose(int round, int place) {
  if (round < firstOpen()) return showTip(text("20307"));
  _round = round, _place = place;
  refresh();
}

void RuxFightEmbattleMediator::refresh() {
  _round = std::max(_round, std::min(firstOpen(), static_cast<int>(RuxFightPlan::kOver)));
  showRounds();
  showHeroes();
}

void RuxFightEmbattleMediator::showRounds() {
  const int open = firstOpen();
  const auto show = [&](const std::string& path, int round, std::size_t place) {
    auto& cell = view().child<Cell>(path);
    const RuxTeam* team = _system.getRuxFight().getTeam(round);
    if (team && place < team->heroes.size()) {
      const RuxHero& hero = team->heroes[place];
      get<IconFactory>().show(cell, iconOf(hero), {.tips = false, .size = 66});
    } else {
      get<IconFactory>().clear(cell);
    }
    cell.setGray(round < open).setOpacity(round < open ? 140 : 255);
    cell.setChosen(round == _round && static_cast<int>(place) == _place);
  };
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round)
    show("main.firsts.round_" + std::to_string(round), round, 0);
  for (int round = 11; round <= RuxFightPlan::kOver; ++round)
    for (int place = 0; place < 3; ++place)
      show("main.finals.team_" + std::to_string(round) + ".place_" + std::to_string(place + 1), round,
           static_cast<std::size_t>(place));
}

void RuxFightEmbattleMediator::showHeroes() {
  const std::vector<std::string> all = _system.getOwnHeroIds(), now = heroesOf(_round);
  auto& table = view().child<TableView>("main.heroes");
  table.onTap("", [this](int row) { onClickHero(_system.getOwnHeroIds()[static_cast<std::size_t>(row - 1)]); });
  table.show(
      all.size(),
      [this, all, now](Node& node, int row) {
        const std::string& id = all[static_cast<std::size_t>(row - 1)];
        const Hero& hero = *world().get<HeroList>().getHeroById(id);
        node.setName(id);
        auto& cell = node.child<Cell>("hero");
        get<IconFactory>().show(cell, HeroIcon{id, hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                                {.tips = false, .size = 76});
        const bool tired = _round < RuxFightPlan::kOver && fought(id, _round) >= mostRounds(all.size());
        cell.setGray(tired);
        cell.setChosen(std::find(now.begin(), now.end(), id) != now.end());
      },
      true);
}

int RuxFightEmbattleMediator::mostRounds(std::size_t heroes) const {
  const std::size_t places = _round > RuxFightPlan::kFristMatchMaxRound ? 9 : RuxFightPlan::kFristMatchMaxRound;
  return static_cast<int>((places + heroes - 1) / std::max<std::size_t>(heroes, 1));
}

/// He takes the chosen place; whoever is tired swaps with the one whose place it is.
void RuxFightEmbattleMediator::onClickHero(const std::string& id) {
  std::vector<std::string> team = heroesOf(_round);
  if (std::find(team.begin(), team.end(), id) != team.end()) return;
  const auto place = std::min(static_cast<std::size_t>(_place), team.size());
  const std::string before = place < team.size() ? team[place] : "";
  place < team.size() ? void(team[place] = id) : team.push_back(id);
  Value form = Value::map({{std::to_string(_round), writeFields(team)}});
  if (_round < RuxFightPlan::kOver && fought(id, _round) >= mostRounds(_system.getOwnHeroIds().size())) {
    const bool final = _round > RuxFightPlan::kFristMatchMaxRound;
    int other = std::max(firstOpen(), final ? 11 : 1);
    const int last = final ? RuxFightPlan::kLastRound : RuxFightPlan::kFristMatchMaxRound;
    std::vector<std::string> gives;
    for (; other <= last; ++other) {
      gives = heroesOf(other);
      if (other != _round && std::find(gives.begin(), gives.end(), id) != gives.end() &&
          std::find(gives.begin(), gives.end(), before) == gives.end())
        break;
    }
    if (other > last || before.empty())
      return showTip(text("RuxFight_Tired", Value::map({{"hero", text(id + "_Name")}})));
    std::replace(gives.begin(), gives.end(), id, before);
    form.set(std::to_string(other), writeFields(gives));
  }
  _system.requestTeamUp(std::move(form), {}, true);
}

}  // namespace qel
