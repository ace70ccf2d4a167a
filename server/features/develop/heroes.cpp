// Experience, quality, stars and relations of heroes.
#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

const std::string kCombats = kPlayer + "heroCombats";

bool lists(const Value& list, std::string_view id) {
  return std::ranges::any_of(list.items(), [id](const Value& one) { return one.view() == id; });
}

// Works out the hero's new level and experience first and stores them only after the items are
// paid, so a refusal on the way leaves the hero as it was. The special flag picks both the list of
// accepted items and the level limit.
int useExpItems(PlayerData& player, Hero& hero, const ExpItemsForHero& asked, bool special) {
  World& world = player.world();
  const HeroGrowth growth(world);
  const Value& accepted = world.config().constant(special ? "Hero_ExpSPItem" : "Hero_ExpItem");
  Amounts items;
  std::int64_t exp = 0;
  for (const UsedExpItem& item : asked.items) {
    if (!lists(accepted, item.itemId)) return kBadRequest;
    items.push_back({item.itemId, item.amount});
    // extraExp() gets the experience of a single item: if it turns 100 into 110, three such items
    // add 330.
    exp += item.amount * growth.extraExp(world.config().row<"Item">(item.itemId)["Exp"].integer());
  }
  if (items.empty()) return kBadRequest;
  const int limit = growth.levelLimit(special);
  const HeroGrowth::ExpResult after = growth.afterExp(hero, exp, limit);
  // The hero can't take this experience: the level limit is reached, or only special items go beyond it.
  if (hero.getLevel() > limit || (after.level == hero.getLevel() && after.exp == hero.getExp())) return kLevelLimit;
  if (const int code = payToGrow(player, hero, HeroRebornType::kHeroExp, {items})) return code;
  storeExp(player, hero, after);
  return 0;
}

// The step's costs are recorded for a later reset. The changes are worked out once, before the
// first of them is set, so they start from the old quality. Their paths are complete and need no
// heroPath().
int raiseQuality(PlayerData& player, Hero& hero) {
  const HeroGrowth growth(player.world());
  if (const int code = payToGrow(player, hero, HeroRebornType::kHeroQuality, growth.qualityStep(hero))) return code;
  for (const auto& [path, value] : growth.nextQualityChanges(hero)) player.set(path, value);
  player.did({DeedKind::kHeroQuality, 1, {hero.getId()}});
  return 0;
}

// Uses pay() and not payToGrow(), so nothing is recorded for a reset: reborn() has no kind for
// hero stars.
int raiseStar(PlayerData& player, Hero& hero) {
  if (const int code = pay(player, HeroGrowth(player.world()).starStep(hero))) return code;
  player.set(heroPath(hero.getId(), "star"), hero.getStar() + 1);
  player.did({DeedKind::kHeroStar, 1, {hero.getId()}});
  return 0;
}

/// Keeps these materials, and no others, from being used up when stars rise.
int lockStarItems(PlayerData& player, const LockedItems& asked) {
  // The items are checked before the first change, so a wrong one leaves the old locks in place.
  for (const std::string& id : asked.items)
    if (player.world().config().row<"Item">(id)["SubType"].view() != ItemType::kUpHeroStar) return kBadRequest;
  // The request holds the full new set: with a and b locked, a request for b and c removes a,
  // keeps b and adds c. An empty request unlocks everything.
  const Value locked = player.at(kDevelop + "starUpLock");
  for (const auto& [id, mark] : locked.members())
    if (std::ranges::find(asked.items, id) == asked.items.end())
      player.remove(kDevelop + "starUpLock." + std::string(id));
  for (const std::string& id : asked.items) player.set(kDevelop + "starUpLock." + id, 1);
  return 0;
}

int openInnerPoint(PlayerData& player, Hero& hero, const InnerPoint& asked) {
  const int index = static_cast<int>(asked.index);
  if (const int code = pay(player, HeroGrowth(player.world()).innerPoint(hero, index))) return code;
  const std::string path = heroPath(hero.getId(), "innerAttr.");
  const auto effect = player.world().config().row<"SkillAttrEffect">(hero.getInnerAttr().getPointEffect(index));
  // The index counts from 1 but the list from 0, so point 3 is stored as list.2.
  player.set(path + "list." + std::to_string(index - 1), static_cast<int>(SkillLockState::kUnLock));
  // AttrType and Value run in parallel: types A and B with values 10 and 5 add 10 to sum.A and 5
  // to sum.B. The sums grow from page to page, as turnInnerPage() leaves them alone.
  for (std::size_t i = 0; i < effect["AttrType"].size(); ++i)
    player.add(path + "sum." + effect["AttrType"].at(i).text(), effect["Value"].at(i).number());
  return 0;
}

int turnInnerPage(PlayerData& player, Hero& hero) {
  const InnerAttr& inner = hero.getInnerAttr();
  if (!inner.isPageActive()) return kConditionMissing;
  if (inner.getPage() >= inner.getPageCount()) return kLevelLimit;
  const int next = inner.getPage() + 1;
  // Clears the marks of opened points, as the next page uses the same places in the list. The sums
  // stay, so what earlier pages added isn't lost.
  player.remove(heroPath(hero.getId(), "innerAttr.list"));
  player.set(heroPath(hero.getId(), "innerAttr.page"), next);
  return 0;
}

/// Exchanges pieces that fit every hero of a rarity for pieces of one hero.
AnswerTo<Given> changeDebris(PlayerData& player, const ItemAmount& asked) {
  ConfigReader& config = player.world().config();
  const std::string hero = config.row<"Item">(asked.itemId)["TargetId"]["hero"].text();
  const std::int64_t amount = asked.amount.value_or(1);
  const auto* row = config.find<HeroBaseRow>(hero);
  if (!row || row->itemId != asked.itemId) return kBadRequest;
  // One for one: for a hero of rarity 3 and an amount of 5, five IM_FAll3 are exchanged for five
  // of the asked item.
  return trade(player, {{"IM_FAll" + std::to_string(row->rarity), amount}}, Amounts{{asked.itemId, amount}});
}

/// What a hero and its relations look like to somebody else.
HeroToShow relationsToShow(PlayerData& player, const Hero& hero) {
  // The player here is the hero's owner, not the one who asks. The lock is the reverse of the
  // active flag: an active relation has lock 0.
  Value relations = Value::list();
  for (const auto& relation : hero.getRelationList())
    relations.push(Value::map(
        {{"id", relation->getId()}, {"level", relation->getLevel()}, {"lock", relation->getIsActive() ? 0 : 1}}));
  const Value shown = Value::map({{"id", hero.getId()},
                                  {"quality", hero.getQuality()},
                                  {"star", hero.getStar()},
                                  {"level", hero.getLevel()},
                                  {"modelId", hero.getModelId()}});
  return {Value::map(
      {{"nickName", player.world().get<Player>().getNickName()}, {"relations", relations}, {"hero", shown}})};
}

/// The combat of all players' heroes, as of their last login or request, to rank a player's heroes by.
class HeroCombats {
 public:
  explicit HeroCombats(Server& server) : _server(server) {}

  /// Notes how strong the player's heroes are now.
  void note(PlayerData& player) {
    // Must come before replace(): loading later would put the stored, older combats over the new
    // ones.
    load();
    Value combats = Value::map();
    for (const auto& [id, hero] : player.world().get<HeroList>().getHeros()) combats.set(id, hero->getCombat());
    replace(player.roleId(), combats);
    player.set(kCombats, combats);
  }
  /// The ranks of the player's heroes by combat among those of all players.
  HeroRanks ranks(PlayerData& player) {
    // Brings the player's combats up to date and makes sure that each hero read below has a list
    // in _all, so find() needs no check for a miss.
    note(player);
    HeroRanks places;
    for (const auto& [hero, combat] : player.at(kCombats).members()) {
      const std::vector<double>& all = _all.find(hero)->second;
      // Counts the combats that are strictly higher, plus 1. With 100, 200, 200 and 300, a combat
      // of 200 gets 4 - 3 + 1 = 2, shared by both, and 100 gets 4.
      places.ranks[std::string(hero)] =
          static_cast<int>(all.end() - std::upper_bound(all.begin(), all.end(), combat.number())) + 1;
    }
    return places;
  }

 private:
  void load() {
    if (std::exchange(_isLoaded, true)) return;
    for (const auto& [role, combats] : _server.readAll(kCombats)) replace(role, combats);
  }
  // Takes a player's former combats out of the sorted lists and puts the new ones in, so a player
  // counts once per hero. The lists must stay sorted for the binary searches here and in ranks().
  void replace(const std::string& role, const Value& combats) {
    Value& before = _players[role];
    for (const auto& [hero, combat] : before.members()) {
      std::vector<double>& all = _all[std::string(hero)];
      // The number is there, as _players holds exactly what was inserted. Among equal numbers just
      // one is erased, which leaves those of other players.
      all.erase(std::lower_bound(all.begin(), all.end(), combat.number()));
    }
    for (const auto& [hero, combat] : combats.members()) {
      std::vector<double>& all = _all[std::string(hero)];
      all.insert(std::upper_bound(all.begin(), all.end(), combat.number()), combat.number());
    }
    before = combats;
  }

  Server& _server;
  // The combats of all players with a hero, by hero, the lowest first.
  std::map<std::string, std::vector<double>, std::less<>> _all;
  std::map<std::string, Value> _players;
  bool _isLoaded = false;
};

}  // namespace

// For experience that comes without items: the step costs nothing, but items of the same worth are
// recorded, so a reset returns them. The worth must be worked out before storeExp() changes the
// hero.
void giveExp(PlayerData& player, const Hero& hero, const HeroGrowth::ExpResult& after) {
  payToGrow(player, hero, HeroRebornType::kHeroExp, {}, Reborn(player.world()).expItemsWorth(hero, after));
  storeExp(player, hero, after);
}

void heroes(Server& server) {
  auto& combats = server.get<HeroCombats>();
  server.onLogin([&combats](PlayerData& player) { combats.note(player); });
  const auto uses = [](bool special) {
    return [special](PlayerData& player, Hero& hero, const ExpItemsForHero& asked) {
      return useExpItems(player, hero, asked, special);
    };
  };
  for (const auto& ask : {kHeroLvlUp, kUseCommonExpItems}) handleHero(server, ask, uses(false));
  handleHero(server, kUseSpExpItems, uses(true));
  handleHero(server, kHeroEvolutionUp, raiseQuality);
  for (const auto& ask : {kHeroStarUp, kNewHeroStarUp}) handleHero(server, ask, raiseStar);
  for (const auto& ask : {kHeroStarLockItems, kStarUpLock}) server.handle(ask, lockStarItems);
  handleHero(server, kUpInnerAttributePoint, openInnerPoint);
  handleHero(server, kUpInnerAttribute, turnInnerPage);
  server.handle(kDebrisChange, changeDebris);

  handleHero(server, kShareHeroRelation,
             [](PlayerData& player, Hero& hero) { return SharedHero{player.roleId() + "|" + hero.getId()}; });
  server.handle(kFindHeroRelationShare, [&server](PlayerData&, const SharedHero& asked) -> AnswerTo<HeroToShow> {
    // A share id is role|hero: 12|h5 is split into player 12 and hero h5. An id without a bar, or
    // with an unknown player or hero, is refused.
    const std::size_t bar = asked.shareId.find('|');
    PlayerData* owner = bar == std::string::npos ? nullptr : server.player(asked.shareId.substr(0, bar));
    const Hero* hero = owner ? owner->world().get<HeroList>().getHeroById(asked.shareId.substr(bar + 1)) : nullptr;
    if (!hero) return kBadRequest;
    return relationsToShow(*owner, *hero);
  });
  server.handle(kHeroesRank, [&combats](PlayerData& player) { return combats.ranks(player); });
}

}  // namespace qel::develop
