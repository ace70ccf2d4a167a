/*
 * Sends requests to reset one side of a hero's or its equipment's growth and passes on what was
 * given back in an event.
 */
#include "qel/gameplay/develop/RebornSystem.h"

#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {
namespace {

using namespace protocol::develop;

// Types not matched by name end up at kEquipStarReborn, so a new type needs its own line here.
const Ask<HeroReset, GivenBack>& askFor(std::string_view type) {
  if (type == HeroRebornType::kHeroExp) return kHeroExpReborn;
  if (type == HeroRebornType::kHeroQuality) return kHeroQualityReborn;
  if (type == HeroRebornType::kHeroSkill) return kHeroSkillReborn;
  return type == HeroRebornType::kEquipQuality ? kEquipQualityReborn : kEquipStarReborn;
}

}  // namespace

void RebornSystem::requestReborn(const std::string& heroId, std::string_view type, int equipType) {
  get<DevelopService>().ask(askFor(type), {heroId, equipType}, bind([this](const GivenBack& back) {
                              dispatch(EVT_HEROREBORN_RESET_DONE, {back.reward.read()});
                            }));
}

// Currencies get the smaller index and so come before items in an ascending sort.
int RebornSystem::getItemSortIndex(std::string_view itemId) { return Item::isCurrency(itemId) ? 0 : 1; }

}  // namespace qel
