/*
 * Looks up an entry's texts by the keys in its row and turns its progress into whole percent.
 */
#include "qel/gameplay/strong/model/BeStrongItem.h"

#include <cmath>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

BeStrongItem::BeStrongItem(World& world, const std::string& id, int order)
    : _world(&world), _config(world.config().requireRow<"BeStrongerList">(id)), _order(order) {}

std::string BeStrongItem::getName() const { return _world->strings().get(_config["Name"].text()); }
std::string BeStrongItem::getDesc() const { return _world->strings().get(_config["Desc"].text()); }

// The tiny subtraction absorbs floating-point error: 1.1 * 100 comes out just above 110 and would
// otherwise round up to 111.
int BeStrongItem::getEstPercent() const { return static_cast<int>(std::ceil(estProgress * 100 - 1e-6)); }

}  // namespace qel
