/*
 * Keeps the outcome of a fight, and later shows it as figures and as sentences. remember()
 * replaces all that was kept before; showWinners() and whoHasFallen() fetch the same LastBattle
 * from the client and only read it. Fallen fighters are kept as names already looked up in
 * Strings, winners as figures.
 */
#include "qel/battle/view/LastBattle.h"

#include <algorithm>

#include "config/Strings.h"
#include "engine/Figure.h"
#include "qel/base/Client.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/view/BattleModel.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {

namespace {

/// Lists names as in a sentence: "Tilda, Corin and Marla".
std::string inWords(const Strings& strings, std::vector<std::string> names) {
  // `names` must hold at least one name, because back() is read before any check. For three names
  // A, B, C, `last` is C and `others` becomes "A, B".
  const std::string last = std::move(names.back());
  names.pop_back();
  if (names.empty()) return last;
  std::string others;
  for (const std::string& name : names) others += (others.empty() ? "" : ", ") + name;
  return strings.get("Battle_FoldedAnd", Value::map({{"names", others}, {"last", last}}));
}

}  // namespace

LastBattle::LastBattle(Client& client) : _strings(client.world().strings()) {}

void LastBattle::remember(const std::shared_ptr<BattleSession>& session, const BattleModel& battle,
                          const BattlePlayerModel& own) {
  // The pointer leads to the recorder inside the session but shares ownership of the session, so
  // the whole session lives as long as somebody holds `records`.
  records = {session, &session->records()};
  winners.clear();
  fallen.clear();
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != own.id) continue;
    if (battle.end.result == own.side && role.hp > 0) winners.push_back(role.figure);
    if (role.life != BattleRoleModel::Life::Fallen) continue;
    const BattleRoleModel* rival = battle.role(role.struckBy);
    // Enemies with the same name share one entry.
    fallen[rival ? _strings.get(rival->name) : ""].push_back(_strings.get(role.name));
  }
}

void showWinners(Client& client, Node& place) {
  // Pixels in the middle that stay free for the title, and the largest scale at which figures still look fine.
  constexpr float kMiddle = 330, kLargest = 1.1f;
  constexpr std::size_t kMost = 6;
  std::vector<std::string> heroes = client.get<LastBattle>().winners;
  // This also happens after a defeat, since remember() leaves `winners` empty then.
  if (heroes.empty())
    for (const Team::Places& wave : client.world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
      for (const auto& [cell, hero] : wave) heroes.push_back(hero);
  heroes.resize(std::min(heroes.size(), kMost));
  const Size size = place.size();
  // The left side gets the odd one: of 5 heroes 3 stand left and 2 right.
  const std::size_t left = (heroes.size() + 1) / 2;
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    const bool right = i >= left;
    const std::size_t count = right ? heroes.size() - left : left, at = right ? i - left : i;
    // With a width of 1130 each side has 400 pixels, so two figures stand at 100 and 300, and
    // their mirrored partners at 1030 and 830. `count` can't be 0, as a side is only looked at for
    // a hero who stands there.
    const float room = (size.width - kMiddle) / 2, step = room / static_cast<float>(count);
    const float x = (static_cast<float>(at) + 0.5f) * step;
    Figure& figure = place.add(fittingFigure(heroes[i], size.height, kLargest));
    figure.setPosition(right ? size.width - x : x, 0).setScale({right ? -1.0f : 1.0f, 1});
    figure.play("win", true);
  }
}

std::string whoHasFallen(Client& client) {
  const Strings& strings = client.world().strings();
  std::string all;
  // The map is sorted by name, so damage without an attacker, under "", is told first. remember()
  // adds an entry only together with a name, as inWords() needs.
  for (const auto& [rival, heroes] : client.get<LastBattle>().fallen) {
    const char* key = rival.empty() ? "Battle_FoldedBitByBit" : "Battle_FoldedBy";
    all += (all.empty() ? "" : " ") +
           strings.get(key, Value::map({{"rival", rival}, {"names", inWords(strings, heroes)}}));
  }
  return all;
}

}  // namespace qel
