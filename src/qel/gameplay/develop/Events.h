#pragma once

#include <cstdint>
#include <string>

#include "common/Event.h"
#include "protocol/develop.h"
#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

// Events about heroes and goods. Each is sent after the player's data has taken the change.

/// An item was used, taken apart or made. `rewards`: what the player got. `tip`: a text to show, or "".
struct BagChanged {
  std::string entryId;
  Rewards rewards;
  std::string tip;
};
inline constexpr Event<BagChanged> EVT_BAGUSEITEM_SUCC{"EVT_BAGUSEITEM_SUCC"};
inline constexpr Event<BagChanged> EVT_USESELECTBOX_SUCC{"EVT_USESELECTBOX_SUCC"};
inline constexpr Event<BagChanged> EVT_BAG_COMPOSEITEM_SUCC{"EVT_BAG_COMPOSEITEM_SUCC"};
inline constexpr Event<BagChanged> EVT_BAGSOULCHANGE_SUCC{"EVT_BAGSOULCHANGE_SUCC"};
inline constexpr Event<BagChanged> EVT_BAGUSESOULESSENCE_SUCC{"EVT_BAGUSESOULESSENCE_SUCC"};
inline constexpr Event<> EVT_SELL_ITEM_SUCC{"EVT_SELL_ITEM_SUCC"};
using protocol::develop::EnergyBought;
inline constexpr Event<EnergyBought> EVT_BUYENERGY_SUCC{"EVT_BUYENERGY_SUCC"};
using protocol::develop::GoldBought;
inline constexpr Event<GoldBought> EVT_BUYGOLD_SUCC{"EVT_BUYGOLD_SUCC"};
/// Stamina or gold was bought, so the next price may be higher.
inline constexpr Event<> EVT_REFRESHBYGOLDORDIMOND_SUCC{"EVT_REFRESHBYGOLDORDIMOND_SUCC"};
inline constexpr Event<> EVT_BUYEXPITEM_SUCC{"EVT_BUYEXPITEM_SUCC"};
/// The popup that buys exp items has opened. Exp items that the hero has taken on the screen go to the server first.
inline constexpr Event<> EVT_SENDHEROUPSENDMESS_SUCC{"EVT_SENDHEROUPSENDMESS_SUCC"};
inline constexpr Event<> EVT_DEBRISCHANGE_SUCC{"EVT_DEBRISCHANGE_SUCC"};
inline constexpr Event<> EVT_DEBRISCHANGESUPERDEBRIS_SUCC{"EVT_DEBRISCHANGESUPERDEBRIS_SUCC"};

struct HeroChanged {
  std::string heroId;
};
// The hero was made from its pieces.
inline constexpr Event<HeroChanged> EVT_COMPAREHERO_SUCC{"EVT_COMPAREHERO_SUCC"};
inline constexpr Event<HeroChanged> EVT_HEROLEVELUP_SUCC{"EVT_HEROLEVELUP_SUCC"};
inline constexpr Event<HeroChanged> EVT_HEROEVOLUTIONLUP_SUCC{"EVT_HEROEVOLUTIONLUP_SUCC"};
inline constexpr Event<HeroChanged> EVT_HEROSTARUP_SUCC{"EVT_HEROSTARUP_SUCC"};
inline constexpr Event<HeroChanged> EVT_HEROINNERATTRIBUTEPOINT_SUCC{"EVT_HEROINNERATTRIBUTEPOINT_SUCC"};
inline constexpr Event<HeroChanged> EVT_HEROINNERATTRIBUTEPAGE_SUCC{"EVT_HEROINNERATTRIBUTEPAGE_SUCC"};
inline constexpr Event<HeroChanged> EVT_HERORELATION_LEVELUP_SUCC{"EVT_HERORELATION_LEVELUP_SUCC"};
struct SkillChanged {
  std::string heroId;
  std::string slotId;
};
inline constexpr Event<SkillChanged> EVT_HEROSKILLUP_SUCC{"EVT_HEROSKILLUP_SUCC"};
inline constexpr Event<SkillChanged> EVT_HEROSKILLUNLOCK_SUCC{"EVT_HEROSKILLUNLOCK_SUCC"};
/// Several skills of a hero rose at once.
inline constexpr Event<HeroChanged> EVT_HEROSKILLQUICKUP_SUCC{"EVT_HEROSKILLQUICKUP_SUCC"};
inline constexpr Event<> EVT_BUYSKILLPOINT_SUCC{"EVT_BUYSKILLPOINT_SUCC"};
struct RebornDone {
  Rewards reward;
};
inline constexpr Event<RebornDone> EVT_HEROREBORN_RESET_DONE{"EVT_HEROREBORN_RESET_DONE"};

struct EquipChanged {
  std::string heroId;
  // "" when all pieces of the hero were raised.
  std::string equipId;
};
inline constexpr Event<EquipChanged> EVT_EQUIP_UPLEVEL_SUCC{"EVT_EQUIP_UPLEVEL_SUCC"};
inline constexpr Event<EquipChanged> EVT_EQUIP_UPSTAR_SUCC{"EVT_EQUIP_UPSTAR_SUCC"};
inline constexpr Event<EquipChanged> EVT_EQUIP_UPQUALITY_SUCC{"EVT_EQUIP_UPQUALITY_SUCC"};
inline constexpr Event<EquipChanged> EVT_EQUIP_UPEVOLVE_SUCC{"EVT_EQUIP_UPEVOLVE_SUCC"};
inline constexpr Event<EquipChanged> EVT_EQUIP_REFINE_SUCC{"EVT_EQUIP_REFINE_SUCC"};

struct SoulChanged {
  std::string soulId;
  // What the player got back when the soul was set back to level 1.
  Rewards reward;
};
// A hero has put a soul on. EVT_PUTHEROSOUL_SUCC is sent then, too.
inline constexpr Event<SoulChanged> EVT_LINKHEROSOUL_SUCC{"EVT_LINKHEROSOUL_SUCC"};
inline constexpr Event<SoulChanged> EVT_PUTHEROSOUL_SUCC{"EVT_PUTHEROSOUL_SUCC"};
// A hero has taken a soul off.
inline constexpr Event<SoulChanged> EVT_DOWNHEROSOUL_SUCC{"EVT_DOWNHEROSOUL_SUCC"};
// A hero has taken a soul off, and another hero has put it on.
inline constexpr Event<SoulChanged> EVT_DOWNPUTHEROSOUL_SUCC{"EVT_DOWNPUTHEROSOUL_SUCC"};
inline constexpr Event<SoulChanged> EVT_UPHEROSOUL_SUCC{"EVT_UPHEROSOUL_SUCC"};
inline constexpr Event<SoulChanged> EVT_GETHEROSOUL_SUCC{"EVT_GETHEROSOUL_SUCC"};
inline constexpr Event<SoulChanged> EVT_HEROSOULCOMPARE_SUCC{"EVT_HEROSOULCOMPARE_SUCC"};
inline constexpr Event<SoulChanged> EVT_SOULREBIRTH_SUCC{"EVT_SOULREBIRTH_SUCC"};
// Never sent, like the next two events: EVT_UPHEROSOUL_SUCC tells of every new level of a soul.
inline constexpr Event<SoulChanged> EVT_HEROSOULEATEXPSUCC_SUCC{"EVT_HEROSOULEATEXPSUCC_SUCC"};
inline constexpr Event<SoulChanged> EVT_SOULUPBYITEM_SUCC{"EVT_SOULUPBYITEM_SUCC"};
inline constexpr Event<SoulChanged> EVT_SOULUPBYDIMOND_SUCC{"EVT_SOULUPBYDIMOND_SUCC"};

struct PotentialChanged {
  std::string heroId;
  int index = 0;
  // The potential's level before the change.
  int level = 0;
};
inline constexpr Event<PotentialChanged> EVT_POTENTIAL_START_SUCC{"EVT_POTENTIAL_START_SUCC"};
inline constexpr Event<PotentialChanged> EVT_POTENTIAL_UP_SUCC{"EVT_POTENTIAL_UP_SUCC"};
inline constexpr Event<PotentialChanged> EVT_POTENTIAL_BREAK_SUCC{"EVT_POTENTIAL_BREAK_SUCC"};
/// The skill of a broken potential was switched off, or on again.
inline constexpr Event<PotentialChanged> EVT_POTENTIAL_CANCELSKILL_SUCC{"EVT_POTENTIAL_CANCELSKILL_SUCC"};

struct HeritageChanged {
  std::string hallId;
  std::string slotId;
};
inline constexpr Event<HeritageChanged> EVT_HERITAGEUNLOCKSLOT_SUCC{"EVT_HERITAGEUNLOCKSLOT_SUCC"};
inline constexpr Event<HeritageChanged> EVT_HERITAGECHANGESLOT_SUCC{"EVT_HERITAGECHANGESLOT_SUCC"};
inline constexpr Event<HeritageChanged> EVT_HERITAGEUNLOCKSKILL_SUCC{"EVT_HERITAGEUNLOCKSKILL_SUCC"};
inline constexpr Event<HeritageChanged> EVT_HERITAGEUPSKILL_SUCC{"EVT_HERITAGEUPSKILL_SUCC"};
inline constexpr Event<> EVT_HERITAGENEWOPEN_SUCC{"EVT_HERITAGENEWOPEN_SUCC"};

inline constexpr Event<> EVT_CHANGENAME_SUCC{"EVT_CHANGENAME_SUCC"};
inline constexpr Event<> EVT_CHANGESLOGAN_SUCC{"EVT_CHANGESLOGAN_SUCC"};
struct TeamChanged {
  std::string teamType;
};
inline constexpr Event<TeamChanged> EVT_MAINTEAM_CHANGE_SUCC{"EVT_MAINTEAM_CHANGE_SUCC"};
inline constexpr Event<TeamChanged> EVT_TEAMCHANGE_SUCC{"EVT_TEAMCHANGE_SUCC"};
/// The server has proposed a team; nothing is saved yet.
inline constexpr Event<TeamChanged> EVT_EMBATTLE_SUCC{"EVT_EMBATTLE_SUCC"};

struct RecruitBoxOpened {
  int times = 0;
  Rewards rewards;
};
inline constexpr Event<RecruitBoxOpened> EVT_RECRUIT_BOX_GET_SUCC{"EVT_RECRUIT_BOX_GET_SUCC"};

/// The player's level and stamina before a level-up, for the popup that shows the gain.
struct LevelupBackup {
  int level = 0;
  std::int64_t power = 0;
  std::int64_t recoveryPowerLimit = 0;
  FIELDS(level, power, recoveryPowerLimit)
};
struct PlayerLevelup {
  LevelupBackup levelupBackup;
  bool hasAnim = true;
  FIELDS(levelupBackup, hasAnim)
};
inline constexpr Popup<PlayerLevelup> kPlayerLevelupView{"playerLevelupView"};

}  // namespace qel
