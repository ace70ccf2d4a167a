#include "qel/gameplay/ruxfight/view/RuxFightEmbattleMediator.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/TableView.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

void RuxFightEmbattleMediator::enterWithData(const ArrangeRux& data) {
  _round = std::clamp(data.round ? data.round : firstOpen(), 1, static_cast<int>(RuxFightPlan::kOver));
  mapEvent(EVT_RUXFIGHT_TEAMUP_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_UPDATEMATCH_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) { close(); });
  onTap("main.btn_auto", [this] {
    popup(kAlertView, {.content = text("RuxFight_AutoSure"), .sureBtn = true, .cancelBtn = true},
          [this](const AlertAnswer& answer) {
            if (answer.response == AlertResponse::kOK) _system.requestAutoTeamUp();
          });
  });
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round)
    onTap("main.firsts.round_" + std::to_string(round), [this, round] { choose(round, 0); });
  for (int round = 11; round <= RuxFightPlan::kOver; ++round)
    for (int place = 0; place < 3; ++place)
      onTap("main.finals.team_" + std::to_string(round) + ".place_" + std::to_string(place + 1),
            [this, round, place] { choose(round, place); });
  view().child<TableView>("main.heroes").onTap("", [this](int row) {
    onClickHero(_system.getOwnHeroIds()[static_cast<std::size_t>(row - 1)]);
  });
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
    times += other != round && std::ranges::find(heroes, id) != heroes.end();
  }
  return times;
}

void RuxFightEmbattleMediator::choose(int round, int place) {
  if (round < firstOpen()) return showTip(text("20307"));
  _round = round;
  _place = place;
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
      get<IconFactory>().show(cell, iconOf(hero), {.tips = false, .size = 72});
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
        cell.setChosen(std::ranges::find(now, id) != now.end());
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
  if (std::ranges::find(team, id) != team.end()) return;
  const auto place = std::min(static_cast<std::size_t>(_place), team.size());
  const std::string before = place < team.size() ? team[place] : "";
  place < team.size() ? void(team[place] = id) : team.push_back(id);
  RuxFightSystem::Teams form{{std::to_string(_round), team}};
  if (_round < RuxFightPlan::kOver && fought(id, _round) >= mostRounds(_system.getOwnHeroIds().size())) {
    const bool final = _round > RuxFightPlan::kFristMatchMaxRound;
    int other = std::max(firstOpen(), final ? 11 : 1);
    const int last = final ? RuxFightPlan::kLastRound : RuxFightPlan::kFristMatchMaxRound;
    std::vector<std::string> gives;
    for (; other <= last; ++other) {
      gives = heroesOf(other);
      if (other != _round && std::ranges::find(gives, id) != gives.end() &&
          std::ranges::find(gives, before) == gives.end())
        break;
    }
    if (other > last || before.empty())
      return showTip(text("RuxFight_Tired", Value::map({{"hero", text(id + "_Name")}})));
    std::replace(gives.begin(), gives.end(), id, before);
    form[std::to_string(other)] = gives;
  }
  _system.requestTeamUp(std::move(form), {}, true);
}

}  // namespace qel
