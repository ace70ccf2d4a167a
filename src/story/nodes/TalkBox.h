#pragma once

#include <string>

namespace qel {

class Client;
class Node;

// Functions that all text boxes with a speaker share.

void tapSound(Client& client);
/// The sound of a text that appears. `isSeen` false makes it softer, for texts without a visible speaker.
void letterSound(Client& client, bool isSeen = true);
/// Shows the speaker's head in `holder`; "" shows none.
void showHead(Node& holder, const std::string& model);

}  // namespace qel
