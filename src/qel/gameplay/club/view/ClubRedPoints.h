#pragma once

#include <span>

namespace qel {

class Client;

/// A place in the clubhouse that has a red point when something waits there. The entrance at home has one when any of
/// them has.
struct ClubRedPoint {
  // The path of its node in the clubhouse's room.
  const char* furniture;
  bool (*waits)(Client&);
};
std::span<const ClubRedPoint> clubRedPoints();
bool hasClubRedPoint(Client& client);

}  // namespace qel
