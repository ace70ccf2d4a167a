// Experience, quality, stars and relations of heroes.
#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

const std::string kCombats = kPlayer + "heroCombats";

bool lists(const Value& list, std::string_view id) {
  for (const Value& one : list.items())
    if (one.view() == id) return true;
  return false;
}

void grow(PlayerData& player, const Hero& hero, const HeroGrowth::Fed& learnt) {
  const std::string id = hero.getId();  // the change may replace the hero
  const int gained = learnt.level - hero.getLevel();
  player.set(heroPath(id, "level"), learnt.level);
  player.set(heroPath(id, "exp"), learnt.exp);
  player.set(heroPath(id, "expPool"), learnt.pool);
  if (gained > 0) player.did({DeedKind::kHeroLevel, static_cast<double>(gained), {id}});
}

/// {heroId, items: [{itemId, amount}]}
Answer eat(Request request, Hero& hero, bool special) {
  World& world = request.player.world();
  const HeroGrowth growth(world);
  const Value& eatable = world.config().constant(special ? "Hero_ExpSPItem" : "Hero_ExpItem");
  Amounts items;
  std::int64_t exp = 0;
  for (const Value& item : request.params["items"].items()) {
    const std::string id = item["itemId"].text();
    const int amount = countOf(item["amount"]);
    if (!amount || !lists(eatable, id)) return Answer::refuse(kBadRequest);
    items.push_back({id, amount});
    exp += amount * growth.extraExp(world.config().getDataByNameIdAndKey("Item", id, "Exp").integer());
  }
  if (items.empty()) return Answer::refuse(kBadRequest);
  const HeroGrowth::Fed fed = growth.fed(hero, exp, growth.levelLimit(special));
  if (fed.level == hero.getLevel() && fed.exp == hero.getExp())
    return Answer::refuse(kLevelLimit);  // nothing would go in
  if (const int code = payToGrow(request.player, hero, HeroRebornType::kHeroExp, {items})) return Answer::refuse(code);
  grow(request.player, hero, fed);
  return {};
}

Answer raiseQuality(Request request, Hero& hero) {
  const HeroGrowth growth(request.player.world());
  const int next = growth.nextQuality(hero.getQuality());
  if (const int code = payToGrow(request.player, hero, HeroRebornType::kHeroQuality, growth.qualityStep(hero)))
    return Answer::refuse(code);
  request.player.set(heroPath(hero.getId(), "quality"), next);
  // A slot that opens with a soul of the hero's own brings that soul along.
  for (const auto& own : hero.getHeroPrototype().getOwnSoulList())
    if (const std::string soul = hero.getSoulSlotById(own.slotId) ? own.soulId : ""; !soul.empty())
      if (!request.player.world().get<HeroSoulBag>().getSoulById(soul) &&
          next >=
              request.player.world().config().getDataByNameIdAndKey("HeroSoulSlot", own.slotId, "Quality").integer())
        request.player.set(kDevelop + "souls." + soul, Value::map({{"level", 1}}));
  request.player.did({DeedKind::kHeroQuality, 1, {hero.getId()}});
  return {};
}

Answer raiseStar(Request request, Hero& hero) {
  const GrowthStep step = HeroGrowth(request.player.world()).starStep(hero);
  if (const int code = pay(request.player, step)) return Answer::refuse(code);
  request.player.set(heroPath(hero.getId(), "star"), hero.getStar() + 1);
  request.player.did({DeedKind::kHeroStar, 1, {hero.getId()}});
  return {};
}

/// {items: [item id]}: these materials stay when stars rise.
Answer lockStarItems(Request request) {
  const Value& wanted = request.params["items"];
  for (const Value& id : wanted.items())
    if (request.player.world().config().getDataByNameIdAndKey("Item", id.text(), "SubType").view() !=
        ItemType::kUpHeroStar)
      return Answer::refuse(kBadRequest);
  const Value locked = request.player.at(kDevelop + "starUpLock");
  for (const auto& [id, mark] : locked.members())
    if (!lists(wanted, id)) request.player.remove(kDevelop + "starUpLock." + std::string(id));
  for (const Value& id : wanted.items()) request.player.set(kDevelop + "starUpLock." + id.text(), 1);
  return {};
}

/// {heroId, index}
Answer openInnerPoint(Request request, Hero& hero) {
  const int index = countOf(request.params["index"]);
  if (const int code = pay(request.player, HeroGrowth(request.player.world()).innerPoint(hero, index)))
    return Answer::refuse(code);
  const std::string path = heroPath(hero.getId(), "innerAttr.");
  const Value& effect =
      request.player.world().config().getRecordById("SkillAttrEffect", hero.getInnerAttr().getPointEffect(index));
  request.player.set(path + "list." + std::to_string(index - 1), static_cast<int>(SkillLockState::kUnLock));
  for (std::size_t i = 0; i < effect["AttrType"].size(); ++i)
    request.player.add(path + "sum." + effect["AttrType"].at(i).text(), effect["Value"].at(i).number());
  return {};
}

Answer turnInnerPage(Request request, Hero& hero) {
  const InnerAttr& inner = hero.getInnerAttr();
  if (!inner.isPageActive()) return Answer::refuse(kConditionMissing);
  if (inner.getPage() >= inner.getPageCount()) return Answer::refuse(kLevelLimit);
  const int next = inner.getPage() + 1;
  request.player.remove(heroPath(hero.getId(), "innerAttr.list"));
  request.player.set(heroPath(hero.getId(), "innerAttr.page"), next);
  return {};
}

/// {itemId, amount}: Snippets of any hero of a rarity become those of one hero.
Answer changeDebris(Request request) {
  World& world = request.player.world();
  const std::string id = request.params["itemId"].text();
  const std::string hero = world.config().getDataByNameIdAndKey("Item", id, "TargetId")["hero"].text();
  const int amount = countOf(request.params["amount"]);
  const Value& config = world.config().getRecordById("HeroBase", hero);
  if (!amount || config.isNull() || config["ItemId"].text() != id) return Answer::refuse(kBadRequest);
  return trade(request.player, {{"IM_FAll" + config["Rarity"].text(), amount}}, Amounts{{id, amount}});
}

/// What a hero and its relations look like to somebody else.
Value relationsToShow(PlayerData& player, const Hero& hero) {
  Value relations = Value::list();
  for (const auto& relation : hero.getRelationList())
    relations.push(Value::map(
        {{"id", relation->getId()}, {"level", relation->getLevel()}, {"lock", relation->getIsActive() ? 0 : 1}}));
  const Value shown = Value::map({{"id", hero.getId()},
                                  {"quality", hero.getQuality()},
                                  {"star", hero.getStar()},
                                  {"level", hero.getLevel()},
                                  {"modelId", hero.getModelId()}});
  return Value::map({{"viewData", Value::map({{"nickName", player.world().get<Player>().getNickName()},
                                              {"relations", relations},
                                              {"hero", shown}})}});
}

/// How strong each hero is with everybody, as of their last login or question.
class HeroCombats {
 public:
  explicit HeroCombats(Server& server) : _server(server) {}

  void note(PlayerData& player) {
    know();
    Value combats = Value::map();
    for (const auto& [id, hero] : player.world().get<HeroList>().getHeros()) combats.set(id, hero->getCombat());
    replace(player.roleId(), combats);
    player.set(kCombats, combats);
  }
  /// How each of the player's heroes stands among those of all players.
  Value places(PlayerData& player) {
    note(player);
    Value places = Value::map();
    for (const auto& [hero, combat] : player.at(kCombats).members()) {
      const std::vector<double>& all = _all.find(hero)->second;
      places.set(hero, all.end() - std::upper_bound(all.begin(), all.end(), combat.number()) + 1);
    }
    return places;
  }

 private:
  void know() {
    if (std::exchange(_known, true)) return;
    for (const auto& [role, combats] : _server.readAll(kCombats)) replace(role, combats);
  }
  void replace(const std::string& role, const Value& combats) {
    Value& before = _players[role];
    for (const auto& [hero, combat] : before.members()) {
      std::vector<double>& all = _all[std::string(hero)];
      all.erase(std::lower_bound(all.begin(), all.end(), combat.number()));
    }
    for (const auto& [hero, combat] : combats.members()) {
      std::vector<double>& all = _all[std::string(hero)];
      all.insert(std::upper_bound(all.begin(), all.end(), combat.number()), combat.number());
    }
    before = combats;
  }

  Server& _server;
  std::map<std::string, std::vector<double>, std::less<>> _all;  // by hero, the weakest first
  std::map<std::string, Value> _players;
  bool _known = false;
};

}  // namespace

void learn(PlayerData& player, const Hero& hero, const HeroGrowth::Fed& learnt) {
  payToGrow(player, hero, HeroRebornType::kHeroExp, {}, Reborn(player.world()).worthOf(hero, learnt));
  grow(player, hero, learnt);
}

void heroes(Server& server) {
  auto& combats = server.get<HeroCombats>();
  server.onLogin([&combats](PlayerData& player) { combats.note(player); });
  for (const int opcode : {kHeroLvlUp, kUseCommonExpItems})
    handleHero(server, opcode, [](Request request, Hero& hero) { return eat(request, hero, false); });
  handleHero(server, kUseSpExpItems, [](Request request, Hero& hero) { return eat(request, hero, true); });
  handleHero(server, kHeroEvolutionUp, raiseQuality);
  for (const int opcode : {kHeroStarUp, kNewHeroStarUp}) handleHero(server, opcode, raiseStar);
  for (const int opcode : {kHeroStarLockItems, kStarUpLock}) server.handle(opcode, lockStarItems);
  handleHero(server, kUpInnerAttributePoint, openInnerPoint);
  handleHero(server, kUpInnerAttribute, turnInnerPage);
  server.handle(kDebrisChange, changeDebris);

  handleHero(server, kShareHeroRelation, [](Request request, Hero& hero) -> Answer {
    return Value::map({{"shareId", request.player.roleId() + "|" + hero.getId()}});
  });
  server.handle(kFindHeroRelationShare, [&server](Request request) -> Answer {
    const std::string share = request.params["shareId"].text();
    const std::size_t bar = share.find('|');
    PlayerData* owner = bar == std::string::npos ? nullptr : server.player(share.substr(0, bar));
    const Hero* hero = owner ? owner->world().get<HeroList>().getHeroById(share.substr(bar + 1)) : nullptr;
    if (!hero) return Answer::refuse(kBadRequest);
    return relationsToShow(*owner, *hero);
  });
  server.handle(kHeroesRank, [&combats](Request request) -> Answer {
    return Value::map({{"ranks", combats.places(request.player)}});
  });
}

}  // namespace qel::develop
