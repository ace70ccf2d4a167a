#pragma once

#include <string>

namespace qel {

class Client;
class Node;

// What the boxes share in which somebody talks.

void tapSound(Client& client);
/// The head of the speaker in a panel of such a name.
void showHead(Node& holder, const std::string& model);

}  // namespace qel
