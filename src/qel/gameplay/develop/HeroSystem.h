#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillAdvice.h"

namespace qel {

/// Ordinary cocoa stops at the player's level, the special kind goes some levels further.
enum class StrengCostExpItemType { kNormal = 1, kSpecial = 2 };

struct HeroName {
  std::string name;
  Color color;
  // The quality's colour, 1 to 6.
  int colorIndex = 1;
};

struct SkillIcon {
  // A row of "Skill"
  std::string id;
  std::string slotId;
  // 0 while not learnt.
  int level = 0;
  bool isLock = false;
};

/// Any hero, owned or not, as screens show it. Of those who are only opponents, no more than name and figure is known.
struct HeroShowData {
  std::string id, name, roleDesc, shortDesc, type, sectType, namePic, modelId;
  int rarity = 0, quality = 10, star = 1, level = 1;
  // 0 for a hero that is not owned.
  double combat = 0;
  bool owned = false;
  std::vector<SkillIcon> skills;
};

/// The player's heroes for the screens: who there is, what may be done now, and the requests for it.
class HeroSystem : public Actor {
 public:
  using Actor::Actor;

  Hero* getHeroById(std::string_view id) const { return heroes().getHeroById(id); }
  bool hasHero(std::string_view id) const { return heroes().hasHero(id); }
  const auto& getHeros() const { return heroes().getHeros(); }
  std::vector<std::string> getOwnHeroIds() const { return heroes().getOwnHeroIds(); }
  /// The one that was asked for, or another where that isn't the player's; "" for somebody without any.
  std::string getOwnHero(std::string_view wished) const;
  std::vector<std::string> getHeroIdsByType(std::string_view type) const { return heroes().getHeroIdsByType(type); }
  int getHeroCount() const { return heroes().getHeroCount(); }

  /// In the colour of its own quality, or of another.
  HeroName getHeroName(std::string_view heroId, int quality = 0) const;
  std::string getQualityName(int quality) const;
  HeroShowData getHeroShowData(std::string_view heroId) const;
  /// To the next level; 0 at the last one.
  std::int64_t getNeedExpByLevel(int level) const;
  std::int64_t getItemExtraExp(std::int64_t exp) const;

  /// Something can be done now, and paid.
  bool hasRedPointByLevel(std::string_view heroId) const;
  /// Whoever comes from the first Cocoa Pot finds a mark where its cocoa goes, until a cup is pressed. None at a hero
  /// who is full.
  bool hasRedPointBySpStageInLevelView(std::string_view heroId) const;
  void closeRedPointBySpStageInLevelView(std::string_view heroId);
  bool hasRedPointByQuality(std::string_view heroId) const;
  bool hasRedPointByStar(std::string_view heroId) const;
  bool hasRedPointBySkill(std::string_view heroId) const;
  /// Which skills are worth a look now, in the order of the skill screens.
  SkillAdvice adviseSkills(std::string_view heroId) const;
  bool hasRedPointByRelationId(std::string_view heroId, std::string_view relationId) const;
  bool hasRedPoint(std::string_view heroId) const;
  /// For whoever fights in the first team, or somebody who could join: with eighty heroes there is always one who could
  /// drink a cocoa.
  bool hasAnyRedPoint() const;
  /// Enough Snippets for a hero that is not there yet.
  bool canCompose(std::string_view heroId) const;

  /// `answered` runs after every answer, also a refusal or none at all; before the event.
  void useExpItems(const std::string& heroId, const Amounts& items, StrengCostExpItemType kind,
                   std::function<void()> answered = {});
  void requestHeroEvolutionUp(const std::string& heroId);
  void requestHeroStarUp(const std::string& heroId);
  /// Materials that star-ups leave alone from now on.
  void requestStarUpLock(const std::vector<std::string>& itemIds, std::function<void()> done = {});
  void requestHeroSkillUp(const std::string& heroId, const std::string& slotId, int upTimes);
  void requestUnLockHeroSkill(const std::string& heroId, const std::string& slotId, std::function<void()> done = {});
  void heroSkillQuickLvUp(const std::string& heroId, int upTimes);
  void requestBuySkillPoint();
  /// `answered` runs after every answer, also a refusal or none at all.
  void requestUpInnerAttributePoint(const std::string& heroId, int index, std::function<void()> answered);
  void requestUpInnerAttribute(const std::string& heroId, std::function<void()> answered);

 private:
  HeroList& heroes() const { return world().get<HeroList>(); }
};

}  // namespace qel
