/*
 * Lets the player pick a round and a place, then a hero to put there. The pair _round and _place
 * is the selection that the other methods share, and firstOpenRound decides which rounds may still
 * change. A tap on a hero sends the new team to the system without touching the view. The display
 * follows when the success events call refresh. A timer redraws the rounds each second, because
 * they close as time passes.
 */
#include "qel/gameplay/ruxfight/view/RuxFightEmbattleMediator.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

void RuxFightEmbattleMediator::enterWithData(const ArrangeRux& data) {
  // Round 0 means no wish, so the first open one is taken. The clamp is needed because
  // firstOpenRound can go one past the current round.
  _round = std::clamp(data.round ? data.round : firstOpenRound(), 1, static_cast<int>(RuxFightPlan::kOver));
  mapEvent(EVT_RUXFIGHT_TEAMUP_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_UPDATEMATCH_SUCC, [this](const None&) { refresh(); });
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) { close(); });
  onTap("main.btn_auto", [this] {
    popup(kAlertView, {.content = text("RuxFight_AutoSure"), .sureBtn = true, .cancelBtn = true},
          [this](const AlertAnswer& answer) {
            if (answer.response == AlertResponse::kOK) _system.requestAutoTeamUp();
          });
  });
  // A first round has one place, so its taps choose place 0. The last rounds and the substitutes
  // have kFinalTeam places, numbered from 1 in the layout but from 0 in _place.
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round)
    onTap("main.firsts.round_" + std::to_string(round), [this, round] { choose(round, 0); });
  for (int round = RuxFightPlan::kFirstFinal; round <= RuxFightPlan::kOver; ++round)
    for (int place = 0; place < RuxFightPlan::kFinalTeam; ++place)
      onTap("main.finals.team_" + std::to_string(round) + ".place_" + std::to_string(place + 1),
            [this, round, place] { choose(round, place); });
  view().child<TableView>("main.heroes").onTap("", [this](int row) {
    // Table rows count from 1, the vector from 0.
    onClickHero(_heroes[static_cast<std::size_t>(row - 1)]);
  });
  every(1, [this] { showRounds(); });
  bindWidget<TabBtnWidget>("main.tabs", {.btnDatas = {{text("RuxFight_FirstRounds")}, {text("RuxFight_LastRounds")}},
                                         .onClickTab = [this](int tab) { showKind(tab == 2); },
                                         .selected = isFinal() ? 2 : 1});
}

void RuxFightEmbattleMediator::showKind(bool final) {
  // A tab of the kind already shown keeps the selection. Switching to the last rounds takes the
  // later of the open round and kFirstFinal: with round 4 open that is 11, with round 12 open it
  // is 12.
  if (final != isFinal()) {
    _round = final ? std::max(firstOpenRound(), RuxFightPlan::kFirstFinal) : firstOpenRound();
    _place = 0;
  }
  refresh();
}

int RuxFightEmbattleMediator::firstOpenRound() const {
  // Before the first round the number can be below 1 and counts as 1. Once the current round is
  // locked or being fought, the next one is the first open: during the fights of round 5 the
  // result is 6. After the last rounds it can exceed kOver, so callers that need a real round must
  // cap it.
  const int round = std::max(_system.getRuxFight().getRound(), 1);
  const RuxTimeStatus status = _system.getCurRoundTimeStatus();
  return round + (status == RuxTimeStatus::kPreNoEmbattle || status == RuxTimeStatus::kFighting ? 1 : 0);
}

std::vector<std::string> RuxFightEmbattleMediator::heroesOf(int round) const {
  std::vector<std::string> heroes;
  // A round without a team gives an empty list, which callers treat as a team with free places.
  if (const RuxTeam* team = _system.getRuxFight().getTeam(round))
    for (const RuxHero& hero : team->heroes) heroes.push_back(hero.id);
  return heroes;
}

std::vector<int> RuxFightEmbattleMediator::roundsOf(const std::string& id) const {
  std::vector<int> rounds;
  // lastOfKind stops at kLastRound, so standing among the substitutes does not count as playing.
  for (int round = firstOfKind(); round <= lastOfKind(); ++round)
    if (const std::vector<std::string> heroes = heroesOf(round); std::ranges::find(heroes, id) != heroes.end())
      rounds.push_back(round);
  return rounds;
}

bool RuxFightEmbattleMediator::isTired(const std::string& id) const {
  // Substitutes have no limit, so any hero may be put there.
  if (_round == RuxFightPlan::kOver) return false;
  // The selected round is left out because the hero would be placed there anyway. If the limit is
  // 1 and he plays in round 3, he is tired for round 5 but not for round 3. The limit depends on
  // the kind of round and on how many heroes the player owns.
  const auto others = std::ranges::count_if(roundsOf(id), [this](int round) { return round != _round; });
  return others >= RuxFightPlan::mostRounds(isFinal(), _system.getOwnHeroIds().size());
}

/// In which round the hero fights, in words; "" for a hero who fights in none.
std::string RuxFightEmbattleMediator::roundsText(const std::string& id) const {
  const std::vector<int> rounds = roundsOf(id);
  // Several rounds are shown as a number, since their names would be too many for one label.
  if (rounds.size() > 1) return text("RuxFight_PlaysOften", Value::map({{"num", rounds.size()}}));
  return rounds.empty() ? std::string() : _system.getRoundText(rounds.front());
}

void RuxFightEmbattleMediator::choose(int round, int place) {
  // A closed round shows a tip and leaves the selection as it was.
  if (round < firstOpenRound()) return showTip(text("20307"));
  _round = round;
  _place = place;
  refresh();
}

void RuxFightEmbattleMediator::refresh() {
  // The selected round may have closed since it was chosen. With _round 4 and round 6 open, the
  // selection moves to 6; a later round stays selected. The inner cap keeps it from passing kOver.
  _round = std::max(_round, std::min(firstOpenRound(), static_cast<int>(RuxFightPlan::kOver)));
  // Once the first rounds have all closed, there is nothing to switch to.
  child("main.tabs").setVisible(firstOpenRound() <= RuxFightPlan::kFristMatchMaxRound);
  child("main.firsts").setVisible(!isFinal());
  child("main.finals").setVisible(isFinal());
  setText("main.how", text(isFinal() ? "RuxFight_LastHow" : "RuxFight_FirstHow"));
  setText("main.who",
          text("RuxFight_Who", Value::map({{"round", _round == RuxFightPlan::kOver ? text("RUX_Substitute")
                                                                                   : _system.getRoundText(_round)}})));
  showRounds();
  showHeroes();
}

// Needs no events to be right: it reads the open round and the teams anew on each call, so a cell
// turns gray within a second of its round closing.
void RuxFightEmbattleMediator::showRounds() {
  const int open = firstOpenRound();
  const auto show = [&](const std::string& path, int round, std::size_t place) {
    auto& cell = view().child<Cell>(path);
    const RuxTeam* team = _system.getRuxFight().getTeam(round);
    if (team && place < team->heroes.size()) {
      const RuxHero& hero = team->heroes[place];
      get<IconFactory>().show(cell, iconOf(hero), {.tips = false, .size = 72});
    } else {
      // Cells are used again on each pass, so a place that has become empty must lose its old
      // icon.
      get<IconFactory>().clear(cell);
    }
    cell.setGray(round < open).setOpacity(round < open ? 140 : 255);
    // Both must match, since the three places of a last round share its number.
    cell.setChosen(round == _round && static_cast<int>(place) == _place);
  };
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round) {
    const std::string number = std::to_string(round);
    show("main.firsts.round_" + number, round, 0);
    setText("main.firsts.when_" + number, round == open ? text("RuxFight_Next") : number);
  }
  for (int round = RuxFightPlan::kFirstFinal; round <= RuxFightPlan::kOver; ++round)
    for (int place = 0; place < RuxFightPlan::kFinalTeam; ++place)
      show("main.finals.team_" + std::to_string(round) + ".place_" + std::to_string(place + 1), round,
           static_cast<std::size_t>(place));
}

void RuxFightEmbattleMediator::showHeroes() {
  // The row callback gets its own copy of this list, because the table may call it after this
  // method has returned. It reads _heroes through this, so that list has to stay in step with the
  // rows.
  const std::vector<std::string> now = heroesOf(_round);
  _heroes = _system.getOwnHeroIds();
  auto& table = view().child<TableView>("main.heroes");
  table.show(
      _heroes.size(),
      [this, now](Node& node, int row) {
        const std::string& id = _heroes[static_cast<std::size_t>(row - 1)];
        const Hero& hero = *world().get<HeroList>().getHeroById(id);
        node.setName(id);
        auto& cell = node.child<Cell>("hero");
        get<IconFactory>().show(cell, HeroIcon{id, hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                                {.tips = false, .size = 92});
        node.child<Label>("when").setText(roundsText(id));
        cell.setChosen(std::ranges::find(now, id) != now.end());
      },
      true);
}

/// Puts the hero into the chosen place. If he plays too often already, he swaps places with the hero who stood there.
void RuxFightEmbattleMediator::onClickHero(const std::string& id) {
  std::vector<std::string> team = heroesOf(_round);
  // A hero already in this team is ignored, so he cannot stand in it twice.
  if (std::ranges::find(team, id) != team.end()) return;
  // A place past the end becomes the next free one: with one hero in the team and _place 2, the
  // new hero goes to index 1. Then before stays empty, because nobody is replaced.
  const auto place = std::min(static_cast<std::size_t>(_place), team.size());
  const std::string before = place < team.size() ? team[place] : "";
  if (place < team.size())
    team[place] = id;
  else
    team.push_back(id);
  RuxFightSystem::Teams form{{std::to_string(_round), team}};
  if (isTired(id)) {
    // Closed rounds cannot take part in a swap, so the search starts at the first open round of
    // this kind.
    int other = std::max(firstOpenRound(), firstOfKind());
    std::vector<std::string> gives;
    for (; other <= lastOfKind(); ++other) {
      gives = heroesOf(other);
      // The other team must hold the tapped hero and must not hold the replaced one, who would
      // otherwise stand in it twice.
      if (other != _round && std::ranges::find(gives, id) != gives.end() &&
          std::ranges::find(gives, before) == gives.end())
        break;
    }
    // Without a fitting round, or without a hero to give in return, no swap is possible and
    // nothing is sent.
    if (other > lastOfKind() || before.empty())
      return showTip(text("RuxFight_Tired", Value::map({{"hero", text(id + "_Name")}})));
    // If A stands in round 11 and the tired B in round 12, a tap on B puts B into 11 and A into
    // 12. Both heroes play as often as before, so the limit still holds.
    std::replace(gives.begin(), gives.end(), id, before);
    form[std::to_string(other)] = gives;
  }
  // Both changed teams go in one request, so that no half-done swap is sent.
  _system.requestTeamUp(std::move(form), {}, true);
}

}  // namespace qel
