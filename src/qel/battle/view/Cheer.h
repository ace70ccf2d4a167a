#pragma once

#include <string>

namespace qel {

class Client;
class Node;

/// Those who won the last fight stand on the lower edge of a place, half of them at each side of its middle, and
/// cheer. Behind a card they look over its edge. Without a fight it is the player's team.
void cheer(Client& client, Node& place);

/// Whom the last fight has cost, and who has folded them; "" when everybody stood.
std::string whoFolded(Client& client);

}  // namespace qel
