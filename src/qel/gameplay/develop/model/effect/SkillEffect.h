#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"

namespace qel {

/// The sources of effects for the player's heroes: see SkillEffect.
struct AttrSystemName {
  static constexpr std::string_view kSignetPiece = "SignetPiece";
  static constexpr std::string_view kSignet = "Signet";
  static constexpr std::string_view kSectCatalog = "SectCatalog";
  static constexpr std::string_view kSectPostureNormal = "SectPostureNormal";
  static constexpr std::string_view kSectPostureSpecial = "SectPostureSpecial";
  static constexpr std::string_view kHeritage = "Heritage";
  static constexpr std::string_view kCampWar = "CampWar";
  static constexpr std::string_view kCollectionFile = "CollectionFile";
  // Teams and memories of the collection.
  static constexpr std::string_view kCollectionShared = "CollectionShared";
  static constexpr std::string_view kCollectionFood = "CollectionFood";
  static constexpr std::string_view kEventPoints = "EventPoints";
  static constexpr std::string_view kMythDp = "MythDp";
  static constexpr std::string_view kArtifactPoint = "ArtifactPoint";
  static constexpr std::string_view kArtifactPemiroaPoint = "ArtifactPemiroaPoint";
};

/// What one source gives to the player's heroes. This is how a feature raises attributes: its model keeps one
/// SkillEffect for each thing that gives something, and refreshes it on every change. All sums follow by themselves,
/// and the effects end with the SkillEffect.
///
///   SkillEffect _effect{world, AttrSystemName::kCollectionFile, fileId};
///   ...
///   _effect.refreshEffectBySkillId("Attr_CollectFile", level);
///
/// The model has to be named in a file like artifactEffects.cpp. Otherwise its effects count only after some code has
/// asked for the model (EffectSources.h).
class SkillEffect {
 public:
  /// `instance` tells effects with the same `source` apart. Sums add effects in the order of both names.
  SkillEffect(World& world, std::string_view source, std::string_view instance = {});
  ~SkillEffect() { removeEffect(); }
  SkillEffect(const SkillEffect&) = delete;
  SkillEffect& operator=(const SkillEffect&) = delete;

  // Each of these functions replaces everything that the SkillEffect gave before.
  /// What a skill gives at a level.
  void refreshEffectBySkillId(std::string_view skillId, int level) {
    refreshEffectBySkillIds({{std::string(skillId), level}});
  }
  void refreshEffectBySkillIds(const std::vector<EffectLevel>& skills);
  /// Rows of "SkillAttrEffect" and "SkillSpecialEffect". An unknown row of the first throws.
  void refreshEffect(const std::vector<EffectLevel>& attributes, const std::vector<EffectLevel>& specials = {});
  /// Effects that stand in no table: see AttrEffectFormula::createEffect.
  void createEffect(std::vector<AttrEffect> attributes, std::vector<SpecialEffect> specials = {});
  void removeEffect();

 private:
  World& _world;
  std::shared_ptr<EffectManager::State> _state;
  std::string _key;
  // The group with these effects in the EffectManager; empty while they don't apply.
  std::optional<EffectManager::Groups::iterator> _inForce;
};

}  // namespace qel
