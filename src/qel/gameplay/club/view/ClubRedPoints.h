#pragma once

#include <span>

namespace qel {

class Client;

/// A piece of furniture in the clubhouse that has a red point while something waits there for the player.
struct ClubRedPoint {
  // The path of the furniture's node in the clubhouse's room.
  const char* furniture;
  bool (*waits)(Client&);
};
std::span<const ClubRedPoint> clubRedPoints();
/// Whether any furniture in the clubhouse has a red point. Then the club's entrance at home has one, too.
bool hasClubRedPoint(Client& client);

}  // namespace qel
