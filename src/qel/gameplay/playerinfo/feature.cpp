/*
 * Registers the feature with the client: it starts the system for players' cards and ties two
 * popups to their mediators and layouts. Each popup is registered along with a payload of made-up
 * data, built here in the shape in which the mediators read it.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"
#include "qel/gameplay/playerinfo/api.h"
#include "qel/gameplay/playerinfo/view/CombatCompareMediator.h"
#include "qel/gameplay/playerinfo/view/PlayerInfoMainTipsMediator.h"

namespace qel::features {

void playerinfo(Client& client) {
  // Created at the start, because every player's head on a screen can ask for his card.
  client.startWith<PlayerInfoSystem>();
  Value team = Value::list();
  for (const char* hero : {"H026", "H007", "H035", "H012", "H009", "H046"}) team.push(Value::map({{"id", hero}}));
  // The card's basic data, which also serves as the base for both sides of the comparison below.
  const Value basic = Value::map({{"rid", "n7_1"},
                                  {"nickname", "AuntTeapot"},
                                  {"level", 31},
                                  {"headImg", "P023"},
                                  {"clubName", "Tea First"},
                                  {"groupId", "Group_2"},
                                  {"slogan", "Steam rises. So do I."},
                                  {"topHeroesCombat", 38420},
                                  {"paper", true}});
  const Value ranks =
      Value::list({Value::map({{"type", 11}, {"rank", 156}}), Value::map({{"type", 12}, {"rank", 27}})});
  client.views().add<PlayerInfoMainTipsMediator>(
      kPlayerInfoView, "asset/ui/PlayerInfoView.csb",
      {.record = Value::map({{"basicInfo", basic}, {"team", team}, {"ranks", ranks}})});
  // Builds one entry of "ways" with the fields that CombatCompareMediator::addWay reads. The id
  // must be a row of "CombatCompare".
  const auto way = [](const char* id, int own, int other) {
    return Value::map({{"id", id}, {"own", own}, {"other", other}});
  };
  Value self = basic;
  self.set("nickname", "Hazel");
  self.set("headImg", "P009");
  // The comparison reads "combat", which the basic data lacks: that has topHeroesCombat instead.
  // So both sides get it set here.
  self.set("combat", 31200);
  Value rival = basic;
  rival.set("combat", 38420);
  // The numbers cover several kinds of rows: in HeroRarity the own team leads with 11 to 9, in the
  // others it is behind. SoulLevel, with 0 to 12, still gets a row, as one side is above 0.
  client.views().add<CombatCompareMediator>(
      kCombatCompareView, "asset/ui/CombatCompareView.csb",
      {Value::map({{"own", self},
                   {"other", rival},
                   {"ways", Value::list({way("HeroRarity", 11, 9), way("HeroStar", 8, 14), way("SkillLevel", 310, 402),
                                         way("EquipLevel", 660, 704), way("SoulLevel", 0, 12), way("Sect", 4, 9),
                                         way("HeroEquipRefine", 1, 2)})}})});
}

}  // namespace qel::features
