#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Base of the popups that show a player and his teams: ten heroes of the first rounds, or four teams of the last.
class RuxPlayInfoMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  void showPlayer(const ShowRuxPlayer& data);
  /// Shows the heroes of a team. Empty places have a "–" for substitutes and after the round, and before it a "?".
  void fillTeam(Node& panel, const RuxTeam& team, bool areSubstitutes);
};

inline HeroIcon iconOf(const RuxHero& hero) { return {hero.id, hero.quality / 10, hero.level, hero.star}; }
/// Asks the server for a player and opens the popup with his teams: those of the last rounds with `final`, and of the
/// present tournament with `today`.
void showRuxPlayer(Actor& screen, const std::string& rid, bool final, bool today);

}  // namespace qel
