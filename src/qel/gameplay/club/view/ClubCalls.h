#pragma once

#include <span>

namespace qel {

class Client;

/// Where something waits for the player in the clubhouse: a red point shines there, and one at home for all of them.
struct ClubCall {
  // In the room
  const char* furniture;
  bool (*waits)(Client&);
};
std::span<const ClubCall> clubCalls();
bool hasClubCalls(Client& client);

}  // namespace qel
