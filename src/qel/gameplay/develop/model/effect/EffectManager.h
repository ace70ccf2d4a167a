#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"

namespace qel {

/// Who gives the player's heroes something: see SkillEffect.
struct AttrSystemName {
  static constexpr std::string_view kSignetPiece = "SignetPiece";
  static constexpr std::string_view kSignet = "Signet";
  static constexpr std::string_view kSectCatalog = "SectCatalog";
  static constexpr std::string_view kSectPostureNormal = "SectPostureNormal";
  static constexpr std::string_view kSectPostureSpecial = "SectPostureSpecial";
  static constexpr std::string_view kHeritage = "Heritage";
  static constexpr std::string_view kCampWar = "CampWar";
  static constexpr std::string_view kCollectionFile = "CollectionFile";
  static constexpr std::string_view kEventPoints = "EventPoints";
  static constexpr std::string_view kArtifactPoint = "ArtifactPoint";
  static constexpr std::string_view kArtifactPemiroaPoint = "ArtifactPemiroaPoint";
};

/// The effects that come from the player as a whole: artifacts, schools, the scrapbook. Heroes bring their own.
///
/// Nothing is added up here. Whoever needs a sum makes it from what is in force, always in the order of the sources'
/// names, so that client and server get the same number whatever came first.
class EffectManager {
 public:
  explicit EffectManager(World&) {}

  struct Group {
    std::vector<AttrEffect> attributes;
    std::vector<SpecialEffect> specials;
  };
  using Groups = std::multimap<std::string, Group>;
  /// What is in force, by source. SkillEffect is the only way in.
  const Groups& groups() const { return _groups; }

  /// Everything worked out from effects is out of date.
  void clearAttrFlag() { ++_version; }
  /// Another number means that attributes have to be worked out anew.
  std::uint64_t version() const { return _version; }

 private:
  friend class SkillEffect;
  Groups _groups;
  std::uint64_t _version = 1;
};

/// What one source gives to the player's heroes, by skills, by rows of the effect tables, or of its own making. This is
/// how a feature raises attributes: its model keeps one of these for each thing that gives something, and tells it of
/// every change. All sums follow by themselves, and what it gave ends with it.
///
///   SkillEffect _effect{world, AttrSystemName::kCollectionFile, fileId};
///   ...
///   _effect.refreshEffectBySkillId("Attr_CollectFile", level);
///   _effect.rCreateEffect();
///
/// The server counts only what its models know, so the feature's server part makes sure that the model is there:
///
///   server.onSync([](PlayerData& player, const Value&, const Value&) { player.world().get<CollectionBook>(); });
class SkillEffect {
 public:
  /// `instance` tells sources of one name apart in the order of sums.
  SkillEffect(World& world, std::string_view source, std::string_view instance = {});
  ~SkillEffect() { removeEffect(); }
  SkillEffect(const SkillEffect&) = delete;
  SkillEffect& operator=(const SkillEffect&) = delete;

  void refreshEffectBySkillId(std::string_view skillId, int level);
  void refreshEffectBySkillIds(const std::vector<EffectLevel>& skills);
  void refreshEffect(std::vector<EffectLevel> attributes, std::vector<EffectLevel> specials = {});

  using Change = std::function<void(std::vector<AttrEffect>&)>;
  /// Puts the effects in force in place of the earlier ones. `change` may alter them first.
  void rCreateEffect(const Change& change = {});
  /// The same with effects that stand in no table.
  void createEffect(std::vector<AttrEffect> attributes, std::vector<SpecialEffect> specials = {});
  void removeEffect();

 private:
  World& _world;
  EffectManager& _manager;
  std::string _key;
  std::vector<EffectLevel> _attributes;
  std::vector<EffectLevel> _specials;
  std::optional<EffectManager::Groups::iterator> _inForce;
};

}  // namespace qel
