#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Somebody and his teams: ten heroes of the first rounds, or four strips of the last.
class RuxPlayInfoMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  void showPlayer(const ShowRuxPlayer& data);
  void fillTeam(Node& panel, const RuxTeam& team, bool waits);
};

inline HeroIcon iconOf(const RuxHero& hero) { return {hero.id, hero.quality / 10, hero.level, hero.star}; }
/// Opens somebody's card as soon as the server has told of him.
void showRuxPlayer(Actor& screen, const std::string& rid, bool final, bool today);

}  // namespace qel
