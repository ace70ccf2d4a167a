#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class Client;
class Node;

/// The pages of the hero's screen. Links name them by number.
enum class StrengthenViewType { kShow = 1, kLevel = 2, kEvolution = 3, kSkill = 4, kStar = 5, kSoul = 6 };

/// One hero on its stage, and everything that makes it stronger:
///
///   push(kStrengthenView, {.id = "H002", .tabType = static_cast<int>(StrengthenViewType::kStar)});
///
/// Without an id it shows the strongest one who can use the page. A hero that is not in the company yet has only the
/// first page.
struct Strengthen {
  std::string id;
  // 0: levels, once they are open.
  int tabType = 0;
  FIELDS(id, tabType)
};
inline constexpr View<Strengthen> kStrengthenView{"StrengthenView"};

/// The same stage, opened on who the hero is.
struct HeroInfoShow {
  std::string heroId;
  // To the heroes beside it.
  bool showArrow = true;
  int tabType = static_cast<int>(StrengthenViewType::kShow);
  FIELDS(heroId, showArrow, tabType)
};
inline constexpr View<HeroInfoShow> kHeroInfoShowView{"HeroInfoShowView"};

/// All heroes there are: the company first, then those who may still join.
inline constexpr View<> kHeroListView{"heroListView"};

/// Leafs through the skills of one hero, by their slots.
struct SkillShowTip {
  std::string heroId;
  std::vector<std::string> slots;
  int index = 1;
  FIELDS(heroId, slots, index)
};
struct SkillShowTipLeft {
  // By a tap beside it, which may have meant what lies there.
  bool isBeside = false;
};
inline constexpr Popup<SkillShowTip, SkillShowTipLeft> kSkillShowTipView{"SkillShowTipView"};

/// The skill that a star has just opened for a hero.
struct LockSkill {
  std::string heroId;
  // The star
  int quality = 0;
  FIELDS(heroId, quality)
};
inline constexpr Popup<LockSkill> kStrengthenLockSkillView{"StrengthenLockSkillView"};

/// What stars are good for, and which skills of a hero they open.
struct StarRule {
  std::string heroId;
  std::vector<std::string> slotIds;
  // Text keys
  std::vector<std::string> ruleData;
  FIELDS(heroId, slotIds, ruleData)
};
inline constexpr Popup<StarRule> kStrengthenStarRuleView{"StrengthenStarRuleView"};

/// Buys cocoa for a hero.
struct BuyEatItem {
  std::string itemId;
  std::string heroId;
  FIELDS(itemId, heroId)
};
inline constexpr Popup<BuyEatItem> kBuyEatItemView{"BuyEatItemView"};

/// A step that a hero could take now with what the player has.
struct HeroAdvice {
  // "another star"
  std::string what;
  // In strength; 0 for none.
  std::int64_t gain = 0;
  std::function<void()> open;
  /// Keeps the better one.
  void offer(HeroAdvice other) {
    if (other.gain > gain) *this = std::move(other);
  }
};

/// A way from the hero's stage to a place where that hero grows. Each such feature adds its own:
///
///   client.get<HeroDoors>().add({.id = "equip", .order = 10, .icon = "wardrobe", .name = "Equip_Title",
///                                .unlock = "Hero_Equip", .open = [&client](const std::string& hero) { ... }});
struct HeroDoor {
  // Also its name for tutorials: "strengthen.equip_btn"
  std::string id;
  int order = 0;
  std::string icon;
  // A text key
  std::string name;
  // A row of "UnlockSystem"
  std::string unlock;
  std::function<void(const std::string& heroId)> open;
  std::function<bool(const std::string& heroId)> hasNew;
  /// The best step behind it, so that the hero's page can name the one that helps most.
  std::function<HeroAdvice(const std::string& heroId)> advice = {};
  // A link to the hero's screen with this number goes on through the door.
  int tabType = 0;
  // It leads to what all heroes share, so its news are no single hero's.
  bool isShared = false;
};

/// All doors of a hero's page.
class HeroDoors : public Actor {
 public:
  using Actor::Actor;
  void add(HeroDoor door);
  /// In order.
  const std::vector<HeroDoor>& all() const { return _doors; }
  /// Goes in, or says what opens it.
  void enter(const HeroDoor& door, const std::string& heroId) const;
  bool hasNew(const HeroDoor& door, const std::string& heroId) const;
  /// One of them calls for this very hero.
  bool hasNew(const std::string& heroId) const;

 private:
  std::vector<HeroDoor> _doors;
};

/// Who a hero is, for those who can win it. The hero shows a skill again and again.
struct NewHero {
  std::string heroId;
  // The rarity to show in place of its own.
  int quality = 0;
  // When the hero comes, where that is known.
  std::string comes;
  // Once the popup goes.
  std::function<void()> callback;
};
inline constexpr Popup<NewHero> kNewHeroView{"NewHeroView"};

/// Turns universal Snippets into those of a hero, or into rarer universal ones.
struct AllPowerful {
  // "" for the second alone.
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr Popup<AllPowerful> kAllPowerfulTabView{"AllPowerFulTabView"};
inline constexpr Popup<AllPowerful> kDebrisUniversalView{"DebrisUniversalView"};

/// A sect has opened its doors to the player, and so have the others.
struct NewSect {
  std::string sectId;
  std::vector<std::string> others;
  FIELDS(sectId, others)
};
inline constexpr Popup<NewSect> kSectNewSectGetView{"SectNewSectGetView"};

/// Puts a hero on a card whose layout is "heroNewCardInfo.csb". Quality and star of 0 are those it is born with, a
/// level of 0 is not told.
struct HeroCardFace {
  std::string id;
  int quality = 0;
  int star = 0;
  int level = 0;
};
void showHeroCard(Client& client, Node& card, const HeroCardFace& hero);
/// Its parts come in one after another: first the colour of the paper, then who it is.
void enterHeroCard(Client& client, Node& card);

}  // namespace qel
