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

/// Exp items. Normal ones raise a hero up to the player's level, special ones some levels further.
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
  // 0 while the skill is locked.
  int level = 0;
  bool isLock = false;
};

/// Any hero, owned or not, as screens show it. Heroes that are only met as opponents have just a name and a model.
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
  /// `wished` when the player owns that hero, else another owned hero; "" when the player has none.
  std::string getOwnHero(std::string_view wished) const;
  std::vector<std::string> getHeroIdsByType(std::string_view type) const { return heroes().getHeroIdsByType(type); }
  int getHeroCount() const { return heroes().getHeroCount(); }

  /// The name in the colour of `quality`; 0 means the hero's own quality.
  HeroName getHeroName(std::string_view heroId, int quality = 0) const;
  std::string getQualityName(int quality) const;
  HeroShowData getHeroShowData(std::string_view heroId) const;
  /// Experience from `level` to the next; 0 at the highest level.
  std::int64_t getNeedExpByLevel(int level) const;
  /// The experience that exp items give, with the player's bonus on it.
  std::int64_t getItemExtraExp(std::int64_t exp) const;

  /// Whether the exp items in the bag are enough for the hero's next level.
  bool hasRedPointByLevel(std::string_view heroId) const;
  /// Whether to mark the exp items: once the player has passed the first stage that gives them, until one is used.
  /// Never for a hero who can't take more experience.
  bool hasRedPointBySpStageInLevelView(std::string_view heroId) const;
  /// Ends what hasRedPointBySpStageInLevelView says, for all heroes.
  void closeRedPointBySpStageInLevelView(std::string_view heroId);
  bool hasRedPointByQuality(std::string_view heroId) const;
  bool hasRedPointByStar(std::string_view heroId) const;
  bool hasRedPointBySkill(std::string_view heroId) const;
  /// Which skills are worth a look now, in the order of the skill screens.
  SkillAdvice adviseSkills(std::string_view heroId) const;
  bool hasRedPointByRelationId(std::string_view heroId, std::string_view relationId) const;
  bool hasRedPoint(std::string_view heroId) const;
  /// Looks only at heroes in the main team and at those that can be made from pieces. With eighty heroes, one of the
  /// others could nearly always be raised.
  bool hasAnyRedPoint() const;
  /// Whether the player can make a new hero from its pieces now.
  bool canCompose(std::string_view heroId) const;

  /// Gives exp items to the hero. `answered` runs after every answer, also a refusal or none at all; on success it runs
  /// before EVT_HEROLEVELUP_SUCC.
  void useExpItems(const std::string& heroId, const Amounts& items, StrengCostExpItemType kind,
                   std::function<void()> answered = {});
  void requestHeroEvolutionUp(const std::string& heroId);
  void requestHeroStarUp(const std::string& heroId);
  /// Star-ups don't use these items from now on.
  void requestStarUpLock(const std::vector<std::string>& itemIds, std::function<void()> done = {});
  void requestHeroSkillUp(const std::string& heroId, const std::string& slotId, int upTimes);
  void requestUnLockHeroSkill(const std::string& heroId, const std::string& slotId, std::function<void()> done = {});
  /// Raises all skills of the hero, each by up to `upTimes` levels, as far as the player can pay.
  void heroSkillQuickLvUp(const std::string& heroId, int upTimes);
  void requestBuySkillPoint();
  /// Opens point `index`, from 1, of the hero's page of inner attributes. `answered` runs after every answer, also a
  /// refusal or none at all.
  void requestUpInnerAttributePoint(const std::string& heroId, int index, std::function<void()> answered);
  /// Turns to the hero's next page of inner attributes. `answered` runs after every answer, also a refusal or none at
  /// all.
  void requestUpInnerAttribute(const std::string& heroId, std::function<void()> answered);

 private:
  HeroList& heroes() const { return world().get<HeroList>(); }
};

}  // namespace qel
