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

/// The screen of one hero, with a page for every way to grow:
///
///   push(kStrengthenView, {.id = "H002", .tabType = static_cast<int>(StrengthenViewType::kStar)});
///
/// Without an id it shows the hero who is nearest to the page's next step. A hero that the player doesn't own has only
/// the first page.
struct Strengthen {
  std::string id;
  // 0 means the page for levels, if it is unlocked.
  int tabType = 0;
  FIELDS(id, tabType)
};
inline constexpr View<Strengthen> kStrengthenView{"StrengthenView"};

/// The hero's screen, opened on its first page, which tells who the hero is.
struct HeroInfoShow {
  std::string heroId;
  // Whether arrows lead to the other heroes.
  bool showArrow = true;
  int tabType = static_cast<int>(StrengthenViewType::kShow);
  FIELDS(heroId, showArrow, tabType)
};
inline constexpr View<HeroInfoShow> kHeroInfoShowView{"HeroInfoShowView"};

/// All heroes there are, owned or not.
inline constexpr View<> kHeroListView{"heroListView"};

/// Shows the skills of one hero, one at a time, by their slots.
struct SkillShowTip {
  std::string heroId;
  std::vector<std::string> slots;
  int index = 1;
  FIELDS(heroId, slots, index)
};
struct SkillShowTipLeft {
  // The player closed the popup with a tap beside it, which may have meant what lies there.
  bool isBeside = false;
};
inline constexpr Popup<SkillShowTip, SkillShowTipLeft> kSkillShowTipView{"SkillShowTipView"};

/// The skill that a star has just opened for a hero.
struct OpenedSkill {
  std::string heroId;
  // The star that has opened the skill.
  int quality = 0;
  FIELDS(heroId, quality)
};
inline constexpr Popup<OpenedSkill> kStrengthenLockSkillView{"StrengthenLockSkillView"};

/// What stars are good for, and which skills of a hero they open.
struct StarRule {
  std::string heroId;
  std::vector<std::string> slotIds;
  // Text keys
  std::vector<std::string> ruleData;
  FIELDS(heroId, slotIds, ruleData)
};
inline constexpr Popup<StarRule> kStrengthenStarRuleView{"StrengthenStarRuleView"};

/// Buys exp items for a hero.
struct BuyEatItem {
  std::string itemId;
  std::string heroId;
  FIELDS(itemId, heroId)
};
inline constexpr Popup<BuyEatItem> kBuyEatItemView{"BuyEatItemView"};

/// A step that a hero could take now with what the player has.
struct HeroAdvice {
  // The step in words: "another star".
  std::string what;
  // The combat that the step would add; 0 when there is no step.
  std::int64_t gain = 0;
  std::function<void()> open;
  /// Keeps the advice with the higher gain.
  void offer(HeroAdvice other) {
    if (other.gain > gain) *this = std::move(other);
  }
};

/// A button on the hero's screen that leads to another feature, mostly one where the hero can grow. Each such feature
/// adds an entrance:
///
///   client.get<HeroEntrances>().add({.id = "equip", .order = 10, .icon = "wardrobe", .name = "Equip_Title",
///                                .unlock = "Hero_Equip", .open = [&client](const std::string& hero) { ... }});
struct HeroEntrance {
  // Tutorials find the button by this id: "equip" as "strengthen.equip_btn".
  std::string id;
  int order = 0;
  std::string icon;
  // A text key
  std::string name;
  // A row of "UnlockSystem"
  std::string unlock;
  std::function<void(const std::string& heroId)> open;
  std::function<bool(const std::string& heroId)> hasNew;
  /// The best step that the hero could take there now, for the advice on the hero's page.
  std::function<HeroAdvice(const std::string& heroId)> advice = {};
  // When the hero's screen is opened with this `tabType`, it opens this entrance at once; 0 for never.
  int tabType = 0;
  // The feature is shared by all heroes, so its red point says nothing about a single hero.
  bool isShared = false;
};

/// All entrances on the hero's screen.
class HeroEntrances : public Actor {
 public:
  using Actor::Actor;
  void add(HeroEntrance entrance);
  /// Sorted by `order`.
  const std::vector<HeroEntrance>& all() const { return _entrances; }
  /// Opens the feature, or says what unlocks it.
  void enter(const HeroEntrance& entrance, const std::string& heroId) const;
  bool hasNew(const HeroEntrance& entrance, const std::string& heroId) const;
  /// Whether any entrance has a red point for this hero; shared entrances don't count.
  bool hasNew(const std::string& heroId) const;

 private:
  std::vector<HeroEntrance> _entrances;
};

/// Introduces a hero that players can get. The hero performs a skill again and again.
struct NewHero {
  std::string heroId;
  // The rarity to show; 0 means the hero's own.
  int quality = 0;
  // Words that say when the player will get the hero, if that is known.
  std::string arrivalText;
  // Runs when the popup closes.
  std::function<void()> callback;
};
inline constexpr Popup<NewHero> kNewHeroView{"NewHeroView"};

/// Exchanges universal hero pieces for those of a hero, or for rarer universal ones.
struct AllPowerful {
  // The hero whose pieces are offered; "" offers only rarer universal pieces.
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr Popup<AllPowerful> kAllPowerfulTabView{"AllPowerFulTabView"};
inline constexpr Popup<AllPowerful> kDebrisUniversalView{"DebrisUniversalView"};

/// Tells which sects are new for the player: `sectId` first, then `others`.
struct NewSect {
  std::string sectId;
  std::vector<std::string> others;
  FIELDS(sectId, others)
};
inline constexpr Popup<NewSect> kSectNewSectGetView{"SectNewSectGetView"};

/// What a hero's card shows. Quality or star 0 means the hero's base value; level 0 isn't shown.
struct HeroCardFace {
  std::string id;
  int quality = 0;
  int star = 0;
  int level = 0;
};
/// Fills a card with the layout "heroNewCardInfo.csb".
void showHeroCard(Client& client, Node& card, const HeroCardFace& hero);
/// Lets the parts of a filled card appear one after another.
void animateHeroCard(Client& client, Node& card);

}  // namespace qel
