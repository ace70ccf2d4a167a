/*
 * Fills a screen with two teams side by side and starts the duel from there. The rival's side
 * comes from the record in the passed data and is drawn once. The player's side is read from his
 * team book and drawn again each time his data is synchronized, so a change of team shows here.
 * Both sides go through showTeam(), which clears a stage before it fills it.
 */
#include "qel/gameplay/friends/view/FriendPkTeamMediator.h"

#include <algorithm>

#include "engine/Figure.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/team/api.h"

namespace qel {

void FriendPkTeamMediator::enterWithData(const FriendPk& data) {
  const Value& rival = data.record["basicInfo"];
  std::vector<std::string> heroes;
  for (const Value& hero : data.record["team"].items()) heroes.push_back(hero["id"].text());
  showTeam("other", rival["nickname"].text(), heroes, rival["topHeroesCombat"].number());
  showOwn();
  onTap("main.btn_team", [this] { push(kTeamEmbattleMainView, {.teamType = std::string(TeamType::kMain)}); });
  // The data is copied into the handler, because the route back to this screen needs it after
  // enterWithData() has returned.
  onTap("main.btn_fight", [this, data, rid = rival["rid"].text()] {
    get<FriendSystem>().requestFriendPk(rid, Route::to(kFriendPkTeamView, data));
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &FriendPkTeamMediator::showOwn);
}

void FriendPkTeamMediator::showOwn() {
  std::vector<std::string> heroes;
  for (const auto& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
    for (const auto& [place, hero] : wave) heroes.push_back(hero);
  showTeam("own", world().get<Player>().getNickName(), heroes,
           CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain));
}

void FriendPkTeamMediator::showTeam(const char* side, const std::string& name, const std::vector<std::string>& heroes,
                                    double combat) {
  constexpr std::size_t kMost = 6;
  constexpr float kScale = 0.68f, kWidestStep = 110, kBackRowY = 58;
  const std::string path = std::string("main.") + side + ".";
  setText(path + "name", name);
  setText(path + "combat", GameStyle::amountText(static_cast<std::int64_t>(combat)));
  Node& stage = child(path + "stage");
  stage.removeChildren();
  const bool left = std::string_view(side) == "own";
  const std::size_t count = std::min(heroes.size(), kMost);
  // A few heroes stand further apart to fill the stage. The first ones stand nearest to the other team.
  const float middle = stage.size().width / 2,
              step = std::min(kWidestStep, stage.size().width / static_cast<float>(std::max<std::size_t>(count, 1)));
  for (std::size_t i = 0; i < count; ++i) {
    Figure& figure = stage.make<Figure>(heroes[i], kScale);
    // The offset is counted from the middle of the team: three heroes with a step of 110 get -110,
    // 0 and 110. The player's side subtracts it, so his first hero stands at middle + 110, next to
    // the rivals.
    const float away = step * (static_cast<float>(i) + 0.5f - static_cast<float>(count) / 2);
    figure.setPosition(left ? middle - away : middle + away, i % 2 ? kBackRowY : 0).setZ(i % 2 ? 0 : 1);
    if (!left) figure.setScale({-1, 1});
    figure.play("stand", true);
  }
}

}  // namespace qel
