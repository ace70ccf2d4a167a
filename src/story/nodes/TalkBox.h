#pragma once

#include <string>

namespace qel {

class Client;
class Node;

// What the boxes share in which somebody talks.

void tapSound(Client& client);
/// Drummed letters, well below music and voices, and only a breath where nobody is seen to speak.
void letterSound(Client& client, bool isSeen = true);
/// The head of the speaker in a panel of such a name.
void showHead(Node& holder, const std::string& model);

}  // namespace qel
