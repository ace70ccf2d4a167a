#pragma once

namespace qel {

class Client;

/// Whether a story or a tutorial is running.
bool isInStoryOrGuide(Client& client);
/// Whether a question from another player, such as an invitation, may be shown now: never during a fight, a story or a
/// tutorial.
bool mayInterrupt(Client& client);
/// Whether no story or tutorial runs, nothing moves, and no popup is open: a good moment to tell the player something.
bool isQuiet(Client& client);

}  // namespace qel
