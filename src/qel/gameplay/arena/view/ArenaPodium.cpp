/*
 * Fills the podium from the front of a list of members. show() drops the stands of the last call,
 * then builds up to three new ones, and taps on other players' stands reach the callback in _data.
 */
#include "qel/gameplay/arena/view/ArenaPodium.h"

namespace qel {

void ArenaPodium::show(const std::vector<ArenaReport::Side>& members) {
  for (const ArenaStand* stand : _stands) dispose(*stand);
  _stands.clear();
  view().removeChildren();
  // Places count from 0. With two members, place 2 fails the size check below, so only the steps
  // of heights 70 and 104 are built.
  constexpr struct {
    std::size_t place;
    float height;
  } kSteps[] = {{1, 70}, {0, 104}, {2, 48}};
  for (const auto& [place, height] : kSteps) {
    if (place >= members.size()) continue;
    const ArenaReport::Side& member = members[place];
    ArenaStand& stand =
        addWidget<ArenaStand>(view(), {.side = member,
                                       .rank = std::to_string(place + 1),
                                       .height = height,
                                       .step = place == 0 ? ArenaStand::Step::Lit : ArenaStand::Step::Plain,
                                       .note = _data.note ? _data.note(member) : std::string(),
                                       .club = member.club.empty() ? text("ArenaRsetNotClubTitle_Text") : member.club});
    _stands.push_back(&stand);
    Node& node = stand.view();
    node.setName("best_" + std::to_string(place + 1));
    // The player can't bow to himself.
    if (member.rid != client().roleId()) onTap(node, [this, member] { _data.tap(member); });
  }
}

}  // namespace qel
